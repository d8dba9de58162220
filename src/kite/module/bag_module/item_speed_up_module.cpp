/*
 * Shows a running timer above a list of the ways to end it sooner, and carries out the one that is
 * tapped. doRefresh builds the countdown and fills the list from offers(), which yields plain item
 * ids; cell() draws each id, and its button hands the id to use(). From there the way leads to
 * hurry, to useSpeedUps or to the window that asks for a number of items. No timer is stored here:
 * timer() works it out again at each call, so a change such as help from the corps counts from the
 * next call on.
 */
#include "engine/list.h"
#include "engine/sprite.h"
#include "kite/event/bag/bag.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/timed_work.h"
#include "kite/message/build/research.h"
#include "kite/message/corps/corps.h"
#include "kite/module/bag_module/speed_up.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/rates.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
using namespace GameDef;

// Everything that ends a running timer sooner: items, gold and, shortly before its end, nothing at
// all.
class ItemSpeedUpModule final : public DialogModule {
  Timer timer() const { return withHelp(loadData<ItemSpeedUpMod>().info); }
  // The first test keeps a timer without a free span from turning free when its chargeable time
  // runs out.
  bool isFree() const { return timer().freeSeconds > 0 && chargeable(timer()) <= 0; }

  void registerAll() override {
    refreshOn<BagChangeNotify, PlayerAttrNotify, CorpsHelpNotify, ResearchListNotify>();
  }
  void doLoad() override {
    DialogModule::doLoad();
    // The check below is needed only while a free end is still to come, so a timer without a free
    // span or one that is free already goes without it.
    if (timer().freeSeconds <= 0 || isFree()) return;
    // The list frees the row that counts down to this moment while it is out of view.
    const auto look = [this] {
      if (!isFree()) return false;
      // The batch window would spend items on a timer that can now be ended for nothing, so it
      // goes before the list is drawn again.
      closeModule<SpeedUpBatchUseMod>();
      refresh();
      return true;
    };
    addCaller("free", look, 0, 0.1);
  }
  NodeRef initUI() override {
    setTitle(getLang("bag_1038"));
    auto watch = make<Sprite>(look::icon("stopwatch", 38, {look::brassShades, 1.3f, 2}));
    return column({.gap = 12, .padding = 16, .across = Align::Fill},
                  {look::inset({.gap = 2, .padding = 12},
                               {row({.gap = 10}, {watch, _left}),
                                make<Label>(getLang("bag_1039"), look::quietText())}),
                   _list});
  }
  void doRefresh() override {
    // One step is a row and its gap. Two offers give a list two steps high, while seven stop at
    // 4.5 steps and are scrolled.
    constexpr float step = look::measure::row + look::measure::gap, mostRows = 4.5;
    auto left = countdownLabel(timer().left, formatTime, [this] {
      closeModule<SpeedUpBatchUseMod>();
      close();
    });
    left->setStyle(look::bodyText(36, look::palette::amber));
    _left->removeChildren();
    _left->add(left);
    _list->show(offers());
    _list->setSize({0, step * std::min(float(_list->count()), mostRows)});
  }

  // Ids of items; gold and the free end stand among them.
  std::vector<std::int32_t> offers() const {
    // Once the end is free it is the sole offer, so no items or gold can be spent on it from this
    // list.
    if (isFree()) return {ITEM_FREE_SPEEDUP};
    auto& bag = the<BagManager>();
    auto ids = bag.getSpeedUpItemList(timerRule(timer().kind).itemType);
    if (timer().freeSeconds > 0) ids.push_back(ITEM_FREE_SPEEDUP);
    if (bag.getBaseItemAmount(ITEM_GOLD) > 0) ids.push_back(ITEM_GOLD);
    // The rows stand in ascending order of id, so the places of gold and of the free end come from
    // their ids and not from the pushes above.
    std::sort(ids.begin(), ids.end());
    return ids;
  }

  NodeRef cell(std::int32_t itemId) {
    const bool isItem = itemId != ITEM_GOLD && itemId != ITEM_FREE_SPEEDUP;
    InfoRow info = itemRow({itemId, isItem ? the<BagManager>().getBaseItemAmount(itemId) : 0});
    if (itemId == ITEM_GOLD) {
      info.text = "";
      // The label holds a copy of the timer and asks for the price anew as it counts. A changed
      // timer reaches it when the row is made again.
      info.under = countdownLabel(timer().left, [timer = timer()](double) {
        return getLang("bag_1040", finishPrice(timer));
      });
    } else if (itemId == ITEM_FREE_SPEEDUP && isFree()) {
      info.text = getLang("build_3");
    } else if (itemId == ITEM_FREE_SPEEDUP) {
      info.text = "";
      // Counts down to the start of the free span and not to the end of the work: a sent of 1000
      // with 300 free seconds becomes 700, while the moment in at stays the same.
      info.under =
          countdownLabel({timer().left.sent - std::int64_t(timer().freeSeconds), timer().left.at},
                         [](double left) { return getLang("bag_1041", formatTime(left)); });
    }
    auto button =
        look::button(getLang("bag_btn_useItem"), [this, itemId] { use(itemId); }, {.width = 108});
    // The free end is listed before its time has come, and the grey button tells the two states
    // apart.
    button->setGray(itemId == ITEM_FREE_SPEEDUP && !isFree());
    info.right = button;
    return infoRow(std::move(info));
  }

  void use(std::int32_t itemId) {
    constexpr auto asker = "ItemSpeedUpCell:onSpeedClick";
    const auto done = [] { closeModule<ItemSpeedUpMod>(); };
    if (itemId == ITEM_GOLD) return hurry(timer(), Offer::Gold, asker, done);
    if (itemId == ITEM_FREE_SPEEDUP) return hurry(timer(), Offer::Free, asker, done);
    const auto* item = BagManager::getSpeedUpItemCfg(itemId);
    if (!item) return;
    // Part of a second counts as a whole one, and so does each item begun: 1000 seconds at a speed
    // of 300 need 4 items. A player who owns 3 gets a count of 3.
    const auto needed = perStarted(std::int64_t(std::ceil(chargeable(timer()))), item->speed);
    const auto count = std::min(needed, the<BagManager>().getBaseItemAmount(itemId));
    // With a count of 1 or less there is nothing to choose, so one item is used without opening
    // the batch window.
    if (count <= 1) return useSpeedUps(timer(), {itemId, 1}, "ItemSpeedUpCell.toUseSpeedItem");
    open(SpeedUpBatchUseMod{{itemId, count}, timer()});
  }

  const BoxRef _left = row({.gap = 0}, {});
  const Ref<List<std::int32_t>> _list = make<List<std::int32_t>>(
      ListStyle{.gap = look::measure::gap}, [this](std::int32_t id) { return cell(id); });
};
const ModuleRow<ItemSpeedUpModule, ItemSpeedUpMod> row;

}  // namespace kite
