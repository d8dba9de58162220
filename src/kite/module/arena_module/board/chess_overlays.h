#pragma once
#include "engine/node.h"
#include "kite/core/item_count.h"
#include "kite/module/arena_module/board/chess_cell.h"

// What the board screen shows over the road.
namespace kite {

// The dice roll for dieRollSeconds, stay for dieShownSeconds and then remove themselves.
engine::NodeRef rollingDie(std::int32_t number, std::function<void()> landed);
engine::NodeRef duelDice(const BfRoundInfo& leg, const ChessPiece::Member& mover);

// What the player's piece has met on a grid. It closes by itself, and replaces the one before.
void showGridEvent(const engine::Owner& owner, const DaFuWengItemCfg& item, ItemCount prize);
void describeGridItem(const engine::Owner& owner, const DaFuWengItemCfg& item);

// The rank and the rewards of a player at the finish. Showing it again brings it up to date.
void showArrival(const engine::Owner& owner);
bool isArrivalShown();

}  // namespace kite
