#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/role/looks.h"

namespace kite {

struct FriendEntry {
  std::int64_t id = 0;
  std::string name;
  std::int32_t head = 0;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::int64_t power = 0;
  std::int32_t focus = 0;  // 1: they follow each other
  std::int32_t corpsState = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;  // 1: wished today
};

struct WishEntry {
  std::int64_t id = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;  // 1: collected
};

struct PositionBookmark {
  std::int32_t pos = 0;
  std::int64_t id = 0;
  std::string name;
  std::int32_t type = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;
};

struct BlacklistEntry {
  std::int64_t id = 0;
  std::int64_t time = 0;
};

struct FriendsInfoReq {};

// Its answer opens the profile of that player.
struct FriendsLookReq {
  std::int64_t playerId = 0;
  std::int64_t mapId = 0;  // on which the player was seen; 0: the world map
};

// What anybody may know about a player.
struct PlayerProfile {
  std::int64_t id = 0;
  std::string name;
  Looks looks;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::int64_t power = 0;
  std::int32_t junXian = 0;  // military rank
  std::int64_t corpsId = 0;
  std::string corpsName;
  std::int32_t pos = 0;  // tile of the base
  std::int32_t fansNum = 0;
  std::int32_t old = 0, sex = 0;  // 0: not told
  std::string content;            // signature
  std::int32_t showSign = 1;      // 0: only its owner sees the signature
};

struct FriendsLookRsp {
  PlayerProfile info;
  std::int64_t mapId = 0;
};

struct FriendsInfoRsp {
  std::vector<FriendEntry> friendList;
  std::vector<WishEntry> wishList;
  std::vector<PositionBookmark> collectList;
  std::vector<BlacklistEntry> blackList;
  std::int32_t fansNum = 0;
};

}  // namespace kite
