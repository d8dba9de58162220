/*
 * Shows the base bag as a window of four tabs, each a list that the bag manager filters and
 * bagCell turns into rows. Pressing a row's button hands the item to the manager, and the window
 * redraws when the bag or the player's attributes change. Marks of new items last while the window
 * is open and are cleared when it unloads. Glory boxes come back as an event, which opens their
 * choices above this window.
 */
#include "kite/event/bag/bag.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/message/role/role.h"
#include "kite/module/bag_module/item_box.h"
#include "kite/module/data_window.h"

namespace kite {
namespace {

using namespace engine;

constexpr float buttonWidth = 108;

NodeRef expiry(const ItemData& item) {
  // Zero or less means that the item doesn't expire, and the row gets no line for it.
  if (item.exp <= 0) return nullptr;
  auto label = countdownTo(double(item.exp), [](double left) {
    return left > 0 ? getLang("bag_1033", formatTime(left)) : getLang("team_1159");
  });
  // The limit is 21600 seconds: with 21599 left the label is red, with 21600 amber. The color is
  // chosen when the row is built, while the countdown goes on writing the text.
  const bool soon = double(item.exp) - getServerTime() < 6 * 3600;
  label->setColor(soon ? look::palette::red : look::palette::amber);
  return label;
}

NodeRef useButton(const ItemData& item) {
  const auto* row = BagManager::getItemConfig(item.itemId);
  // Things that are unknown or can't be used get no button at all, unlike those that are useless
  // just now, which get a gray one.
  if (!row || !BagManager::isUsable(*row)) return nullptr;
  const bool leads = row->use == 2;
  auto button = look::button(
      getLang(leads ? "bag_btn_goto" : "bag_btn_useItem"),
      [item] { the<BagManager>().toUseItem(item); },
      {.kind = leads ? look::ButtonKind::Blue : look::ButtonKind::Yellow, .width = buttonWidth});
  button->setName("use");
  // Only the look changes here; the button keeps its handler.
  button->setGrayLook(!BagManager::whyUseless(*row).empty());
  return button;
}

NodeRef bagCell(const ItemData& item) {
  // New is a matter of the place, not of the item, so two stacks of one item can differ in their
  // mark. Their rows still share a name, which is made from the item's id.
  InfoRow row = itemRow({item.itemId, item.count}, the<BagManager>().isNewItem(item.pos));
  row.under = expiry(item);
  row.right = useButton(item);
  return infoRow(std::move(row))->setName("item" + std::to_string(item.itemId));
}

Tab tab(std::string label, BagTab which) {
  // The items are fetched through a function, so a redraw gets the bag as it is then.
  return {std::move(label), listPage([=] { return the<BagManager>().getBaseBagItemsBySort(which); },
                                     bagCell, "bag_noItems_Tips")};
}

const DataWindow window{
    .title = "bag_bagTitle",
    .header = resourceStrip,
    .tabs = {tab("bag_tab_all", BagTab::All), tab("bag_tab_resources", BagTab::Resources),
             tab("bag_tab_gain", BagTab::Boosts), tab("bag_tab_other", BagTab::Other)}};

}  // namespace

// The base bag in four tabs, a row for each place.
class BagModule final : public DataModule {
 public:
  BagModule() : DataModule(window) {}

 private:
  int firstTab() const override { return loadData<BagMod>().index; }
  void registerAll() override {
    refreshOn<BagChangeNotify, PlayerAttrNotify>();
    on<EventName::OPEN_GLORYBOX_ALERT>([this](auto& box) { showGloryBoxAlert(*this, box.entry); });
  }
  void doUnLoad(Reopen reopen) override {
    // The marks go first, so whoever hears the event finds them already cleared.
    the<BagManager>().clearNewBagData();
    dispatchEvent(EventName::TO_REMOVE_BAG_TIPSNUM{});
    DataModule::doUnLoad(reopen);
  }
};
const ModuleRow<BagModule, BagMod> row{{.number = 5}};
const MainEntry<BagMod> entry{{.name = "main_bag", .icon = "duffel-bag", .order = 4, .badge = [] {
                                 return the<BagManager>().getBaseBagStackNum();
                               }}};

}  // namespace kite
