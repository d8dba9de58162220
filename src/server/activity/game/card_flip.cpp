/*
 * Plays rounds of a card game in which stars decide the prize. A draw request opens a hand, or
 * pays for another try while one is open; endHand then pays for the stars and closes it. The
 * number "hand" steers all of this: 0 means that no hand is open, and any other value is its kind.
 */
#include "kite/rule/activity/game/card_flip.h"

#include "kite/core/random.h"
#include "kite/rule/activity/ids.h"
#include "server/activity/claims.h"
#include "server/activity/run.h"
#include "server/answer.h"

// The run keeps the kind of the hand, its stars and the re-flips that are left.
namespace server {
namespace {

constexpr std::int64_t freeStartsADay = 1;

// The clamp at 0 keeps the count from going negative, and after play there are no free starts at
// all.
std::int64_t freeStarts(const Run& run) {
  return run.isPlayed() ? std::max<std::int64_t>(freeStartsADay - run.numberToday("freeStarts"), 0)
                        : 0;
}

// Only kind 1 can use the free start. Once that is spent, kind 1 costs its own price like the
// others.
void startHand(Run& run, std::int32_t kind) {
  if (kind < 1 || kind > handKinds) refuse(Code::Impossible);
  if (kind == 1 && freeStarts(run) > 0) {
    run.add("freeStarts");
  } else {
    run.takeGold(run.state.row().at("price_", kind).number());
  }
  run.set("hand", kind);
  run.set("reflips", reflipsOfHand);
}

void flipAgain(Run& run, std::int32_t kind) {
  if (kind != run.number("hand")) refuse(Code::Impossible);
  // With a star on every card a paid flip could change nothing, so it is refused before gold is
  // taken.
  if (run.number("reflips") <= 0 || std::ssize(run.list("stars")) >= handCards)
    refuse(Code::ActivityNoDrawsLeft);
  run.takeGold(run.state.cell("price_3").number());
  run.add("reflips", -1);
}

// Every card without a star is turned over. The answer names those that show one now.
bool flip(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  if (request.num != 1) refuse(Code::Impossible);
  run.number("hand") == 0 ? startHand(run, request.type) : flipAgain(run, request.type);
  // Read only after startHand, which sets the kind that picks the chance. The chance is in parts
  // of 10000: at 2500 a roll of 1 to 2500 gives a star.
  const auto chance = run.state.cell("gailv")[run.number("hand")].number();
  auto stars = run.list("stars");
  for (std::int64_t card = 1; card <= handCards; ++card) {
    if (std::ranges::count(stars, card) > 0 || random(1, 10000) > chance) continue;
    stars.push_back(card);
    answer.itemList.push_back({std::int32_t(card), 1});
  }
  run.setList("stars", std::move(stars));
  return true;
}

bool endHand(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != 1 || run.number("hand") == 0) refuse(Code::Impossible);
  run.give(handReward(run.state, int(run.list("stars").size())));
  // startHand does not touch the stars, so they must be emptied here or the next hand would begin
  // with them.
  run.set("hand", 0);
  run.setList("stars", {});
  return true;
}

void showHand(Run& run) {
  run.state.setParam(1, run.number("hand"));
  run.state.setParam(2, freeStarts(run));
  run.state.setParam(4, run.number("hand") != 0 ? run.number("reflips") : reflipsOfHand);
  for (auto card : run.list("stars")) run.state.put(std::int32_t(card));
  // A hand can still be ended once play is over.
  run.state.icon.num += freeStarts(run) > 0 || run.number("hand") != 0;
}

const RulesRow cardFlip(GameDef::YYHD_ZSYT_PANEL, {.detail = showHand,
                                                   .claim = endHand,
                                                   .draw = flip,
                                                   .ends = byClaims({{1, 0}}),
                                                   .isSilentAfterDraw = true});

}  // namespace
}  // namespace server
