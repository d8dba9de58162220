#pragma once
#include "kite/rule/activity/collect/ids.h"
#include "kite/rule/activity/descriptor.h"

// The card collections. A card is known by its place on the board, from 1.
namespace kite::activity {

constexpr bool isCardActivity(std::int32_t actId) {
  return actId == GameDef::YYHD_ACT_12169_ID || actId == GameDef::YYHD_ACT_12193_ID;
}
std::vector<std::int32_t> cardsOf(const ActivityState& state);  // items, by their places
// The detail row that counts the copies of a card.
std::int32_t cardRow(std::int32_t actId, int place);
std::int64_t copiesOf(const ActivityState& state, int place);
// All nine cards are there, and their reward has not been claimed.
bool isSetDue(const ActivityState& state);
// One copy always stays with its owner.
inline bool canGiveCard(const ActivityState& state, int place) {
  return copiesOf(state, place) >= 2;
}
// What waits on the board beside the one draw that every activity counts.
int moreWaitingOnBoard(const ActivityState& state);

// The goals that take four certain cards each. Goal 1 takes the whole collection.
std::vector<std::int32_t> cardsOfTarget(const ActivityState& state, std::int32_t goal);
constexpr std::int32_t targetCardRow(std::int32_t goal, int card) { return 10 * goal + card; }

}  // namespace kite::activity
