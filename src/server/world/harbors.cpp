/*
 * Answers the requests about harbors, trade cities and the trade shop, and keeps the stocks and
 * tax records behind them. marketOf turns an id into a market or refuses, and the functions for
 * goods and taxes take that market. Looking goes through stockOf, which works out today's goods on
 * a copy and stores nothing; changing goes through changeGoods, which stores that copy and returns
 * a reference into it. payTax books the tax of a trade, either straight into the spoils of a corps
 * or as a record that the owner of the harbor collects with collectTax.
 */
#include "server/world/harbors.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "server/corps/benefits.h"
#include "server/names.h"
#include "server/rows.h"
#include "server/stand_ins.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

namespace server {
namespace {

// By the id of the market. A market that nobody has touched has no record.
struct MarketStock {
  std::int64_t id = 0;
  std::int32_t day = 0;
  std::map<std::int32_t, TradeGoods> goods;
};

// lastId just grows, so the id of a record that payTax has dropped isn't given to a later one.
struct HarborDeals {
  std::vector<TradeDealRecord> records;
  std::int64_t lastId = 0;
};

// Stores are filled at 3:00; taxes stay.
MarketStock stockOf(const World& world, const Market& market) {
  // A copy, so a mere look at a market leaves no record behind.
  const auto* kept = world.all<MarketStock>().find(market.id);
  auto stock = kept ? *kept : MarketStock{market.id};
  // Hour 26 still gives day 0, and hour 27 gives (27 - 3) / 24 = 1.
  const auto day = std::int32_t((hourOf(world) - 3) / 24);
  const auto fill = [&](std::int32_t key) {
    // Read before the entry is replaced, or the tax would go with the old amount. The new entry
    // names just key, tax and amount, so refreshTimes starts over with the day.
    const auto tax =
        stock.goods.contains(key) ? stock.goods[key].tax : settingsOf<MaoYiCfg>().firstTax;
    if (stock.day != day || !stock.goods.contains(key))
      stock.goods[key] = {key, tax, stockCapacity(market.place, key)};
  };
  if (market.place.isCity) {
    for (const auto& row : config<MYCityCfg>()) fill(row.id);
  } else {
    for (const auto& row : config<GoodsKucunCfg>()) fill(row.id);
  }
  // Set after the loop, because fill compares with the former day; with the new one in place
  // nothing would be filled up.
  stock.day = day;
  return stock;
}

std::vector<TradeGoods> listOf(const World& world, const Market& market) {
  std::vector<TradeGoods> list;
  for (const auto& [key, goods] : stockOf(world, market).goods) list.push_back(goods);
  return list;
}

std::int64_t holderOf(const World& world, const Market& city) {
  // A site whose holder is no longer among the corps counts as held by nobody.
  const auto* site = findSite(world, WorldMap, city.pos);
  return site && world.all<Corps>().find(site->holder) ? site->holder : 0;
}

CityTradeItemsRsp cityGoods(const Player& p, std::int32_t pos) {
  const auto city = marketOf(p.world, tileMap().objectAt(pos));
  // A player without a corps has 0 there, as has a city without a holder, so equality alone would
  // make them match.
  const bool isOurs = p.role.junTuanId != 0 && holderOf(p.world, city) == p.role.junTuanId;
  return {listOf(p.world, city), pos, isOurs && p.role.junTuanPos <= GameDef::CORPS_POS_2};
}

void setTax(World& world, const Market& market, std::int32_t key, std::int32_t tax) {
  if (tax < 0 || tax > settingsOf<MaoYiCfg>().highestTax) refuse(Code::Impossible);
  changeGoods(world, market, key).tax = tax;
}

void collectTax(Player& p, const TradeTakeTaxReq& m) {
  bool collected = false;
  for (auto& deal : p.get<HarborDeals>().records) {
    // State 0 means that the tax still waits. With takeAll at 1 every waiting one is paid,
    // otherwise just the one with the given id.
    if (deal.state != 0 || (m.takeAll != 1 && deal.id != m.id)) continue;
    give(p, deal.tax.id, deal.tax.count);
    deal.state = collected = true;
  }
  if (!collected) refuse(Code::Impossible);
}

void refill(Player& p, std::int32_t key) {
  const auto harbor = marketOf(p.world, p.id);
  auto& goods = changeGoods(p.world, harbor, key);
  // The count includes this refill: if refills is 3, the third passes and the fourth is refused.
  if (++goods.refreshTimes > settingsOf<MaoYiCfg>().refills) refuse(Code::MapLimitReached);
  const auto full = refilledStock(harbor.place.harborLv, goods);
  if (full <= goods.amount) refuse(Code::Impossible);  // it was filled at 3:00 meanwhile
  // The price rises with the count: the third refill of the same goods in a day costs three times
  // refillPrice.
  take(p, GameDef::ITEM_GOLD, settingsOf<MaoYiCfg>().refillPrice * goods.refreshTimes);
  goods.amount = full;
}

void exchange(Player& p, const TradeShopItemExchangeReq& m) {
  const auto& row = requiredRow<TradeShopCfg>(m.idx);
  auto& exchanged = ofToday<TradeDay>(p).exchanged[m.idx];
  // If the limit is 10 and 7 are exchanged already, 3 passes and 4 is refused. Counts below 1 must
  // not reach take and give, where they would turn the deal around.
  if (m.count < 1 || m.count > row.limit - exchanged) refuse(Code::MapLimitReached);
  exchanged += m.count;
  take(p, row.price.id, row.price.count * m.count);
  give(p, row.item.id, row.item.count * m.count);
}

const Feature harbors([] {
  answer<TradeCenterInfoReq>([](Player& p, auto&) {
    // marketOf would refuse a player without a harbor, but this view is answered with an empty
    // list.
    if (buildingLevelOf(p.state(), Harbour) == 0) return TradeCenterInfoRsp{};
    return TradeCenterInfoRsp{listOf(p.world, marketOf(p.world, p.id))};
  });
  answer<PlayerTradeCenterInfoReq>([](Player& p, auto& m) {
    const auto harbor = marketOf(p.world, m.roleId);
    return PlayerTradeCenterInfoRsp{listOf(p.world, harbor), m.roleId,
                                    roleAt(p.world, m.roleId).jueSeMing, harbor.pos,
                                    harbor.place.harborLv};
  });
  answer<CityTradeItemsReq>([](Player& p, auto& m) { return cityGoods(p, m.pos); });
  answer<CityTradeSetTaxReq>([](Player& p, auto& m) {
    if (!cityGoods(p, m.pos).maySetTax) refuse(Code::Impossible);
    setTax(p.world, marketOf(p.world, tileMap().objectAt(m.pos)), m.itemId, m.tax);
    return cityGoods(p, m.pos);
  });
  answer<TradeHarborInfoReq>([](Player& p, auto&) {
    // A copy, so today's names go into the answer and the stored records stay as they are.
    auto deals = p.read<HarborDeals>().records;
    for (auto& deal : deals) deal.name = nameToday(p.world, deal.name);
    return TradeHarborInfoRsp{
        deals, tradesLeft(p).tradeTimeLeft, tradesLeft(p).attackTimeLeft,
        convoysWhere(p.world, [&](auto& march) { return march.roleId == p.id; })};
  });
  answer<TradeTaxSettingReq>([](Player& p, auto& m) {
    setTax(p.world, marketOf(p.world, p.id), m.itemId, m.taxValue);
    return TradeTaxSettingRsp{m.itemId, m.taxValue};
  });
  answer<TradeTakeTaxReq>([](Player& p, auto& m) {
    collectTax(p, m);
    return TradeTakeTaxRsp{m.id, m.takeAll};
  });
  answer<TradeAddItemAmountReq>([](Player& p, auto& m) {
    refill(p, m.id);
    return TradeAddItemAmountRsp{m.id};
  });
  answer<TradeDetailReq>([](Player& p, auto& m) {
    return TradeDetailRsp{
        m.pos, convoysWhere(p.world, [&](auto& march) { return march.target == m.pos; })};
  });
  answer<TradeShopInfoReq>([](Player& p, auto&) {
    return TradeShopInfoRsp{countersOf(readToday<TradeDay>(p).exchanged)};
  });
  answer<TradeShopItemExchangeReq>([](Player& p, auto& m) {
    exchange(p, m);
    return TradeShopItemExchangeRsp{m.idx, m.count};
  });
});

}  // namespace

Market marketOf(const World& world, std::int64_t id) {
  if (const State* owner = findRole(world, id)) {
    const auto level = buildingLevelOf(*owner, Harbour);
    const auto pos = basePos(*owner, WorldMap);
    if (level == 0 || !pos) refuse(Code::HarborMissing);
    return {id, *pos, {.harborLv = level}};
  }
  // Row ids have 32 bits. Without the comparison a larger id would be cut down and could hit a
  // city: 4294967297 would become 1.
  const auto* city =
      id == std::int32_t(id) ? config<ChengShiCfg>().find(std::int32_t(id)) : nullptr;
  if (!city || !isTradeCity(*city)) refuse(Code::TargetGone);
  return {id, WorldUtil::tileToNum(city->zuobiao[0], city->zuobiao[1]), {.isCity = true}};
}

TradeGoods goodsAt(const World& world, const Market& market, std::int32_t key) {
  const auto stock = stockOf(world, market);
  return required(stock.goods, key);
}

TradeGoods& changeGoods(World& world, const Market& market, std::int32_t key) {
  // The stock is stored whole, since the record has one day for all its goods. What the caller
  // writes through the returned reference is therefore kept.
  auto stock = stockOf(world, market);
  if (isHuman(market.id)) Player(world, market.id).later(0, "harborStock");
  return required((world.all<MarketStock>().put(market.id) = std::move(stock)).goods, key);
}

void requireHarbor(const Player& p) {
  if (buildingLevelOf(p.state(), Harbour) == 0) refuse(Code::HarborMissing);
}

std::vector<RoleId> harborsNear(const Player& human) {
  constexpr int reach = 15;  // tiles
  std::vector<RoleId> owners;
  for (const auto id : standIns(human.world))
    if (WorldUtil::getTileDistance(std::int32_t(human.role.zuoBiao),
                                   std::int32_t(roleAt(human.world, id).zuoBiao)) <= reach &&
        buildingLevelOf(look(human.world, id), Harbour) > 0)
      owners.push_back(id);
  return owners;
}

void payTax(World& world, const Market& market, RoleId trader, ItemCount tax) {
  constexpr std::size_t keptRecords = 30;
  if (tax.count <= 0 || isStandIn(market.id)) return;
  if (market.place.isCity) {
    const auto corpsId = holderOf(world, market);
    // The tax of a city that nobody holds goes to nobody.
    if (corpsId == 0) return;
    Corps& corps = world.all<Corps>().change(corpsId);
    corps.spoils[tax.id] += tax.count;
    return tellWelfare(world, corps);
  }
  Player owner(world, market.id);
  ofToday<TradeDay>(owner).earned[tax.id] += tax.count;
  auto& deals = owner.get<HarborDeals>();
  // Uncollected taxes are never dropped: of 30 records with 12 collected, 18 stay and the new one
  // makes 19. If none is collected, the list grows beyond 30.
  if (deals.records.size() >= keptRecords)
    std::erase_if(deals.records, [](auto& deal) { return deal.state != 0; });
  deals.records.push_back(
      {++deals.lastId, 0, std::int64_t(world.now), roleAt(world, trader).jueSeMing, tax});
  owner.push(TradeAddHisDataNotify{deals.records.back()});
}

TradeTimeNotify tradesLeft(const Player& p) {
  const auto today = readToday<TradeDay>(p);
  return {settingsOf<MaoYiCfg>().trades - today.trades,
          settingsOf<MaoYiCfg>().attacks - today.attacks};
}

}  // namespace server
