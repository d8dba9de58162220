/*
 * Fills the tabs of three sales that have goods for each time slot. armsPacks() filters one table
 * by style and slot, while voucherPacks() reads lists of entries, with one column for each slot or
 * theme. On the flash tabs both paths end in lockOutsideSlot(), which comes last because it goes
 * over the finished packs. The store and theme tabs don't depend on the slot.
 */
#include "kite/rule/activity/shop/flash_sales.h"

#include "kite/rule/activity/recharge/tiers.h"
#include "kite/rule/activity/shop/discount_shop.h"

namespace kite::activity {
namespace {

constexpr auto flashTab = "activity_1315";

void lockOutsideSlot(const ActivityState& state, std::vector<Pack>& packs) {
  // A parameter of 0 leaves the packs as they are. Otherwise they stay in the list, with this lock
  // in place of an earlier one.
  if (state.param(slotIsClosedIn) == 0) return;
  for (Pack& pack : packs) pack.locked = "activity_flash_closed";
}

// The values are compared with the `style` column, so they have to stay 1 and 2.
enum ArmsStyle { FlashRow = 1, StoreRow };

std::vector<Pack> armsPacks(const ActivityState& state, ArmsStyle style) {
  std::vector<Pack> packs;
  for (Cell row : state.rows()) {
    if (row["style"].number() != style) continue;
    if (style == FlashRow && row["time_open"].number() != state.icon.param) continue;
    Pack& pack = packs.emplace_back(discountPack(state, row, std::int32_t(row.key())));
    // Set for both styles, whatever discountPack() made of the `reset` column.
    pack.isDaily = true;
    // Of 500 for the server with 480 bought, 20 are left. The floor of 0 covers a count that runs
    // past the number.
    if (style == FlashRow)  // the status of such a row is the number that all players have bought
      pack.stock = std::max<std::int64_t>(row["servernum"].number() - state.status(pack.key), 0);
  }
  if (style == FlashRow) lockOutsideSlot(state, packs);
  return packs;
}

const ActivityRow arms({
    .id = armsSale,
    .parts = {OwnPart{flashTab, "clock"},
              Offers{.tab = flashTab,
                     .buying = Buying::AskEachTime,
                     .question = "activity_1176",
                     .layout = OfferLayout::Cards,
                     .read = [](const ActivityState& state) { return armsPacks(state, FlashRow); },
                     .explainsSoldOut = true},
              Offers{.tab = "activity_1316",
                     .buying = Buying::Batch,
                     .layout = OfferLayout::Cards,
                     .read = [](const ActivityState& state) { return armsPacks(state, StoreRow); },
                     .explainsSoldOut = true}},
});

// Each entry is {item, amount, limit, price, old price, discount, 1 if it is restocked daily}. The
// first one is the headline offer.
std::vector<Pack> voucherPacks(const ActivityState& state, Cell goods, std::int32_t keyBase) {
  std::vector<Pack> packs;
  for (Cell entry : goods.entries()) {
    const auto key = keyBase + std::int32_t(entry.key());
    const bool isRestocked = entry[7].number() != 0;
    // The entry has its discount in 1/10000 and the pack in percent: 7500 becomes 75. `isHot` is
    // worked out before the pack is added, so it holds for the first entry alone.
    packs.push_back({.key = key,
                     .goods = {{entry[1].id(), entry[2].number()}},
                     .price = {{GameDef::ITEM_GOLD, entry[4].number()}},
                     .fullPrice = entry[5].number(),
                     .percent = entry[6].number() / 100,
                     .limit = entry[3].number(),
                     .bought = state.value(key),
                     .isHot = packs.empty(),
                     .note = isRestocked ? "" : "activity_1277",
                     .buy = "activity_1463",
                     .subIndex = 1,
                     .isDaily = isRestocked,
                     .vouchers = {state.cell("daiquan").id(), state.param(vouchersIn)},
                     .voucherShare = state.cell("daijin").number()});
  }
  return packs;
}

std::vector<Pack> flashPacks(const ActivityState& state) {
  auto packs = voucherPacks(state, state.row().at("msitem_", state.icon.param), 0);
  lockOutsideSlot(state, packs);
  return packs;
}

Activity saleWithVouchers(std::int32_t id) {
  Activity sale{
      .id = id,
      .parts = {
          OwnPart{"activity_tab_flash", "clock"}, OwnPart{"activity_tab_flash", "vouchers"},
          Offers{.tab = "activity_tab_flash", .layout = OfferLayout::Cards, .read = flashPacks},
          TextLine{"activity_tab_bonus", "activity_1471"}, rechargeTargets("activity_tab_bonus"),
          Link{"activity_tab_bonus", toRecharge()}}};
  for (int theme = 3; theme <= 6; ++theme) {
    const auto tab = "activity_tab_theme" + std::to_string(theme);
    // `theme` is captured by value since the activity keeps the function after the loop has ended.
    const auto read = [theme](const ActivityState& state) {
      // Themes 3 to 6 get the key bases 100 to 400, so entry 2 of theme 4 has key 202. The flash
      // packs use base 0; while entry keys stay below 100, no two packs share a key.
      return voucherPacks(state, state.row().at("item_", theme), 100 * (theme - 2));
    };
    sale.parts.emplace_back(TextLine{tab, "activity_1471"});
    sale.parts.emplace_back(OwnPart{tab, "vouchers"});
    sale.parts.emplace_back(
        Offers{.tab = tab, .buying = Buying::Batch, .layout = OfferLayout::Cards, .read = read});
  }
  return sale;
}

const ActivityRow special(saleWithVouchers(specialSale));
const ActivityRow withVouchers(saleWithVouchers(voucherSale));

}  // namespace
}  // namespace kite::activity
