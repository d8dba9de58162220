/*
 * Runs two dialogs that spend items: one feeds experience items to a device, the other advances a
 * component by a level. Both draw from the manager's current data, check the items again on a tap
 * and send a request; the server's answer or a bag change then draws them anew. Neither dialog
 * changes a record itself. A close by the player, or for want of items, goes through closeClick,
 * which sends a guide event first, while a device or component that cannot be found closes the
 * dialog directly.
 */
#include "kite/event/ship/device.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/message/bag/bag.h"
#include "kite/module/dialog_module.h"
#include "kite/module/ship_module/device/device_parts.h"
#include "look/widgets/bar.h"

// The two dialogs that spend items on a device: for its level, and for a component.
namespace kite {
namespace {

using namespace engine;

constexpr double repeatGuard = 0.5;  // seconds

ArmsDeviceManager& devices() { return the<ArmsDeviceManager>(); }

class DeviceLevelUpModule final : public DialogModule {
  const DeviceRecord* device() const {
    return devices().getDeviceInfo(loadData<DeviceLevelUpMod>().id);
  }
  static int owned(const ItemCount& item) {
    // The picker works with int, but a bag count can be wider, so larger counts are cut to
    // INT32_MAX before the cast.
    return int(std::min<std::int64_t>(ownedAmount(NeedKind::Item, item.id), INT32_MAX));
  }

  void registerAll() override { refreshOn<PodUpLvRsp, BagChangeNotify>(); }

  void closeClick() override {
    dispatchEvent(EventName::ARMSDEVICE_GUIDE_2{});
    close();
  }

  NodeRef initUI() override {
    setTitle(getLang("armsDevice_16"));
    _button->guard(repeatGuard);
    _button->setName("feed");
    _controls = column({.gap = 12, .across = Align::Fill},
                       {_amount, note(getLang("armsDevice_39")), _capNote, row({_button})});
    const auto& items = deviceCommon().daojExp;
    // Starts with the first item that the player owns: with counts of 0, 4 and 2, the second. If
    // none is owned it takes the first, whose sources the button then offers. An empty list leaves
    // _item as it was made.
    const auto first = std::ranges::find_if(items, [](auto& item) { return owned(item) > 0; });
    if (!items.empty()) _item = first == items.end() ? items.front() : *first;
    return sheet({_head, row({.gap = 12}, {grow(_bar), _added}), _items, _controls, _maxMark});
  }

  void doRefresh() override {
    if (!device()) return close();
    const bool isMax = device()->level >= getDeviceMaxLv();
    _controls->setVisible(!isMax);
    _maxMark->setVisible(isMax);
    // There are two limits. The final maximum replaces the controls with a mark, while the cap of
    // the present quality rises with a promotion, so it only adds a note and grays the button.
    const bool isAtCap = device()->level >= getTopLvByQuality(device()->jinjie);
    _capNote->setVisible(isAtCap);
    _button->setGrayLook(isAtCap);
    showItems();
    // One piece is enough to feed the device, so the button asks for one whatever the picker says.
    showUpgradeOrGet(*_button, "common_upgrade_text", {_item.id, 1});
    // Read before setRange, which may alter the value. With 5 chosen and 3 left it becomes 3; 2 of
    // 8 stays 2; 0 of 8 becomes 8, so the picker starts at everything owned. The preview depends
    // on this too, as only the picker's callback runs it.
    const int chosen = _amount->value(), all = owned(_item);
    _amount->setRange(0, all);
    _amount->setValue(chosen == 0 || chosen > all ? all : chosen);
  }

  void showItems() {
    Nodes icons;
    for (const auto& item : deviceCommon().daojExp) {
      // Made with a count of 0 and then given the owned number, because item.count is the
      // experience of one piece and not an amount in the bag.
      auto icon = itemIcon({item.id, 0}, 96);
      icon->setCount(grouped(owned(item)));
      icon->setSelected(item.id == _item.id);
      // A tap on the chosen item changes nothing. After a real change, doRefresh keeps the picked
      // amount if the player has that many of the new item, and otherwise takes all of them.
      icon->onIconClickCallBack([this, item] {
        if (std::exchange(_item, item).id != item.id) refresh();
      });
      icons.push_back(icon);
    }
    const Thing chosen = itemThing(_item.id);
    _items->removeChildren();
    _items->add(row({.gap = 36}, std::move(icons)));
    _items->add(note(colored(chosen.name, getQualityColor3b(chosen.quality), COLOR_7) + ": " +
                     chosen.text));
  }

