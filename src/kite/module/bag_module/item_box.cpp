/*
 * Lists the choices of a box, each with its prize and the range in which it is open, and uses the
 * box with the one picked. choices builds this content for two frames: a dialog module of its own
 * and a popup above another window. Each passes in how it is closed, so the content needn't know
 * where it is shown. The rows are written again when the player's level or the server's days go
 * up.
 */
#include "kite/module/bag_module/item_box.h"

#include "kite/event/bag/bag.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/window.h"

// Boxes whose choices open with the level or with the days of the server.
namespace kite {
namespace {

using namespace engine;

NodeRef choiceRow(const BoxChoice& choice, BoxChoices::By by, ItemCount prize, bool isGlory,
                  std::function<void()> chosen) {
  InfoRow row = itemRow(prize);
  row.text = getLang(choice.name);
  // Choices without a condition show no range. A glory box words its range without a unit, while
  // other boxes name days or levels.
  if (by != BoxChoices::By::Nothing) {
    const auto& [lower, upper] = choice.bounds;
    const auto unit = getLang(by == BoxChoices::By::Days ? "fashion_4" : "common_lv2");
    const auto range =
        isGlory ? getLang("bag_1036", lower, upper) : getLang("box_range", unit, lower, upper);
    row.text += '\n' + colored(range, choice.open ? COLOR_1 : look::palette::steel4);
  }
  auto button = look::button(getLang("gift_choose"), std::move(chosen), {.width = 130});
  button->setName(choice.name);
  // A closed choice stays in the list with a gray button, so the player sees what will open later.
  button->setGray(!choice.open);
  row.right = button;
  return infoRow(std::move(row));
}

NodeRef choices(const ItemData& entry, std::string_view hint, std::function<void()> close) {
  auto rows = column({.gap = 10, .across = Align::Fill}, {});
  const auto level = [] { return the<RoleManager>().getLevel(); };
  const auto days = [] { return the<VipManager>().getOpenDays(); };
  // Takes the column by plain reference and must not run after it is gone. It empties the column
  // first, or each run would add the rows again.
  const auto write = [=, &rows = *rows] {
    rows.removeChildren();
    const auto* box = BagManager::getItemConfig(entry.itemId);
    const auto* package = BagManager::getItemPackage(entry.itemId);
    if (!box || !package) return;
    const auto [by, all] = boxChoices(*box, level(), days());
    // Choices and prizes are paired by position, and the shorter list sets the end: four choices
    // with three prizes give three rows.
    for (std::size_t i = 0; i < std::min(all.size(), package->item_list.size()); ++i) {
      // The server's index counts from 1, so the first row sends 1. With more than one box in the
      // place, the amount is asked for first and the index goes along; a single box is used at
      // once.
      const auto use = [=, index = std::int32_t(i) + 1] {
        close();
        if (entry.count > 1) return open(BatchUsrItemsMod{entry, index});
        the<BagManager>().reqUsingItems(entry, 1, index);
      };
      const auto& prize = package->item_list[i];
      rows.add(choiceRow(all[i], by, {prize.id, prize.count}, box->itemType == ITEM_TYPE_GLORY_BOX,
                         use));
    }
  };
  // The sum is enough to notice a change because neither part falls: level 30 and day 10 give 40,
  // and either step makes 41. If one could fall, 29 and 11 would pass unnoticed. The rows start
  // empty and are filled only through this call.
  keepShowing(*rows, [=] { return level() + days(); }, write);  // both only grow
  return column({.gap = 10, .padding = 20, .across = Align::Fill},
                {make<Label>(getLang(hint), look::quietText()), rows});
}

class ItemBoxModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("common_10087"));
    return choices(loadData<ItemBoxMod>().itemData, "bag_1037", [this] { close(); });
  }
  void outsideClick() override { close(); }
};
const ModuleRow<ItemBoxModule, ItemBoxMod> itemBox;

}  // namespace

void showGloryBoxAlert(const engine::Owner& window, const ItemData& entry) {
  // One name serves the check, the popup and its closing. While the popup is open, another call
  // returns without replacing it.
  constexpr auto name = "GloryBoxAlert";
  if (the<Popups>().isOpen(name)) return;
  const auto close = [] { closePopup(name); };
  popup(window, name,
        look::dialog({.title = getLang("bag_1034"), .closed = close},
                     choices(entry, "bag_1035", close)));
}

}  // namespace kite
