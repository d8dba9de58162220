/*
 * Stocks, offers, prices and travel times of trade are computed here from the config tables. A
 * goods key means a row of MYCityCfg in a city but of GoodsKucunCfg in a harbor, so a key must
 * always go with its TradePlace. Harbor figures also depend on the building's level through
 * harborValue, while city figures come straight from the row. Prices compare the values of two
 * items, both taken from GoodsKucunCfg.
 */
#include "kite/rule/world/trade.h"

#include "kite/config/table.h"
#include "kite/core/sum.h"
#include "kite/rule/bands.h"
#include "kite/rule/city/city.h"
#include "kite/rule/rates.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/world_util.h"

namespace kite {

// Trade stops growing at this level of the harbor, although the building goes on.
constexpr std::int32_t lastForTrade = 20;

static std::int64_t harborValue(std::int32_t level,
                                std::vector<std::int64_t> MYGshengjiCfg::* column,
                                std::int32_t key) {
  const auto* goods = config<GoodsKucunCfg>().find(key);
  // Level 0 reads row 1, and level 25 reads row 20. The column holds a list, from which the type
  // of the goods picks the entry.
  const auto* row = config<MYGshengjiCfg>().find(std::clamp(level, 1, lastForTrade));
  return row && goods ? editionOf(row->*column, goods->type) : 0;
}

bool isTradeCity(const ChengShiCfg& city) {
  return hasStyle(city.id, ZhuChengShuXingCfg::TradePort);
}

std::int32_t itemOfGoods(TradePlace place, std::int32_t key) {
  const auto itemOf = [](const auto* row) { return row ? row->itemId : 0; };
  return place.isCity ? itemOf(config<MYCityCfg>().find(key))
                      : itemOf(config<GoodsKucunCfg>().find(key));
}

std::int64_t stockCapacity(TradePlace place, std::int32_t key) {
  if (!place.isCity) return harborValue(place.harborLv, &MYGshengjiCfg::kucun, key);
  const auto* row = config<MYCityCfg>().find(key);
  return row ? row->kucun : 0;
}

std::int64_t refilledStock(std::int32_t harborLv, const TradeGoods& goods) {
  const auto* row = config<GoodsKucunCfg>().find(goods.key);
  auto stock = stockCapacity({.harborLv = harborLv}, goods.key);
  // Only goods with a nonzero `xuke_kucun` carry their remainder over. With 300 left and a
  // capacity of 1000 they come to 1300, others to 1000.
  if (row && row->xuke_kucun != 0) addFitted(stock, double(goods.amount));
  return stock;
}

TradeOffer tradeOfferOf(TradePlace place, const TradeGoods& goods, bool isTradeDay) {
  TradeOffer offer{.amount = goods.amount, .tax = goods.tax};
  if (place.isCity) {
    // For an unknown key the offer keeps its amount and tax, and the other fields stay at their
    // defaults.
    if (const auto* row = config<MYCityCfg>().find(goods.key)) {
      offer.cap = isTradeDay ? row->myr_laqu : row->laqu;
      offer.perMinute = double(isTradeDay ? row->myr_zzspeed : row->zz_speed);
    }
  } else if (const auto* row = config<GoodsKucunCfg>().find(goods.key)) {
    const auto bonus = harborValue(place.harborLv, &MYGshengjiCfg::zzspeed, goods.key);
    offer.cap = harborValue(place.harborLv,
                            isTradeDay ? &MYGshengjiCfg::myrlaqu : &MYGshengjiCfg::laqu, goods.key);
    offer.perMinute =
        double(isTradeDay ? row->myr_speed : row->speed) * (1 + double(bonus) / 10000);
  }
  return offer;
}

static std::int64_t valueOf(std::int32_t itemId) {
  // The table is keyed by goods, not by item, hence the scan. An item that is not traded has the
  // value 0.
  for (const auto& row : config<GoodsKucunCfg>())
    if (row.itemId == itemId) return row.value;
  return 0;
}

std::int64_t swapPrice(ItemCount goods, std::int32_t payment) {
  // Rounded up so that the payment is never worth less than the goods: 10 pieces of value 3, paid
  // in units of value 4, cost 8.
  return divided(goods.count * valueOf(goods.id), valueOf(payment), Round::Up);
}

std::pair<std::int64_t, std::int64_t> goldPrices(std::int32_t payment) {
  const auto settings = settingsOf<MaoYiCfg>();
  // The bounds are rounded inwards to stay within the settings. Limits of 100 and 200 with a
  // resource of value 30 give 4 and 6.
  return {divided(settings.goldLow, valueOf(payment), Round::Up),
          divided(settings.goldHigh, valueOf(payment), Round::Down)};
}

std::int32_t getTimeByDistance(std::int32_t tiles) {
  std::int32_t seconds = 0;
  for (const auto& row : config<LveduoTimeCfg>())
    if (row.distence < tiles) seconds = row.lveduotime;
  return seconds;
}

std::int32_t tileOnTheWay(std::int32_t from, std::int32_t to, double share) {
  const auto start = WorldUtil::numToTile(from), end = WorldUtil::numToTile(to);
  const auto between = [share](int one, int other) {
    // Each axis is rounded on its own, halves upwards: half of the way from (10, 10) to (20, 13)
    // is (15, 12). Clamping the share keeps the troop between both ends.
    return int(std::lround(std::lerp(double(one), double(other), std::clamp(share, 0.0, 1.0))));
  };
  return WorldUtil::tileToNum(between(start.x, end.x), between(start.y, end.y));
}

}  // namespace kite
