#pragma once
#include <functional>

#include "kite/message/service/friends.h"
#include "server/player.h"

namespace server {

// Whom a player follows and blocks. The values are the times at which that began.
struct Contacts {
  std::map<RoleId, std::int64_t> follows, blocked;
  std::int32_t fans = 0;
  std::vector<RoleId> everFollowed;
};

inline bool follows(const State& role, RoleId other) {
  return role.get<Contacts>().follows.contains(other);
}
// Mail, private chat and invitations ask this of their receiver.
inline bool blocks(const State& role, RoleId other) {
  return role.get<Contacts>().blocked.contains(other);
}
// Refuses when one of two players has blocked the other: neither can write to or invite the other.
void checkBlocks(const State& role, const State& other);

// The role of somebody else; refuses oneself and those who do not exist.
const State& otherPlayer(const Player& p, RoleId id);
kite::PlayerProfile profileOf(const State& role, RoleId viewer);
kite::FriendsInfoRsp friendLists(const Player& p);

// Fills the id and name of a new bookmark with what stands on its tile. Bases are known anyway.
void describesBookmark(std::function<void(const World&, kite::PositionBookmark&)> describe);
std::vector<kite::PositionBookmark> bookmarksOf(const Player& p);

}  // namespace server
