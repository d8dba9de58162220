/*
 * Offers, asks about and carries out the ways to shorten or cancel a timer, whatever kind it is.
 * Managers register their actions through static TimerRow objects, and the functions here look
 * them up by kind; at() throws for a kind without a row. A caller makes a Timer, lets offerFor()
 * choose, and passes both to hurry(). A Timer is a copy that can grow old while a question is
 * open, which is why withHelp() and the row's runs() consult the managers again.
 */
#include "kite/manager/build/timed_work.h"

#include "kite/core/clashes.h"
#include "kite/event/bag/bag.h"
#include "kite/event/build/build.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/research_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/corps/corps.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

// A local static, because TimerRow objects in other source files may be constructed before the
// globals of this one. Elements of a map do not move, so references to a row stay good when others
// are added.
std::map<TimerKind, TimerActions>& rows() {
  static std::map<TimerKind, TimerActions> all;
  return all;
}

bool canHave(const Timer& timer, Offer offer) {
  const double left = timer.left.left();
  switch (offer) {
    case Offer::Free:
      // With 300 free seconds, 300 left is free and 301 is not; a timer that has run out is not
      // offered either.
      return left > 0 && left <= timer.freeSeconds;
    case Offer::Help:
      return !timer.helped && rows().at(timer.kind).help != 0 && the<RoleManager>().isInGroup();
    case Offer::Items:
      return left > 0 && timerRule(timer.kind).itemType != 0 &&
             !the<BagManager>().getSpeedUpItemList(timerRule(timer.kind).itemType).empty();
    case Offer::Gold:
      return left > 0 && finishPrice(timer) > 0;
    case Offer::None:
      break;
  }
  return false;
}

void askForHelp(const Timer& timer) {
  const auto& row = rows().at(timer.kind);
  request(CorpsHelpReq{timer.id, row.help});
  // The owner marks its record here, before any answer comes, if it has given such an action.
  if (row.helped) row.helped(timer);
  showTip("team_1179");
}

}  // namespace

TimerRow::TimerRow(TimerKind kind, TimerActions actions, std::source_location where) {
  // A kind whose name is refused is not stored, so it cannot replace the row that is there.
  if (claimName("timer kind " + std::to_string(int(kind)), placeText(where)))
    rows()[kind] = actions;
}

Timer timerOf(const BuildingRecord& building) {
  return {.kind = TimerKind::Building,
          .id = building.id,
          .index = building.type,
          .left = building.leftTime,
          .total = building.totalTime,
          .freeSeconds = double(the<BuildManager>().getFreeTime(building)),
          .helped = building.isHelped != 0};
}

// An order takes two numbers to identify: its building goes into id and its own index into index.
Timer timerOf(TimerKind kind, const ProduceUnit& order) {
  return {.kind = kind,
          .id = order.buildId,
          .index = order.index,
          .left = order.leftTime,
          .total = order.ttlTime};
}

// Only the time left is renewed, and only if the total still matches, since the same id may be on
// its next step by now. A kept timer of 3600 is left as it is once the building runs one of 7200.
// Other kinds come back unchanged.
Timer withHelp(Timer timer) {
  if (timer.kind == TimerKind::Building) {
    const auto* building = the<BuildManager>().getBuildDataById(timer.id);
    if (building && building->totalTime == timer.total) timer.left = building->leftTime;
  } else if (timer.kind == TimerKind::Research) {
    const auto research = the<ResearchManager>().getTimer(timer.id);
    if (research && research->total == timer.total) timer.left = research->left;
  }
  return timer;
}

Offer offerFor(const Timer& timer, std::initializer_list<Offer> order) {
  const auto* found =
      std::find_if(order.begin(), order.end(), [&](Offer offer) { return canHave(timer, offer); });
  return found == order.end() ? Offer::None : *found;
}

// Listeners may change the event's price and text, so it is returned after the dispatch. A kind
// with sale 0 sends no event and keeps the plain price.
EventName::SPEED_UP_SALE saleOf(const Timer& timer) {
  const auto& row = rows().at(timer.kind);
  EventName::SPEED_UP_SALE sale{row.sale, finishPrice(timer)};
  if (row.sale != 0) dispatchEvent(sale);
  return sale;
}
std::string finishQuestion(const Timer& timer) {
  const auto sale = saleOf(timer);
  return getLang(rows().at(timer.kind).finishText, sale.gold) + sale.text;
}

void hurry(const Timer& timer, Offer offer, std::string asker, std::function<void()> done) {
  const auto& row = rows().at(timer.kind);
  // The timer is copied because the question outlives this call, while the row can be held by
  // reference since it lives in the static map.
  const auto finish = [=, &row] {
    row.finish(timer);
    if (done) done();
  };
  switch (offer) {
    case Offer::Free:
      return finish();
    case Offer::Help:
      askForHelp(timer);
      if (done) done();
      return;
    case Offer::Items:
      return open(ItemSpeedUpMod{timer});
    case Offer::Gold:
      // The guide for newcomers hurries an order of units.
      if (timer.kind == TimerKind::Weapon && the<GuideManager>().isBeginning() &&
          the<GuideManager>().isPointing())
        return finish();
      // The text is a function so that each call takes the time and the price afresh.
      return ask({.name = std::move(asker),
                  .text = [=] { return finishQuestion(withHelp(timer)); },
                  .still = [=, &row] { return row.runs(timer); },
                  .yes = finish,
                  .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
                  .price = {GameDef::ITEM_GOLD, saleOf(withHelp(timer)).gold}});
    case Offer::None:
      break;
  }
}

void cancel(const Timer& timer, std::string asker) {
  const auto& row = rows().at(timer.kind);
  ask({.name = std::move(asker),
       .text = getLang(row.cancelText),
       .still = [=, &row] { return row.runs(timer); },
       .yes =
           [=, &row] {
             // The request goes first, so that follow() is set up for its answer.
             row.cancel(timer);
             // Part of the cost comes back just before the answer.
             the<Answers>().follow([](bool isAccepted) {
               if (isAccepted) showReceived();
             });
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {.count = timer.total / 3600}});  // hours
}

}  // namespace kite
