#pragma once
#include <source_location>

#include "server/activity/run.h"

namespace server {

// The place of a prize in its pool, from 0, drawn by the weights.
std::size_t pickPrize(const std::vector<Prize>& prizes);
// Draws a prize from that pool, and adds it to the answer's items.
kite::ItemCount drawItem(const std::vector<Prize>& prizes, kite::ActLotteryRsp& answer);

// The steps of a draw, for activities that draw in their own way.
std::int64_t freeDrawsLeft(const Run& run, const Draw& draw);
// Checks the request, then takes a free draw or the price.
void payForDraw(Run& run, const Draw& draw, const kite::ActLotteryReq& request);
// Fills the answer with prizes from the pool, and with the cell of the last one.
void rollPrizes(const Run& run, const Draw& draw, kite::ActLotteryRsp& answer);
// Gives the answer's items, and counts draws, points and winners.
void awardDraw(Run& run, const Draw& draw, kite::ActLotteryRsp& answer);
// Takes all of these steps.
void drawPrizes(Run& run, const Draw& draw, const kite::ActLotteryReq& request,
                kite::ActLotteryRsp& answer);

// Carries out a draw, by the activity's own rules or by its descriptor.
void carryOutDraw(Run& run, const kite::ActLotteryReq& request, kite::ActLotteryRsp& answer);
// For ActivityRules::prepare, if free draws are kept until they are used: each day of the run
// brings one, and so does each time that `done` has grown by what the column `share` says.
void keepFreeDraws(Run& run, std::int64_t done, const char* share);
// For ActivityRules::playEnds.
void useFreeDraws(Run& run);

// Names the player in the line of recent winners, if the items are rare.
void noteWin(Player& p, std::int32_t drawId, const std::vector<kite::ActItem>& items);
// For a draw that is no activity: names its prizes, so that it can have a line of winners.
void listsWinners(std::int32_t drawId, std::function<std::vector<Prize>()> prizes,
                  std::source_location where = std::source_location::current());

void readDraw(Run& run, const Draw& draw);

}  // namespace server
