#include "kite/manager/build/timed_work.h"

#include "kite/event/bag/bag.h"
#include "kite/event/build/build.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/corps/corps.h"

namespace kite {
namespace {

// How the kinds differ for the player. What the server must know too stands in TimerRule.
struct TimerRow {
  const char* finishText;  // questions; this one with the price
  const char* cancelText;
  int sale;  // number of the sale that makes it cheaper; 0: none
  int help;  // type of the corps' help; 0: none
  bool (*runs)(const Timer& timer);
  void (*finish)(const Timer& timer);
  void (*cancel)(const Timer& timer);
};

const std::map<TimerKind, TimerRow> rows = {
    {TimerKind::Building,
     {"build_buy_time", "build_alert_cancel", 5, 1,
      [](auto& timer) {
        const auto* building = the<BuildManager>().getBuildDataById(timer.id);
        return building && building->leftTime.sent > 0;
      },
      [](auto& timer) { the<BuildManager>().reqSpeedUpUpgrade(timer.id); },
      [](auto& timer) { the<BuildManager>().reqCancelBuildUpgrade(timer.id); }}},
    {TimerKind::Weapon,
     {"armory_buy_time", "armory_cancel_tip", 3, 0,
      [](auto& timer) { return the<ArmoryManager>().getProduceUnit(timer.index) != nullptr; },
      [](auto& timer) { the<ArmoryManager>().reqSpeedUpProduce(timer.id, timer.index); },
      [](auto& timer) { the<ArmoryManager>().reqCancelProduceList(timer.id, timer.index); }}},
    {TimerKind::Ammo,
     {"armory_buy_time", "armory_cancel_tip", 0, 0,
      [](auto& timer) { return the<AmmoManager>().getProduceUnit(timer.index) != nullptr; },
      [](auto& timer) { the<AmmoManager>().reqAmmoProduceSpeedUpReq(timer.index); },
      [](auto& timer) { the<AmmoManager>().reqAmmoDeproduceReq(timer.index); }}},
};

bool canHave(const Timer& timer, Offer offer) {
  const double left = timer.left.left();
  switch (offer) {
    case Offer::Free:
      return left > 0 && left <= timer.freeSeconds;
    case Offer::Help:
      return !timer.helped && rows.at(timer.kind).help != 0 && the<RoleManager>().isInGroup();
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

// A building may have begun its next step while a question was open; that is another timer.
bool stillRuns(const Timer& timer) {
  const bool isPast = timer.kind == TimerKind::Building && timer.left.left() <= 0;
  return !isPast && rows.at(timer.kind).runs(timer);
}

void askForHelp(const Timer& timer) {
  const auto type = rows.at(timer.kind).help;
  request(CorpsHelpReq{timer.id, type});
  if (timer.kind == TimerKind::Building) dispatchEvent(EventName::BUILD_HELPED{timer.id});
  the<TipsWordManager>().showKey("team_1179");
}

}  // namespace

Timer timerOf(const BuildingRecord& building) {
  return {.kind = TimerKind::Building,
          .id = building.id,
          .index = building.type,
          .left = building.leftTime,
          .total = building.totalTime,
          .freeSeconds = double(the<BuildManager>().getFreeTime(building)),
          .helped = building.isHelped != 0};
}

Timer timerOf(TimerKind kind, const ProduceUnit& order) {
  return {.kind = kind,
          .id = order.buildId,
          .index = order.index,
          .left = order.leftTime,
          .total = order.ttlTime};
}

Offer offerFor(const Timer& timer, std::initializer_list<Offer> order) {
  const auto* found =
      std::find_if(order.begin(), order.end(), [&](Offer offer) { return canHave(timer, offer); });
  return found == order.end() ? Offer::None : *found;
}

std::string finishQuestion(const Timer& timer) {
  const auto& row = rows.at(timer.kind);
  EventName::SPEED_UP_SALE sale{row.sale, finishPrice(timer)};
  if (row.sale != 0) dispatchEvent(sale);
  return getLang(row.finishText, sale.gold) + sale.text;
}

void hurry(const Timer& timer, Offer offer, std::string asker, std::function<void()> done) {
  const auto& row = rows.at(timer.kind);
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
      if (timer.kind == TimerKind::Weapon && the<GuideManager>().isBeginning()) return finish();
      return ask({.name = std::move(asker),
                  .text = finishQuestion(timer),
                  .still = [=] { return stillRuns(timer); },
                  .yes = finish,
                  .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
    case Offer::None:
      break;
  }
}

void cancel(const Timer& timer, std::string asker) {
  const auto& row = rows.at(timer.kind);
  ask({.name = std::move(asker),
       .text = getLang(row.cancelText),
       .still = [=] { return stillRuns(timer); },
       .yes = [=, &row] { row.cancel(timer); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

}  // namespace kite