  void preview(int amount) {
    // The picker is made along with the other fields, so its callback may come before the dialog
    // is loaded. The device can also be gone by then.
    if (!isLoaded() || !device()) return;
    const auto& now = *device();
    // With 50 of 200 experience and 3 pieces of 100 each, 300 are added: the bar stands at 50, the
    // part ahead is set to 350, and the text still says 50 of 200.
    const auto added = _item.count * amount, need = levelExperience(now.level);
    _bar->setProgress(double(now.exp), double(need));
    _bar->setAhead(double(now.exp + added), double(need));
    _bar->setText(outOf(now.exp, need));
    _added->setText("+" + grouped(added));
    // A result of 0 leaves the second value empty, so that only the present level is shown.
    const auto next = previewedLevel(now, added);
    const auto* cfg = ArmsDeviceManager::getDeviceCfg(now.podid);
    _head->removeChildren();
    _head->add(deviceCell(now, 110));
    _head->add(grow(column({.gap = 12, .across = Align::Fill},
                           {make<Label>(cfg ? getLang(cfg->name) : "",
                                        look::bodyText(24, getQualityColor3b(now.jinjie))),
                            attributeLine(getLang("armsDevice_13"), grouped(now.level),
                                          next ? grouped(next) : "", "", "upgrade")})));
  }

  void upgrade() {
    // With no piece left, the item's sources open and this dialog closes. Otherwise the amount is
    // cut to what is owned now, as the picker may hold an older number, and 0 sends nothing.
    if (!hasOrGet({_item.id, 1})) return closeClick();
    const auto amount = std::min(_amount->value(), owned(_item));
    if (amount > 0) devices().reqPodUpLvReq(loadData<DeviceLevelUpMod>().id, _item.id, amount);
  }

  ItemCount _item;  // the chosen one, and the experience that each gives
  NodeRef _controls;
  const BoxRef _head = row({.gap = 18}, {});
  const BoxRef _items = column({.gap = 8, .across = Align::Fill}, {});
  const NodeRef _capNote = note(getLang("device_needs_promotion"));
  const NodeRef _maxMark = note(getLang("device_max_level"));
  const Ref<look::Bar> _bar = make<look::Bar>(look::BarStyle{.kind = look::BarKind::Blue});
  const Ref<Label> _added = make<Label>("", look::bodyText(20, look::palette::amber));
  const Ref<look::Button> _button = wideButton("common_upgrade_text", [this] { upgrade(); });
  const Ref<AmountPicker> _amount = amountPicker(0, 0, 0, [this](int amount) { preview(amount); });
};

const ModuleRow<DeviceLevelUpModule, DeviceLevelUpMod> levelUpRow;

class ZuJianAdvanceModule final : public DialogModule {
  const DeviceZujianCfg* component() const {
    return config<DeviceZujianCfg>().find(loadData<ZuJianAdvanceMod>().id);
  }

  void registerAll() override { refreshOn<PodPartJJRsp, BagChangeNotify>(); }

  void closeClick() override {
    dispatchEvent(EventName::ARMSDEVICE_GUIDE_4{});
    close();
  }

  NodeRef initUI() override {
    setTitle(getLang("armsDevice_14"));
    // The guard and the name are set once, since refreshes rebuild only _body and keep this
    // button.
    _button->guard(repeatGuard);
    _button->setName("advance");
    return sheet({_body, row({_button})});
  }

  void doRefresh() override {
    const auto* shown = component();
    if (!shown) return close();
    const auto level = devices().getZuJianLv(shown->id);
    const auto cost = nextComponentCost(shown->id, level);
    const auto color = getQualityColor3b(componentLook(level).pinzhi);
    auto texts = column({.gap = 6, .across = Align::Fill},
                        {make<Label>(getLang(shown->name), look::bodyText(24, color)),
                         richText(getLang(shown->desc))});
    _body->removeChildren();
    _body->add(row({.gap = 18}, {componentCell(shown->id, level, 104), grow(texts)}));
    _body->add(look::sectionHead(getLang("common_10049")));
    // The properties one level higher are asked for even at the last level. If that list is empty,
    // the lines show the present values alone.
    _body->add(propertyLines(componentProperties(shown->id, level),
                             componentProperties(shown->id, level + 1)));
    _button->setVisible(cost.has_value());
    // No next cost means the last level: the button is hidden and a note takes the place of the
    // cost.
    if (!cost) return _body->add(note(getLang("device_max_level")));
    _body->add(look::sectionHead(getLang("kit_cost")));
    _body->add(costStrip(needsOf({*cost})));
    showUpgradeOrGet(*_button, "common_upgrade_text", *cost);
  }

  void advance() {
    const auto* shown = component();
    if (!shown) return;
    // Level and cost are read again here, so a tap that follows an answer is checked against the
    // new level's cost and not the one first drawn.
    const auto cost = nextComponentCost(shown->id, devices().getZuJianLv(shown->id));
    if (!cost) return;
    // When items are short, hasOrGet has already opened their sources, and the dialog makes way
    // for them.
    hasOrGet(*cost) ? devices().reqPodPartJJReq(shown->zhuangzhid, shown->id) : closeClick();
  }

  const BoxRef _body = column({.gap = 12, .across = Align::Fill}, {});
  const Ref<look::Button> _button = wideButton("common_upgrade_text", [this] { advance(); });
};

const ModuleRow<ZuJianAdvanceModule, ZuJianAdvanceMod> componentRow;

}  // namespace
}  // namespace kite
