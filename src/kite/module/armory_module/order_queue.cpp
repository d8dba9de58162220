/*
 * Draws the queue of a place that produces, and decides whether one more order fits in. A page is
 * a picture of the first order above the rows of the queue: the orders, then the free places, then
 * a locked place if a higher VIP level opens one. The rows and checkOrderPlace both take the
 * number of places from queuePlaces for the current role, so what is shown and what is enforced
 * agree. The functions keep no state and draw just the orders they are given.
 */
#include "kite/module/armory_module/order_queue.h"

#include "engine/scroll.h"
#include "engine/sprite.h"
#include "kite/event/bag/recharge.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/module/build_module/timed_row.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/build/refit.h"
#include "kite/rule/service/vip.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// One order with its timer. The asker names are put together from the kind, so that speeding up
// and cancelling have names of their own for each kind of queue.
NodeRef orderRow(TimerKind kind, const ProduceUnit& order) {
  const Thing thing = itemThing(order.weaponId);
  // Items are offered only for weapons, and not while the beginners' guide runs. Otherwise both
  // entries of `offers` below are gold.
  const bool onlyGold = kind != TimerKind::Weapon || the<GuideManager>().isBeginning();
  const std::string cell = kind == TimerKind::Weapon ? "ArmoryProducingCell"
                           : kind == TimerKind::Ammo ? "AmmoProducingCell"
                                                     : "RepackProducingCell";
  return timedRow(
      {.timer = timerOf(kind, order),
       .asker = cell + ":onSpeedClick",
       .cancelAsker = cell + ":onCancelClick",
       .left = itemIcon({order.weaponId, 0}),
       .title = getQualityRGB(thing.quality) + thing.name + " ×" + grouped(order.amount),
       .offers = {onlyGold ? Offer::Gold : Offer::Items, Offer::Gold},
       .waits = order.status == Waiting});
}

NodeRef emptyPlace(const char* icon, std::string text, NodeRef button = {}) {
  auto sign = make<Sprite>(look::icon(icon, 48, {look::shades(look::palette::steel5), 1.3f, 2}));
  return look::inset(
      {.across = Align::Fill},
      {row({.gap = 12, .padding = {10, 0, 14, 0}, .height = look::measure::row},
           {stack({.width = look::measure::itemInRow}, {sign}),
            grow(make<Label>(std::move(text), look::quietText(look::type::body))), button})});
}

// The first order counts as the one in work. Without orders a default Thing stands in, which gives
// the spotlight its quality, and the picture is a factory icon.
NodeRef workshop(const std::vector<ProduceUnit>& orders) {
  constexpr Size light{640, 320};
  const Thing made = orders.empty() ? Thing{} : itemThing(orders.front().weaponId);
  NodeRef picture =
      make<Sprite>(look::icon("factory", 150, {look::shades(look::palette::steel4), 3, 6}));
  if (!orders.empty()) picture = productPicture(orders.front().weaponId, 190);
  const auto text = orders.empty() ? getLang("armory_idle") : getLang("armory_atWork", made.name);
  return stack({.height = light.height},
               {grow(make<Sprite>(look::spotlight(made.quality, light))),
                grow(make<Sprite>(look::footlight(light))),
                column({.gap = 24, .padding = {0, 24, 0, 0}},
                       {picture, make<Label>(text, look::outlinedText(24))})});
}

}  // namespace

// Returns true only if a place is free: 2 orders in 3 places pass, 3 in 3 don't. Each other way
// returns false, also after the gift is requested or more places are offered, so the caller must
// not place the order then.
bool checkOrderPlace(TimerKind kind, std::size_t orders, const std::function<void()>& offerMore) {
  if (std::int64_t(orders) < queuePlaces(kind, role())) return true;
  // The queue is as long as can be if it has reached the limit or if no further VIP level adds
  // places. The workshop has a limit of its own; the other kinds share one.
  if (queuePlaces(kind, role()) >= RoleManager::getQueueLimitNum(kind == TimerKind::Workshop
                                                                     ? Queue::ZhiZaoDL
                                                                     : Queue::ShengChanDL) ||
      VipManager::getNextVipOpen(vipQueuePlaces) == 0) {
    showTip("armory_produce_list_full");
  } else if (the<BuildManager>().isExtraGiveVipGet()) {
    // The gift goes before `offerMore`, so a player who can still get it isn't sent to an offer
    // first.
    the<BuildManager>().reqExtraGiveVipExp();
  } else {
    offerMore();
  }
  return false;
}

NodeRef orderQueue(TimerKind kind, const std::vector<ProduceUnit>& orders, QueuePlace where,
                   const std::function<void()>& toProducts) {
  const bool isTab = where == QueuePlace::Tab;
  // 0 means that no higher level opens more places; then the hint stays empty and the locked row
  // at the end is left out.
  const auto vip = VipManager::getNextVipOpen(vipQueuePlaces);
  const auto hint = vip ? getLang(role().vip > 0 ? "research_17" : "task_1018", vip) : "";
  const auto* header = isTab ? "diy_list_info1" : "armory_produce_newUnit";
  std::vector<NodeRef> rows{
      look::sectionHead(getLang(header, orders.size(), queuePlaces(kind, role()), hint))};
  for (const auto& order : orders) rows.push_back(orderRow(kind, order));
  // Counts in signed numbers from the orders up to the places: 1 order in 3 places gives 2 free
  // rows. More orders than places give none, as the loop ends at once.
  for (auto place = std::int64_t(orders.size()); place < queuePlaces(kind, role()); ++place) {
    rows.push_back(emptyPlace("gears", getLang("armory_freePlace")));
    // An empty function means that the caller has no list of products to lead to, so the row gets
    // no tap.
    if (toProducts) onTap(*rows.back(), toProducts);
  }
  if (vip) {
    // The locked place shows the same hint as the heading, and its button leads to the recharge
    // window.
    rows.push_back(emptyPlace(
        "padlock", hint,
        look::button(getLang(isTab ? "common_upLable_text" : "common_10036"),
                     [] { open(RechargeMod{.index = 2}); }, {.kind = look::ButtonKind::Blue})));
  }
  return column({.gap = 8, .padding = 14, .along = Align::Start, .across = Align::Fill},
                std::move(rows));
}

NodeRef queuePage(TimerKind kind, const std::vector<ProduceUnit>& orders,
                  const std::function<void()>& toProducts) {
  return column({.along = Align::Start, .across = Align::Fill},
                {workshop(orders), orderQueue(kind, orders, QueuePlace::Tab, toProducts)});
}

}  // namespace kite
