#pragma once
#include <functional>
#include <string>

#include "engine/box.h"
#include "engine/text.h"
#include "kite/message/commander/player_honors.h"

// The titles and name frames of other players. Most messages tell only a player's id and name, so
// the server is asked for the rest when a name comes into view.
namespace kite {

// Calls `show` if the player shows a title or a name frame: at once if that is known, else when the
// server has told it. The node must hold what `show` changes.
void whenHonored(engine::Node& node, std::int64_t playerId,
                 std::function<void(const PlayerHonors&)> show);

// The name of a player, with the title's emblem before it and in its frame. Names of robots,
// monsters and corps stay plain. All of it fits into `widest`.
engine::NodeRef honoredName(std::int64_t playerId, const std::string& name, engine::TextStyle style,
                            float widest = 220);

}  // namespace kite
