#include "kite/rule/activity/collect/cards.h"

#include "kite/message/activity/collect.h"
#include "kite/rule/bag/item.h"
#include "server/activity/collect/gifts.h"
#include "server/activity/draws.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/corps/corps.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t cardMail = 3101;
constexpr auto setClaimed = "setClaimed", chances = "chances", daysSeen = "daysSeen";

// Each day brings some draws, and each task that is claimed some more.
void addDailyDraws(Run& run) {
  // The update may run many times a day, and the mark on daysSeen lets the first run through
  // alone. With a dayChance of 3, the day adds 3 chances however often this is called.
  if (run.numberToday(daysSeen) > 0) return;
  run.add(daysSeen);
  run.add(chances, run.state.cell("dayChance").number());
}

// Counts different cards, not copies: three copies of one card and one of another make 2.
std::int64_t cardsHeld(const Run& run, std::int32_t target) {
  return std::ranges::count_if(cardsOfTarget(run.state, target),
                               [&](auto card) { return tokensHeld(run, card) > 0; });
}

// The target number is read from the end of the name, so "target3" counts the cards of target 3.
// Names without that prefix get no value.
std::optional<std::int64_t> countTarget(Run& run, const std::string& name) {
  constexpr std::string_view target = "target";
  if (!name.starts_with(target)) return {};
  return cardsHeld(run, std::atoi(name.c_str() + target.size()));
}

// Chances hold the total granted so far, not what remains, so the free draws made are subtracted:
// 5 granted and 2 used leave 3. Once play is over nothing is left.
std::int64_t drawsLeft(const Run& run) {
  return run.isPlayed() ? run.number(chances) - run.number("freeDraws") : 0;
}

void showCards(Run& run) {
  run.state.setParam(1, drawsLeft(run));
  if (run.id == YYHD_ACT_12169_ID) run.state.setParam(2, run.number(setClaimed));
  for (int place = 0; auto card : cardsOf(run.state))
    run.state.put(cardRow(run.id, ++place)).value = tokensHeld(run, card);
  const auto targetCount = std::int32_t(run.state.series("target").size());
  // Goals of targets are numbered from 2, so with three targets the loop runs through 2, 3 and 4.
  for (std::int32_t goal = 2; goal <= targetCount + 1; ++goal) {
    for (int number = 0; auto card : cardsOfTarget(run.state, goal))
      run.state.put(targetCardRow(goal, ++number)).status =
          tokensHeld(run, card) > 0 ? ActClaimed : ActUnmet;
  }
}

void claimSet(Run& run, ActLotteryRsp& answer) {
  if (!isSetDue(run.state)) refuse(Code::ActivityGoalUnmet);
  const auto reward = run.state.cell("JituRewaed").items();
  run.set(setClaimed, 1);
  run.give(reward);
  for (const auto& [id, count] : reward) answer.itemList.push_back({id, count});
}

// No request is waiting at the end, so the answer is filled and dropped. Asking isSetDue first
// makes a set that is not due a quiet skip instead of a refusal.
void giveWholeSet(Run& run) {
  ActLotteryRsp unsent;
  if (isSetDue(run.state)) claimSet(run, unsent);
}

bool drawCard(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  // Type 1 asks for the set in this one activity; in the other it goes on as an ordinary draw.
  if (request.type == 1 && run.id == YYHD_ACT_12169_ID) return claimSet(run, answer), true;
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  const auto cards = prizesOf(run.state, draw);
  const auto place = pickPrize(cards);
  const auto card = cards[place].item.id;
  addTokens(run, card);
  run.add("draws");
  did(run.p, Deed::Drew, 1, run.id);
  // Prizes are counted from 0 here and from 1 in the answer, so the first card is told as 1.
  answer.index = std::int32_t(place) + 1;
  answer.itemList.push_back({card, 1});
  return true;
}

void addTaskDraws(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  constexpr std::int32_t lastTarget = 100;
  // The claims up to index 100 are targets and bring no draws; index 101 is the first that does.
  if (request.index > lastTarget) run.add(chances, run.state.cell("taskChance").number());
}

ActivityRules cardRules() {
  return {.update = addDailyDraws,
          .count = countTarget,
          .prepare = showCards,
          .detail = [](Run& run) { run.state.icon.num += moreWaitingOnBoard(run.state); },
          .claimed = addTaskDraws,
          .draw = drawCard,
          .drawn = [](Run& run, auto&, auto& answer) { answer.wuZi = drawsLeft(run); },
          .playEnds = useFreeDraws,
          .ends = giveWholeSet};
}

const RulesRow nineCards(YYHD_ACT_12169_ID, cardRules());
const RulesRow museum(YYHD_ACT_12193_ID, cardRules());

// A card goes only to somebody who lacks it, so an answered request can't be answered again.
void deliverCard(Run& from, Run& to, const ActSendCardsReq& gift) {
  // The refusals stand before the first change, so a gift that fails moves nothing.
  const auto cards = cardsOf(from.state);
  if (std::ranges::count(cards, gift.cardId) == 0) refuse(Code::Impossible);
  // The sender has to keep a copy: 2 held and 0 at the receiver become 1 and 1.
  if (tokensHeld(from, gift.cardId) < 2) refuse(Code::GiftNeedsSecondCopy);
  if (tokensHeld(to, gift.cardId) > 0) refuse(Code::GiftHeldAlready);
  if (from.numberToday("sent") >= from.state.cell("sendNum").number()) refuse(Code::GiftsSentToday);
  if (to.numberToday(receivedFrom(from)) >= to.state.cell("acceptNum").number())
    refuse(Code::GiftsFullToday);
  addTokens(from, gift.cardId, -1);
  addTokens(to, gift.cardId);
  from.add("sent");
  to.add(receivedFrom(from));
  const std::string note = gift.content.empty() ? "" : "\"" + gift.content + "\"";
  sendMail(to.p, {.cfgId = cardMail,
                  .args = {from.p.role.jueSeMing, MailArgument::items({{gift.cardId, 1}}), note}});
}

// The card that the player has asked for, else the first that is missing. The stand-in then has
// one to spare.
std::optional<ActSendCardsReq> missingCard(Run& standIn, const Run& player) {
  auto cards = cardsOf(player.state);
  // The card asked for counts only if it belongs to this collection. It then stands in the list
  // twice, which does no harm, since the loop stops at the first missing card.
  if (const auto asked = std::int32_t(player.number("askedFor")); std::ranges::count(cards, asked))
    cards.insert(cards.begin(), asked);
  for (auto card : cards) {
    if (tokensHeld(player, card) > 0) continue;
    addTokens(standIn, card, std::max<std::int64_t>(2 - tokensHeld(standIn, card), 0));
    return ActSendCardsReq{player.p.id, "", card, player.id};
  }
  return {};
}

const GiftRow nineCardGifts(YYHD_ACT_12169_ID, {.deliver = deliverCard, .thanks = missingCard});
const GiftRow museumGifts(YYHD_ACT_12193_ID, {.deliver = deliverCard, .thanks = missingCard});

}  // namespace
}  // namespace server
