/*
 * Draws officers and other prizes from a board that is dealt anew for each player and day.
 * Requests reach the board through todaysDraw, which deals it when it is empty, and paid actions
 * go through openDraw, which also asks for the level of the academy. Gems and gold have separate
 * counters for the price and separate countdowns to a doubled prize.
 */
#include "kite/rule/officer/draw.h"

#include "kite/config/role/role.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/weighted.h"

namespace server {

// The officer draw. Midnight clears the board, and the next look at it starts a new day.
struct OfficerDrawBoard {
  // An empty prize list marks a day that hasn't begun. The other fields may still be yesterday's
  // until todaysDraw has run.
  GeneralDrawPrizesRsp state;
};

namespace {

constexpr std::int32_t officerWinners = 3;  // the id of this draw's list of winners

// Deals a fixed number of different prizes of each kind, all equally likely.
std::vector<std::int32_t> dealBoard() {
  std::vector<std::int32_t> board;
  const auto& kinds = requiredRow<CommonCfg>("junguanBoard");
  for (const auto& kind : kinds.list) {
    // Sees the board as it grows, so a prize already dealt weighs 0 in the next pick. The board
    // never shows a prize twice.
    const auto canAppear = [&](auto& prize) {
      return prize.leixing == kind.at(0) && std::ranges::count(board, prize.id) == 0 ? 1 : 0;
    };
    for (int i = 0; i < kind.at(1); ++i)
      board.push_back(pickByWeight(config<JunguanCJCfg>(), canAppear).id);
  }
  return board;
}

GeneralDrawPrizesRsp& todaysDraw(Player& p) {
  auto& state = p.get<OfficerDrawBoard>().state;
  // The reference stays valid for the caller, who changes the counters through it.
  if (!state.prizeIdList.empty()) return state;
  // Fields that aren't named go back to their defaults, such as the draws and resets of the day.
  // The two countdowns are carried over, so midnight doesn't take away progress towards a doubled
  // prize.
  state = {.jinbiFreeTimes = 1,
           .baoshiCrit = state.baoshiCrit,
           .jinbiCrit = state.jinbiCrit,
           .prizeIdList = dealBoard()};
  return state;
}

// Looking at the board needs no level, but drawing from it and resetting it do.
GeneralDrawPrizesRsp& openDraw(Player& p) {
  if (owned(p, NeedKind::Level, Academy) < officerDrawAcademyLevel) refuse(Code::LevelTooLow);
  return todaysDraw(p);
}

KeyInt32 drawOne(Player& p, const std::vector<std::int32_t>& board, std::int32_t& untilDoubled) {
  const auto& prizes = config<JunguanCJCfg>();
  // The chances are those of the prizes on the board relative to each other. An id that no longer
  // has a row weighs nothing.
  const auto& prize = *prizes.find(pickByWeight(board, [&](auto id) {
    const auto* row = prizes.find(id);
    return row ? row->weight : 0;
  }));
  // If every tenth prize is doubled, the countdown restarts at 10. Nine draws bring it to 1, and
  // the tenth reaches 0 and doubles.
  const bool isDoubled = --untilDoubled <= 0;
  if (isDoubled) untilDoubled = std::int32_t(commonCfg("junguanCritEvery"));
  const auto amount = isDoubled ? 2 * prize.num : prize.num;
  const auto received = asReceived(p, {prize.item_id, amount});
  give(p, prize.item_id, amount);
  noteWin(p, officerWinners, {{prize.item_id, amount}});
  // Normally the client is told the row of the prize. When the item arrives as something else, it
  // is told that item's id instead, with the count received.
  return {received.id == prize.item_id ? prize.id : received.id, std::int32_t(received.count)};
}

GeneralDrawRsp draw(Player& p, const GeneralDrawReq& m) {
  if (m.drawType < int(StaffDraw::Gems) || m.drawType > int(StaffDraw::FiveGold))
    refuse(Code::Impossible);
  const auto type = StaffDraw(m.drawType);
  const bool forGems = type == StaffDraw::Gems;
  auto& state = openDraw(p);
  // The free draw covers a single gold draw and leaves the counters for the price alone.
  if (type == StaffDraw::Gold && state.jinbiFreeTimes > 0) {
    --state.jinbiFreeTimes;
  } else {
    // Paid at the price for the draws made so far, before this one is counted.
    pay(p, needsOf({officerDrawPrice(type, state.baoshiDrawTimes, state.jinbiDrawTimes)}));
    (forGems ? state.baoshiDrawTimes : state.jinbiDrawTimes) += drawsOf(type);
  }

  std::vector<KeyInt32> prizes;
  // The countdown is passed by reference, so a draw of five moves it five steps and can double a
  // prize in the middle.
  for (int i = 0; i < drawsOf(type); ++i)
    prizes.push_back(drawOne(p, state.prizeIdList, forGems ? state.baoshiCrit : state.jinbiCrit));
  did(p, Deed::OfficerDrawn, drawsOf(type));
  return {m.drawType,           prizes,           state.baoshiDrawTimes, state.jinbiDrawTimes,
          state.jinbiFreeTimes, state.baoshiCrit, state.jinbiCrit};
}

std::vector<activity::Prize> allPrizes() {
  std::vector<activity::Prize> prizes;
  for (const auto& row : config<JunguanCJCfg>())
    prizes.push_back({{row.item_id, row.num}, row.weight});
  return prizes;
}

const Feature officerDraw([] {
  listsWinners(officerWinners, allPrizes);
  // Clearing the list is enough, since todaysDraw resets the counters when it deals the next
  // board.
  due("day", [](Player& p, auto) { p.get<OfficerDrawBoard>().state.prizeIdList.clear(); });
  answer<GeneralDrawPrizesReq>([](Player& p, auto&) { return todaysDraw(p); });
  answer<GeneralDrawReq>(draw);
  answer<GeneralDrawResetReq>([](Player& p, auto&) {
    auto& state = openDraw(p);
    // Depends on the resets already made today and on the VIP level. No price means that no
    // further reset is allowed.
    const auto price = boardResetPrice(state.resetTimes, p.role.vip);
    if (!price) refuse(Code::VipTooLow);
    take(p, GameDef::ITEM_GOLD, *price);
    // Only the prizes change. The counters, the free draw and the countdowns stay as they are.
    state.prizeIdList = dealBoard();
    return GeneralDrawResetRsp{state.prizeIdList, ++state.resetTimes};
  });
});

}  // namespace
}  // namespace server
