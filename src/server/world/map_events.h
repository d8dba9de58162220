#pragma once

#include "kite/rule/world/map_events.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/board.h"

// What the events of the world map have in common: a score for each run, rankings and their prizes.
namespace server {

void requireStage(const World& world, EventId event, std::int32_t state = 1);  // or refuses
void addEventScore(Player& p, EventId event, std::int64_t score);
std::int64_t eventScoreOf(const World& world, RoleId id, EventId event);
// The scores of the present or the last run, or the final ones once they have been awarded. If the
// event also ranks corps, register them with scoresForCorps() (activity/ranks.h).
// `reached` tells how far a troop of this power comes by its end; most stand-ins do less.
Board eventBoard(const World& world, EventId event,
                 const std::function<double(double power)>& reached);

enum class Contestants : bool { Players, Corps };
EventRanking rankingFor(const Player& p, EventId event, const Board& players, Contestants who);
// The same from a board of these contestants, on which the player stands under the id `own`.
EventRanking rankingOn(const World& world, const Board& ranked, std::int64_t own, Contestants who);
std::vector<RankData> rankRowsOf(const World& world,
                                 std::span<const Ranked> entries);  // of players
// What a player has won alone and with the corps. Only those who have scored win anything.
std::vector<ItemCount> prizesWon(const World& world, RoleId id, EventId event, const Board& players,
                                 const EventPrizes& prizes);
// The mail has the event's id.
void mailPrizes(World& world, EventId event, const Board& players, const EventPrizes& prizes);

std::int32_t buildingLevelOf(const State& role, std::int32_t type);  // 0: it is not built
std::vector<ItemCount> unitCountsOf(const std::vector<WeaponUnit>& units);

void checkZoneIsOpen(const World& world, std::int32_t wzzd);  // refuses outside of the zone's event
void scoreInZone(Player& p, std::int32_t wzzd, std::int64_t gathered);  // if it is one of an event

}  // namespace server
