#include "kite/core/random.h"
#include "kite/message/world/port_trade.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/rates.h"
#include "server/bag/bag.h"
#include "server/rows.h"
#include "server/stand_ins.h"
#include "server/world/harbors.h"
#include "server/world/map.h"
#include "server/world/map_events.h"

// A trading post sells the stock of its harbor for other resources, and the gold that its owner has
// set aside. The owner earns the tax on the goods, and the whole price of the gold.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t lastGoods = 100;  // up to here the ids of offers are keys of GoodsKucunCfg

struct GoldForSale {
  std::int32_t day = 0;  // on which a stand-in has made its offers
  std::vector<PortOffer> offers;
  std::int32_t lastId = lastGoods;
};

// Each harbor asks for another resource, and changes its mind daily.
std::int32_t paymentFor(const World& world, const Market& harbor, std::int32_t key) {
  std::vector<std::int32_t> others;
  for (const auto& row : config<GoodsKucunCfg>())
    if (row.id != key) others.push_back(row.itemId);
  // With three other resources, harbor 7 on day 10 asks for entry 19 % 3 = 1 in exchange for key
  // 2, and for entry 2 a day later. The table needs a row besides key, or there would be nothing
  // to divide by.
  return others.at(std::size_t(harbor.id + dayOf(world) + key) % others.size());
}

PortOffer goodsOffer(const World& world, const Market& harbor, std::int32_t key) {
  constexpr std::int64_t lots = 20;  // in a full store
  const auto goods = goodsAt(world, harbor, key);
  // A store for 10000 makes lots of 500, so a stock of 1200 is two lots and the rest isn't on
  // offer. The minimum of 1 keeps the division below from dividing by zero in a tiny store.
  const auto lot = std::max<std::int64_t>(stockCapacity(harbor.place, key) / lots, 1);
  const ItemCount sold{itemOfGoods(harbor.place, key), lot};
  const auto payment = paymentFor(world, harbor, key);
  const auto price = swapPrice(sold, payment);
  return {key, sold, {payment, price + part(price, goods.tax, Round::Up)}, goods.amount / lot};
}

std::vector<PortOffer> goodsOffers(const World& world, const Market& harbor) {
  std::vector<PortOffer> offers;
  for (const auto& row : config<GoodsKucunCfg>())
    offers.push_back(goodsOffer(world, harbor, row.id));
  return offers;
}

GoldForSale goldOf(const World& world, RoleId id) {
  auto sale = look(world, id).get<GoldForSale>();
  const auto day = dayOf(world);
  if (!isStandIn(id) || sale.day == day) return sale;
  sale = {.day = day};
  Dice dice(std::uint64_t(id) * 1000 + std::uint64_t(day));
  for (auto left = dice.between(0, 2); left > 0; --left) {
    // Relies on the ids in the table running from 1 to its size.
    const auto key = dice.between(1, std::int64_t(config<GoodsKucunCfg>().size()));
    const auto payment = requiredRow<GoodsKucunCfg>(std::int32_t(key)).itemId;
    // Gives 10 to 30 in steps of 5. At a rate of 300, 20 gold would cost 6000.
    const auto gold = dice.between(2, 6) * 5;
    const auto [low, high] = goldPrices(payment);
    sale.offers.push_back(
        {++sale.lastId, {ITEM_GOLD, gold}, {payment, gold * dice.between(low, high)}, 1});
  }
  return sale;
}

// Stand-ins have no economy.
void pay(Player& p, ItemCount price, ItemCount goods) {
  if (isStandIn(p)) return;
  take(p, price.id, price.count);
  give(p, goods.id, goods.count);
}

void buyGoods(Player& p, const Market& harbor, const TradeDealReq& m) {
  const auto offer = goodsOffer(p.world, harbor, requiredRow<GoodsKucunCfg>(m.id).id);
  if (m.amount > offer.amount) refuse(Code::TradeSoldOut);
  const auto price = offer.price.count * m.amount;
  // The total is worked out anew and has to match what the buyer saw, as the tax or the payment
  // may have changed since.
  if (price != m.price) refuse(Code::TradeTaxChanged);
  const auto sold = offer.goods.count * m.amount;
  changeGoods(p.world, harbor, m.id).amount -= sold;
  pay(p, {offer.price.id, price}, {offer.goods.id, sold});
  // The tax is what exceeds the plain price: at 100 a lot plus 5 tax, two lots cost 210, of which
  // 10 are tax.
  payTax(p.world, harbor, p.id,
         {offer.price.id, price - swapPrice(offer.goods, offer.price.id) * m.amount});
}

void buyGold(Player& p, const Market& harbor, const TradeDealReq& m) {
  // This is a copy that is written back at the end. The iterator offer points into it, so the move
  // has to come last.
  auto sale = goldOf(p.world, harbor.id);
  const auto offer = std::ranges::find(sale.offers, m.id, &PortOffer::id);
  // Gold offers are made with an amount of 1, so the price is compared and paid without
  // multiplying it.
  if (offer == sale.offers.end() || m.amount > offer->amount || m.price != offer->price.count)
    refuse(Code::TradeSoldOut);
  if (!isStandIn(p) && ++ofToday<TradeDay>(p).goldBought > settingsOf<MaoYiCfg>().goldDeals)
    refuse(Code::MapLimitReached);
  offer->amount -= m.amount;
  pay(p, offer->price, offer->goods);
  payTax(p.world, harbor, p.id, offer->price);
  Player(p.world, harbor.id).get<GoldForSale>() = std::move(sale);
}

