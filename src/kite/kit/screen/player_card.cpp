/*
 * Requests a player's profile, and keeps one list of card buttons, sorted by order and then by
 * name, to which each PlayerCardEntry adds its action when it is constructed.
 */
#include "kite/kit/screen/player_card.h"

#include "kite/game/base_manager.h"
#include "kite/rule/role/ids.h"

namespace kite {

void lookAtPlayer(std::int64_t id, std::int64_t mapId) {
  if (isPlayerId(id)) request(FriendsLookReq{id, mapId});
}

std::vector<PlayerCardAction>& playerCardActions() {
  // Built at the first call, so that entries defined in other source files can register at
  // start-up in any order.
  static std::vector<PlayerCardAction> actions;
  return actions;
}

PlayerCardEntry::PlayerCardEntry(PlayerCardAction action) {
  auto& actions = playerCardActions();
  const auto later = std::ranges::find_if(actions, [&](const PlayerCardAction& other) {
    return std::tie(other.order, other.name) > std::tie(action.order, action.name);
  });
  actions.insert(later, std::move(action));
}

}  // namespace kite
