#pragma once
#include "server/activity/run.h"

namespace server {

// The standings now, or the final ones once play is over. Its ids are those of roles or of corps.
Board standingsOf(const World& world, std::int32_t actId);
// The id under which the player stands there; 0 for a player without a corps in a race of corps.
std::int64_t rankedIdOf(const Player& p, const Ranks& ranks);
// Names and levels for the entries of a board.
kite::RankData rankRowOf(const World& world, const Ranked& entry, bool isOfCorps);

void readRanks(Run& run, const Ranks& ranks);
void claimRankReward(Run& run, const Ranks& ranks);

}  // namespace server