void offerGold(Player& p, const TradeGoldReq& m) {
  requireHarbor(p);
  const auto settings = settingsOf<MaoYiCfg>();
  const auto [low, high] = goldPrices(m.type);
  // At rates of 200 to 400, the price for 10 gold has to be between 2000 and 4000. A high of 0
  // rules the resource out.
  if (high == 0 || m.goldAmount < 1 || m.goldAmount > settings.goldAtOnce ||
      m.costAmount < m.goldAmount * low || m.costAmount > m.goldAmount * high)
    refuse(Code::Impossible);
  auto& sale = p.get<GoldForSale>();
  // The same number limits the offers that are open, some perhaps from earlier days, and those
  // made today. Taking gold back frees a place among the open ones but doesn't restore one of
  // today's.
  if (std::ranges::count(sale.offers, 1, &PortOffer::amount) >= settings.goldDeals ||
      ++ofToday<TradeDay>(p).goldOffers > settings.goldDeals)
    refuse(Code::MapLimitReached);
  // The gold is set aside, which counts neither as spending it nor, when it comes back, as a gain.
  if (p.role.jinBi < m.goldAmount) refuse(Code::NoGold);
  p.role.jinBi -= m.goldAmount;
  sale.offers.push_back({++sale.lastId, {ITEM_GOLD, m.goldAmount}, {m.type, m.costAmount}, 1});
}

void takeGoldBack(Player& p, const TradeBackReq& m) {
  auto& offers = p.get<GoldForSale>().offers;
  const auto offer = std::ranges::find(offers, m.id, &PortOffer::id);
  // An amount of 0 means that the gold is sold and paid for, so it can't be taken back.
  if (m.roleId != p.id || offer == offers.end() || offer->amount == 0) refuse(Code::TradeSoldOut);
  p.role.jinBi += offer->goods.count;
  offers.erase(offer);
}

std::vector<ItemCount> earnedToday(const Player& p) {
  std::vector<ItemCount> list;
  for (const auto& [item, count] : readToday<TradeDay>(p).earned) list.push_back({item, count});
  return list;
}

TradeInfoRsp tradingPost(Player& p, RoleId id) {
  const auto& owner = roleAt(p.world, id);
  const auto& state = look(p.world, id);
  TradeInfoRsp info{.roleId = id, .name = owner.jueSeMing};
  if (basePos(state, WorldMap)) info.buildLv = buildingLevelOf(state, Harbour);
  if (info.buildLv == 0) return info;
  // Offers that are sold out stay until the owner looks again, because TradeListNotify can't tell
  // of an empty list.
  if (id == p.id)
    std::erase_if(p.get<GoldForSale>().offers, [](auto& each) { return !each.amount; });
  info.normalList = goodsOffers(p.world, marketOf(p.world, id));
  info.goldList = goldOf(p.world, id).offers;
  const auto today = readToday<TradeDay>(p);
  // Counts what the player who is looking has bought today at all harbors, not what this owner has
  // sold.
  info.goldLeft = settingsOf<MaoYiCfg>().goldDeals - today.goldBought;
  if (id != p.id) return info;
  info.revenueList = earnedToday(p);
  info.goldNum = today.goldOffers;
  info.inTradeList = convoysWhere(p.world, [id](auto& march) { return march.roleId == id; });
  return info;
}

// A neighbor buys the gold that is on offer, the sooner the less it costs, or else some goods.
void buyNearby(Player& human) {
  const auto buyers = harborsNear(human);
  if (buyers.empty() || buildingLevelOf(human.state(), Harbour) == 0) return;
  const auto anyOf = [](auto& list) { return list[std::size_t(random(0, std::ssize(list) - 1))]; };
  auto offers = goodsOffers(human.world, marketOf(human.world, human.id));
  for (const auto& gold : human.read<GoldForSale>().offers) {
    const auto [low, high] = goldPrices(gold.price.id);
    // At rates of 200 to 400, 10 gold for 3000 are accepted if the draw is 300 or more. An
    // accepted offer replaces the goods and any gold accepted before it.
    if (gold.price.count <= gold.goods.count * random(low, high)) offers = {gold};
  }
  std::erase_if(offers, [](auto& offer) { return offer.amount == 0; });
  if (offers.empty()) return;
  const PortOffer offer = anyOf(offers);
  Player buyer(human.world, anyOf(buyers));
  // Sends the request that a player would send, for one lot at the price just seen.
  act(buyer, TradeDealReq{human.id, offer.id, 1, offer.price.count});
}

const Feature tradingPosts([] {
  answer<TradeInfoReq>([](Player& p, auto& m) { return tradingPost(p, m.roleId); });
  answer<TradeDealReq>([](Player& p, auto& m) {
    const auto harbor = marketOf(p.world, m.roleId);
    if (m.roleId == p.id || harbor.place.isCity || m.amount < 1) refuse(Code::Impossible);
    requireHarbor(p);
    m.id <= lastGoods ? buyGoods(p, harbor, m) : buyGold(p, harbor, m);
    return TradeDealRsp{};
  });
  answer<TradeGoldReq>([](Player& p, auto& m) {
    offerGold(p, m);
    return TradeGoldRsp{};
  });
  answer<TradeBackReq>([](Player& p, auto& m) {
    takeGoldBack(p, m);
    return TradeBackRsp{};
  });
  due("harborStock", [](Player& p, auto) {
    p.push(TradeListNotify{.normalList = goodsOffers(p.world, marketOf(p.world, p.id))});
  });
  changed<GoldForSale>(
      [](Player& p, auto&) { p.push(TradeListNotify{.goldList = p.read<GoldForSale>().offers}); });
  changed<TradeDay>([](Player& p, const TradeDay& before) {
    // The counters of gold deals are in TradeDay too, and a change of those alone sends nothing.
    if (before.earned != readToday<TradeDay>(p).earned)
      p.push(TradeListNotify{.revenueList = earnedToday(p)});
  });
  habit("trading-post", 900, buyNearby);
});

}  // namespace
}  // namespace server
