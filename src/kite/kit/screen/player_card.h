#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kite/event/service/friends.h"
#include "look/theme.h"

namespace kite {

// Asks for a player's profile, whose answer opens the player card. Does nothing for a robot or 0.
void lookAtPlayer(std::int64_t id, std::int64_t mapId = 0);

// A button on the card of another player. The card closes before it acts.
struct PlayerCardAction {
  std::string name;  // key of its text
  int order = 0;     // the lower ones come first; following is 10, mail 20, the blacklist 80
  std::function<void(const FriendsInfoMod&)> pressed;
  std::function<bool(const FriendsInfoMod&)> shown = {};  // absent: always
  look::ButtonKind kind = look::ButtonKind::Blue;
};
std::vector<PlayerCardAction>& playerCardActions();

// In the feature's own file:
//   const PlayerCardEntry invite{{.name = "team_invite", .order = 40, .pressed = inviteToCorps}};
struct PlayerCardEntry {
  PlayerCardEntry(PlayerCardAction action);
};

}  // namespace kite
