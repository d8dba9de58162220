/*
 * Lists the contents of a box without opening it: the item id leads to the item's config and its
 * package, and the package's entries become a grid of rewards.
 */
#include "engine/text.h"
#include "kite/event/bag/bag.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/module/dialog_module.h"

namespace kite {

// What a box holds, to look at.
class ShowItemListModule final : public DialogModule {
  engine::NodeRef initUI() override {
    const auto itemId = loadData<ShowItemListMod>().itemId;
    const auto* item = BagManager::getItemConfig(itemId);
    const auto* package = BagManager::getItemPackage(itemId);
    // Both are needed, the config for the type of box and the package for the contents. If either
    // is missing, no content is built and the title stays unset.
    if (!item || !package) return nullptr;
    setTitle(BagManager::getItemName(itemId, NeedColor::No));
    std::vector<ItemCount> items;
    for (const auto& entry : package->item_list) items.push_back({entry.id, entry.count});
    // The type changes only the line above the grid; a choice box and any other box list their
    // entries in the same way.
    const bool isChoice = item->itemType == ITEM_TYPE_CHOICE_BOX;
    return engine::column(
        {.gap = 16, .padding = 20, .across = engine::Align::Fill},
        {engine::make<engine::Label>(getLang(isChoice ? "build_4" : "build_5"), look::quietText()),
         scrollBeyond(520, rewards(items, {.side = 104, .gap = 28, .columns = 4, .names = true}))});
  }
};
const ModuleRow<ShowItemListModule, ShowItemListMod> row{{.onLayer = ALERT_LAYER}};

}  // namespace kite
