/*
 * Collects advice on where to get an item. First come the rows of the item's own topic, then those
 * that the tables of shops, workshop and officer draws bear out, as long as no way to the same
 * module is listed yet.
 */
#include "kite/rule/service/ways.h"

#include <algorithm>

#include "kite/config/build/research.h"
#include "kite/config/corps/corps.h"
#include "kite/config/equip/key_lottery.h"
#include "kite/config/officer/draw.h"
#include "kite/config/service/shop.h"

namespace kite {
namespace {

// Rows of newxiaozhushouCfg.
enum Advice : std::int32_t {
  SupplyChests = 2102,
  Mall = 9001,
  // Counts on from Mall: 9002, 9003 and 9004.
  Workshop,
  CorpsShop,
  OfficerDraw,
  CorpsPayShop = 9009
};

// Advice is chosen by topic, which alone does not show that the chests hold this very item.
bool isInSupplyChests(std::int32_t itemId) {
  for (const auto& prize : config<KeyLotteryPrizeCfg>())
    if (prize.item.id == itemId) return true;
  return false;
}

}  // namespace

std::vector<newxiaozhushouCfg> waysToGet(std::int32_t itemId) {
  std::vector<newxiaozhushouCfg> ways;
  if (const auto* topic = config<DaoJuBuZuCfg>().find(itemId))
    for (const auto& advice : config<newxiaozhushouCfg>())
      if (advice.type == topic->caozuo_id &&
          (advice.id != SupplyChests || isInSupplyChests(itemId)))
        ways.push_back(advice);

  const auto add = [&ways](Advice id, std::int32_t tab = 0) {
    // A copy, so that setting the tab leaves the table's row as it is.
    auto advice = *config<newxiaozhushouCfg>().find(id);
    if (tab != 0) advice.index = tab;
    // Compares modules, not ids, so the loops below may find an item repeatedly and the first tab
    // stays.
    if (std::ranges::count(ways, advice.module, &newxiaozhushouCfg::module) == 0)
      ways.push_back(std::move(advice));
  };
  if (const auto* goods = config<ShopCfg>().find(itemId)) add(Mall, goods->type);
  if (config<ZhiZGCgongnengCfg>().find(itemId)) add(Workshop);
  for (const auto& goods : config<JunTuanShangdianCfg>())
    if (goods.item_id == itemId)
      add(goods.biaoqian == goods.Wages ? CorpsPayShop : CorpsShop, goods.biaoqian);
  for (const auto& prize : config<JunguanCJCfg>())
    if (prize.item_id == itemId) add(OfficerDraw);
  return ways;
}

}  // namespace kite
