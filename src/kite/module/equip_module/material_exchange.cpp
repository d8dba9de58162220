/*
 * Two windows in a row let the player trade materials for an item. The first lists the materials
 * of one exchange whose level gate is open, adds a fixed second cost, and hands the ids and counts
 * of a single exchange to the second. That one works out how many times the player can pay,
 * redraws item and price as the amount changes, asks for confirmation and sends the request. The
 * first closes when it has no open material, the second when not even one exchange can be paid.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/dialog_module.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/step_window.h"

// Exchanging materials for others.
namespace kite {
namespace {

using namespace engine;

// One exchange: which of its materials the player gives.
class MaterialExchangeModule final : public DialogModule {
 public:
  MaterialExchangeModule() { setTitle(getLang("commander_10218")); }

 private:
  const EquipCailiaoCfg* exchange() const {
    return config<EquipCailiaoCfg>().find(loadData<MaterialExchangeMod>().id);
  }
  void registerAll() override { refreshOn<BagChangeNotify, PlayerAttrNotify>(); }
  NodeRef initUI() override { return _room; }

  void doLoad() override {
    // The choice is cleared before the base class loads, so that a material picked for an earlier
    // exchange can't carry over into this one.
    _chosen = {};
    DialogModule::doLoad();
  }

  void doRefresh() override {
    const auto* exchange = this->exchange();
    if (!exchange) return close();
    Nodes parts{infoRow(itemRow({exchange->daojuID, 0})),
                look::sectionHead(getLang("commander_10219"))};
    for (const auto& material : exchange->cost1) {
      if (!the<RoleManager>().checkLevelXianzhi(LevelGate::Item, material.id).open) continue;
      // Id 0 stands for no choice yet, so the first open material becomes the default. This must
      // come before the row is built, because the tick compares against _chosen; later refreshes
      // keep what the player tapped.
      if (_chosen.id == 0) _chosen = material;
      parts.push_back(costRow(material, material.id == _chosen.id, [this, material] {
        _chosen = material;
        refresh();
      }));
    }
    // The id is still 0 here when the list is empty or every material in it is behind its level
    // gate.
    if (_chosen.id == 0) return close();
    parts.push_back(look::sectionHead(getLang("equip_alsoCosts")));
    // The second cost is part of every exchange, so it is shown ticked and a tap only gives a tip.
    parts.push_back(costRow(exchange->cost2, true, tip("commander_10220")));
    parts.push_back(dialogButton("install_exchange", [this] { chooseAmount(); }));
    _room->removeChildren();
    _room->add(sheet(std::move(parts)));
  }

  static NodeRef costRow(ItemCount cost, bool isTicked, std::function<void()> tapped) {
    const Thing thing = itemThing(cost.id);
    NodeRef more;
    // The plus button appears just for a shortage: with 3 owned of 5 needed it is built, with 5 of
    // 5 the node stays null.
    if (thing.owned < cost.count)
      more = look::button(
          "+", [cost] { doNotEnoughItem(cost); },
          {.kind = look::ButtonKind::Green, .height = 44, .width = 52, .textSize = 26});
    auto line = look::listRow(
        {make<Sprite>(look::picture::checkBox(32, isTicked)), itemIcon({cost.id, 0}, 60),
         grow(richText(thing.name, look::bodyText(19, getQualityColor3b(thing.quality)))),
         richText(costText(thing.owned, cost.count), look::bodyText()), more},
        look::picture::RowKind::Normal, 78);
    onTap(*line, std::move(tapped));
    return line;
  }

  void chooseAmount() {
    const auto* row = exchange();
    if (!row) return;
    // The chosen material is tested before the fixed cost, and the first shortage ends the attempt
    // with this window still open.
    for (const auto& cost : {_chosen, row->cost2})
      if (itemThing(cost.id).owned < cost.count) return doNotEnoughItem(cost);
    // The counts are those of one exchange; the next window multiplies them by the amount.
    open(CommanderEquipExchangeItemMod{row->daojuID, _chosen.id, _chosen.count, row->cost2.id,
                                       row->cost2.count});
    close();
  }

  ItemCount _chosen;
  const BoxRef _room = column({.across = Align::Fill}, {});
};

// How often; it begins at the most that the player can pay.
class CommanderEquipExchangeItemModule final : public DialogModule {
 public:
  CommanderEquipExchangeItemModule() { setTitle(getLang("commander_10221")); }

 private:
  const CommanderEquipExchangeItemMod& mod() const {
    return loadData<CommanderEquipExchangeItemMod>();
  }

  // Both costs for the given number of exchanges, the chosen material first; confirm() relies on
  // that order. A count of 5 at 3 times gives 15, multiplied in 64 bits.
  std::vector<ItemCount> price(std::int64_t times) const {
    return {{mod().materialId, mod().materialNum * times},
            {mod().materialId2, mod().materialNum2 * times}};
  }

  // The item and price boxes start empty and are filled by show(), so a change of amount redraws
  // them without rebuilding the picker.
  NodeRef initUI() override {
    _amount->setCaption("bag_itemsAmount_text");
    return sheet({_item, _amount, look::sectionHead(getLang("kit_cost")), _price,
                  dialogButton("install_exchange", [this] { confirm(); })});
  }

  void doRefresh() override {
    // Whole exchanges are counted, at most 999. With 23 owned at 5 each and 7 at 2 each, the
    // limits are 4 and 3, so the most is 3. A count of zero or less gives 0, which avoids the
    // division and closes the window.
    std::int64_t most = 999;
    for (const auto& [id, count] : price(1))
      most = count > 0 ? std::min(most, itemThing(id).owned / count) : 0;
    if (most < 1) return close();
    _amount->setMost(int(most));
  }

  void show(int times) {
    _item->removeChildren();
    _item->add(infoRow(itemRow({mod().exchangeId, times})));
    _price->removeChildren();
    _price->add(costStrip(needsOf(price(times))));
  }

  void confirm() const {
    // The amount is read once, so that the question, the request and the price all speak of the
    // same number.
    const auto times = _amount->value();
    const auto text = [](ItemCount item) { return priceText(needsOf({item})); };
    ask({.name = "CommanderEquipExchangeItemModule.onClickBtnUpgrade",
         .text = getLang("commander_10223", text(price(times)[0]), text(price(times)[1]),
                         text({mod().exchangeId, times})),
         .yes =
             [times, material = mod().materialId, item = mod().exchangeId] {
               // The answer comes later, so it works on copied ids and the copied amount instead
               // of reading the window's data again.
               the<CommanderEquipManager>().reqCmderEquipExchangeReq(material, times, item);
               closeModule<CommanderEquipExchangeItemMod>();
             },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = price(times)[1]});
  }

  const BoxRef _item = column({.across = Align::Fill}, {}),
               _price = column({.across = Align::Fill}, {});
  const Ref<AmountPicker> _amount = amountPicker(1, 1, 1, [this](int times) {
    // show() reads the load data through mod(), so a call from the picker before loading has to be
    // ignored.
    if (isLoaded()) show(times);
  });
};

const ModuleRow<MaterialExchangeModule, MaterialExchangeMod> chooseMaterial;
const ModuleRow<CommanderEquipExchangeItemModule, CommanderEquipExchangeItemMod> chooseAmount;

}  // namespace
}  // namespace kite
