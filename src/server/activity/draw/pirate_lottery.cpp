#include "kite/rule/activity/draw/pirate_lottery.h"

#include "kite/core/random.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/stand_ins.h"

namespace server {
namespace {

struct Lottery {
  std::map<std::int64_t, RoleId> byNumber;
  // 0 means not drawn yet, and showLottery keeps the prize unclaimable until then.
  std::int64_t winningNumber = 0;
  std::string winner;
};

// Tries again until it hits an unsold number, so it ends only while one is left.
std::int64_t freeNumber(const Lottery& lottery) {
  for (;;)
    if (const auto number = random(10000, 99999); !lottery.byNumber.contains(number)) return number;
}

void showLottery(Run& run) {
  const auto& lottery = readRun<Lottery>(run.p.world, run.id);
  const auto own = run.number("ticket");
  run.state.setParam(ownNumberIn, own);
  run.state.setParam(winningNumberIn, lottery.winningNumber);
  ActDetailRow& row = run.state.put(lotteryPrizeRow);
  row.value1 = nameToday(run.p.world, lottery.winner);
  row.status = run.taken(lotteryPrizeRow) > 0           ? ActClaimed
               : own != 0 && lottery.winningNumber != 0 ? ActClaimable
                                                        : ActUnmet;
  run.state.icon.num += row.status == ActClaimable;
}

// Whoever has another number than the winning one gets the consolation prize.
bool claimPrize(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != lotteryPrizeRow) return false;
  const auto status = run.state.status(lotteryPrizeRow);
  if (status == ActClaimed) refuse(Code::ActivityClaimed);
  if (status != ActClaimable) refuse(Code::ActivityGoalUnmet);
  const bool hasWon = run.state.param(ownNumberIn) == run.state.param(winningNumberIn);
  run.markTaken(lotteryPrizeRow);
  run.give(run.state.cell(hasWon ? "dajiang" : "bdreward").items());
  return true;
}

void handOutNumber(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  // A player keeps the first number; later claims of this key change nothing.
  if (request.index != lotteryTicketKey || run.number("ticket") != 0) return;
  auto& lottery = ofRun<Lottery>(run.p.world, run.id);
  const auto number = freeNumber(lottery);
  lottery.byNumber[number] = run.p.id;
  run.set("ticket", number);
}

// One stand-in of eight has a number too.
void drawNumber(World& world, const Stage& stage) {
  if (stage.state != ClaimStage) return;
  auto& lottery = ofRun<Lottery>(world, pirateLottery);
  const auto others = standIns(world);
  const auto sold = std::ssize(lottery.byNumber), all = sold + std::ssize(others) / 8;
  if (all == 0) {
    // A number is set even without entrants, as 0 would read as not drawn.
    lottery.winningNumber = freeNumber(lottery);
    return;
  }
  const auto place = random(0, all - 1);
  const auto ticket = place < sold
                          ? *std::next(lottery.byNumber.begin(), place)
                          : std::pair<const std::int64_t, RoleId>(
                                freeNumber(lottery), others[std::size_t(place - sold) * 8]);
  lottery.winningNumber = ticket.first;
  lottery.winner = roleAt(world, ticket.second).jueSeMing;
}

const RulesRow rules(pirateLottery,
                     {.update = [](Run& run) { dropFromPlay(run, "gailvchoose"); },
                      .prepare =
                          [](Run& run) { showTokens(run, run.state.cell("gailvchoose").prizes()); },
                      .detail = showLottery,
                      .claim = claimPrize,
                      .claimed = handOutNumber});

const Feature drawings([] { onStage(pirateLottery, drawNumber); });

}  // namespace
}  // namespace server
