#pragma once
#include <cstdint>
#include <string>

#include "kite/message/service/friends.h"

namespace kite {

// A chat message that a report about its sender may quote.
struct QuotedMessage {
  std::int64_t senderId = 0;  // 0: there is none
  std::string text;
};

// The player card. It opens with the answer to lookAtPlayer().
struct FriendsInfoMod {
  PlayerProfile info;
  QuotedMessage chatInfo;
  std::int64_t mapId = 0;
};
// Edits the player's own card.
struct FriendsSettingMod {
  PlayerProfile info;
};
// Reports a player.
struct InformMod {
  std::int64_t playerId = 0;
  std::string name;
  QuotedMessage chatInfo;
};
struct FriendsMod {
  std::int32_t index = 1;  // 1 follows, 2 wishes, 3 search, 4 blacklist
};

}  // namespace kite
