#include "kite/event/commander.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/commander_manager.h"
#include "kite/module/data_window.h"
#include "kite/rule/item.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

using namespace engine;

std::vector<ItemData> drinks() {
  using namespace GameDef;
  std::vector<ItemData> owned;
  for (auto id : {ITEM_ENERGY_1, ITEM_ENERGY_2, ITEM_ENERGY_3})
    if (const auto* drink = the<BagManager>().getItemData(id)) owned.push_back(*drink);
  return owned;
}

NodeRef drinkRow(const ItemData& drink) {
  InfoRow row = itemRow({drink.itemId, drink.count});
  row.right = look::button(getLang("bag_btn_useItem"),
                           [drink] { the<BagManager>().toUseItem(drink); }, {.width = 108});
  return infoRow(std::move(row));
}

NodeRef forGold() {
  auto buy = look::button(
      getLang("energy_buy"),
      [] { the<CommanderManager>().checkBuyEnergy(CommanderManager::Energy::ForGold); },
      {.kind = look::ButtonKind::Green, .width = 200});
  return row({.padding = {14, 14, 14, 0}, .along = Lie::End}, {buy});
}

}  // namespace

const auto energy =
    dataWindow<NoEnergyMod>({.title = "energy_title",
                             .header = forGold,
                             .tabs = {{"energy_title", listPage(drinks, drinkRow, "energy_none")}},
                             .refreshOn = messages<BagChangeNotify>()});

}  // namespace kite
