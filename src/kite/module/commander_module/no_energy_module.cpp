/*
 * Shows how much energy is left and the ways to get more: drinks from the bag and a purchase for
 * gold. The builders of those rows return null when there is nothing to offer, and the sheet
 * receives that in place of a row. Changes to the bag or the player rebuild the content, so
 * amounts and prices follow each use or purchase.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"

namespace kite {
namespace {

using namespace engine;

NodeRef drinkRow(std::int32_t itemId) {
  const auto owned = the<BagManager>().getBaseItemAmount(itemId);
  if (owned == 0) return nullptr;
  InfoRow row = itemRow({itemId, owned});
  row.right = look::button(getLang("bag_btn_useItem"),
                           [itemId] {
                             // The item is looked up again at the moment of the tap, because the
                             // last one may have gone since the row was built.
                             auto& bag = the<BagManager>();
                             if (const auto* drink = bag.getItemData(itemId)) bag.toUseItem(*drink);
                           },
                           {.width = 130});
  return infoRow(std::move(row));
}

NodeRef goldRow() {
  const auto bought = role().nengLiangBuyCount;
  // The offer depends on how many purchases were made before, so cost and energy can differ from
  // one to the next. Without an offer for that number the whole row is left out.
  const auto offer = energyOffer(bought);
  if (!offer) return nullptr;
  auto buy = wideButton(
      "energy_buy",
      [] { the<CommanderManager>().energy.checkBuyEnergy(CommanderEnergy::Energy::ForGold); },
      look::ButtonKind::Yellow, 130);
  setPrice(*buy, {GameDef::ITEM_GOLD, offer->cost});
  // Gray once the count reaches the limit: with a limit of 5, the fifth purchase makes it so.
  buy->setGrayLook(bought >= energyPurchases(role()));
  return infoRow({.left = look::item(5, "battery-75"),
                  .title = getLang("energy_offer", offer->add_energy),
                  .text = getLang("commander_10065", bought, energyPurchases(role())),
                  .right = buy});
}

NodeRef energy(const NoEnergyMod&) {
  using namespace GameDef;
  const auto &left = role().nengLiang, &most = role().nengLiangMax;
  auto bar = look::bar({.kind = look::BarKind::Yellow, .height = 30}, double(left), double(most),
                       getLang("prosperity_value", left, most));
  // The seconds are turned into minutes for the text, so 300 reads as 5.
  return sheet({row({.gap = 10}, {brassIcon("battery-75", 40), grow(bar)}),
                note(getLang("energy_returns", energySeconds() / 60)), drinkRow(ITEM_ENERGY_1),
                drinkRow(ITEM_ENERGY_2), drinkRow(ITEM_ENERGY_3), goldRow(), balance({ITEM_GOLD})});
}

const auto window =
    sheetWindow<NoEnergyMod>({.title = "energy_title",
                              .content = energy,
                              .refreshOn = messages<BagChangeNotify, PlayerAttrNotify>()});

}  // namespace
}  // namespace kite
