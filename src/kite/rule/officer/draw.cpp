/*
 * Prices officer and adjutant draws with one template over two tables of the same shape, and finds
 * the gold price of the next board reset.
 */
#include "kite/rule/officer/draw.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

template <class Row>
ItemCount priceIn(StaffDraw type, std::int32_t gemDraws, std::int32_t goldDraws) {
  const bool forGems = type == StaffDraw::Gems;
  std::vector<std::int64_t> prices;
  // Rows are read upwards from the first id until one is missing, so a gap in the ids would end
  // the price list.
  for (auto id = forGems ? 101 : 200; const auto* row = config<Row>().find(id); ++id)
    prices.push_back(row->xiaohao_sz);
  ItemCount price{forGems ? GameDef::ITEM_GEM : GameDef::ITEM_GOLD, 0};
  // Draws of a bundle are priced one by one: after 2 gold draws, FiveGold adds the steps for
  // counts 2 to 6.
  for (std::int64_t next = 0; next < drawsOf(type); ++next)
    price.count += stepPrice(prices, (forGems ? gemDraws : goldDraws) + next);
  return price;
}

}  // namespace

ItemCount officerDrawPrice(StaffDraw type, std::int32_t gemDraws, std::int32_t goldDraws) {
  return priceIn<JunguanCJ_xhCfg>(type, gemDraws, goldDraws);
}

ItemCount adjutantDrawPrice(StaffDraw type, std::int32_t gemDraws, std::int32_t goldDraws) {
  return priceIn<FuguanCJ_xhCfg>(type, gemDraws, goldDraws);
}

std::optional<std::int64_t> boardResetPrice(std::int32_t resets, std::int64_t vip) {
  std::int32_t allowed = 0;
  // Row ids are reset numbers. If the VIP level reaches rows 1 to 3, a player with 2 resets pays
  // the price in row 3, and with 3 resets gets none.
  for (const auto& row : config<JunguanCJ_czCfg>())
    if (row.vip <= vip) allowed = std::max(allowed, row.id);
  const auto* next = resets < allowed ? config<JunguanCJ_czCfg>().find(resets + 1) : nullptr;
  return next ? std::optional(next->xiaohao) : std::nullopt;
}

}  // namespace kite
