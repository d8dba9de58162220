/*
 * Shows the choices of a box as a column of buttons and uses the box with the one pressed. The
 * item's configuration decides the wording and, with the player's level and the server's days,
 * which choices are open. All this is worked out once, when the window is built. A press closes
 * the window before the request goes to the bag manager.
 */
#include "engine/text.h"
#include "kite/event/bag.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/vip_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/item.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

// Boxes whose choices open with the level or with the days of the server, among them glory chests.
class ItemBoxModule final : public DialogModule {
  NodeRef initUI() override {
    const auto& entry = loadData<ItemBoxMod>().itemData;
    const auto* item = BagManager::getItemConfig(entry.itemId);
    // An item without configuration counts as a plain box: it gets the common title and hint, and
    // no choices.
    const bool isGlory = item && item->itemType == ITEM_TYPE_GLORY_BOX;
    setTitle(getLang(isGlory ? "bag_1034" : "common_10087"));
    std::vector<NodeRef> rows{
        make<Label>(getLang(isGlory ? "bag_1035" : "bag_1037"), look::quietText())};
    if (item) {
      const auto& [by, choices] =
          boxChoices(*item, the<RoleManager>().getLevel(), the<VipManager>().getOpenDays());
      // The hint is already in rows, so the size is 1 for the first choice and 2 for the second.
      // This gives the index counted from 1; another line put before the loop would shift every
      // choice.
      for (const auto& choice : choices) rows.push_back(choiceRow(choice, by, int(rows.size())));
    }
    return column({.gap = 14, .padding = 20, .across = Lie::Fill}, std::move(rows));
  }
  void outsideClick() override { close(); }

  NodeRef choiceRow(const BoxChoice& choice, BoxChoices::By by, std::int32_t index) {
    auto button = look::button(getLang(choice.name),
                               [this, index] {
                                 // A copy and not a reference, because the window is closed before
                                 // the entry is used.
                                 const ItemData entry = loadData<ItemBoxMod>().itemData;
                                 close();
                                 the<BagManager>().toRequestUseItems(entry, index);
                               },
                               {.width = 330});
    // Choices outside their range stay visible but gray, and their range is written in another
    // color than that of the open ones.
    button->setGray(!choice.open);
    // Without a condition there is no range to tell, and the button stands alone in its row.
    if (by == BoxChoices::By::Nothing) return row({button});
    const auto* key = by == BoxChoices::By::Days ? "box_days" : "box_levels";
    return row({.gap = 14},
               {button, grow(make<Label>(getLang(key, choice.bounds.lower, choice.bounds.upper),
                                         look::quietText(look::type::description,
                                                         choice.open ? COLOR_1 : COLOR_7)))});
  }
};
const ModuleRow<ItemBoxModule, ItemBoxMod> row;

}  // namespace kite
