/*
 * Sells goods from the weekly offers, the regular shop and a black market that differs from player
 * to player. A purchase first looks up its offer and checks its limits, then goes through sell,
 * which takes the price, gives the goods and records the deed. Weekly counts and black market
 * goods lie in the player's state and are renewed when they are next asked for, without a timer.
 * They must therefore be reached through weeklyCounts and market, or those of an earlier period
 * would still count.
 */
#include "kite/message/service/mall.h"

#include "kite/message/bag/bag.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/mall.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/bag/cards.h"
#include "server/bag/red_packets.h"
#include "server/deeds.h"
#include "server/dice.h"
#include "server/open_days.h"

// The mall with its weekly offers, and the black market.
namespace server {
namespace {

constexpr std::int64_t marketHours = 6;  // between two changes of its goods
constexpr std::size_t premiumGoods = 2, ordinaryGoods = 6;

struct WeeklyPurchases {
  std::int32_t week = 0;
  std::map<std::int32_t, std::int32_t> counts = {};
};
// In goods, the key is a row of HSshangpinCfg and the value how often it was bought.
struct BlackMarket {
  double until = 0;
  std::vector<KeyInt32> goods = {};
};

// The first access in a new week throws away the old counts.
auto& weeklyCounts(Player& p) {
  auto& bought = p.get<WeeklyPurchases>();
  if (bought.week != weekOf(p.world)) bought = {.week = weekOf(p.world)};
  return bought.counts;
}

MallItemListRsp weeklyList(Player& p) {
  MallItemListRsp list;
  for (const auto& [id, count] : weeklyCounts(p)) list.shopList.push_back({id, count});
  return list;
}

// Both amounts are totals for the whole purchase; the callers have already multiplied them by the
// count.
void sell(Player& p, ItemCount goods, ItemCount price) {
  // The gold in a red packet only changes hands.
  noteReturned(p, GameDef::ITEM_GOLD, goldInPacket(goods.id) * goods.count);
  take(p, price.id, price.count);
  give(p, goods.id, goods.count);
  did(p, Deed::MallBought, 1, goods.id);
}

void buyWeekly(Player& p, const MallBuyItemReq& wanted) {
  const auto* offer = config<ShopWeekLimitCfg>().find(wanted.id);
  if (!offer || offer->level > levelOf(p.role) || offer->kaifu_day > openDays(p.world))
    refuse(Code::OfferGone);
  // Raises the count first and then compares. With a limit of 5 and 3 bought, 2 more are sold, but
  // 3 more make 6 and are refused.
  if ((weeklyCounts(p)[offer->id] += wanted.count) > offer->limit) refuse(Code::OfferSoldOut);
  sell(p, {offer->item.id, offer->item.count * wanted.count},
       {GameDef::ITEM_GOLD, offer->price * wanted.count});
  p.push(weeklyList(p));
}

void buyRegular(Player& p, const MallBuyItemReq& wanted) {
  const auto* goods = config<ShopCfg>().find(wanted.id);
  if (!goods) refuse(Code::OfferGone);
  sell(p, {goods->id, wanted.count},
       {GameDef::ITEM_GOLD, levelPrice(*goods, levelOf(p.role)) * wanted.count});
  if (hasSparePortrait(p, goods->id)) refuse(Code::OfferOwned);
  if (wanted.buyAndUse != 1) return;
  const auto& places = p.read<Bag>().base;
  const auto place =
      std::ranges::find(places, goods->id, [](auto& held) { return held.second.itemId; });
  // Uses the first place that holds the goods. If none does, they are bought without being used.
  if (place != places.end()) act(p, BagUseItemReq{.pos = place->first, .count = wanted.count});
}

BlackMarket& market(Player& p) {
  auto& stall = p.get<BlackMarket>();
  if (stall.until > p.world.now) return stall;
  // Rounds up to the next multiple of six hours, and a full one moves on: hour 100 gives 102,
  // which is hour 6 of day 4.
  const auto change = (hourOf(p.world) / marketHours + 1) * marketHours;
  stall = {.until = timeOn(std::int32_t(change / 24), double(change % 24) * secondsOfHour)};
  // The seed depends on the player and the time of the change, so it stays the same throughout a
  // period and differs in the next.
  Dice dice(std::uint64_t(p.id + std::int64_t(stall.until)));
  for (const auto& [quality, wanted] : {std::pair(2, premiumGoods), std::pair(1, ordinaryGoods)}) {
    std::vector<KeyInt32> goods;
    for (const auto& row : config<HSshangpinCfg>())
      if (row.quality == quality) goods.push_back({row.id, 0});
    // Strikes out random rows until the wanted number is left; the rest keep the order of the
    // table. If there are too few rows, they are offered as they are.
    while (goods.size() > wanted)
      goods.erase(goods.begin() + dice.between(0, std::ssize(goods) - 1));
    stall.goods.insert(stall.goods.end(), goods.begin(), goods.end());
  }
  return stall;
}

const Feature mall([] {
  answer<MallBuyItemReq>([](Player& p, auto& m) {
    // Must come before both ways of buying, since they multiply goods and price by the count.
    if (m.count < 1 || m.count > mostInOnePurchase) refuse(Code::Impossible);
    m.type == MallBuyItemReq::weekly ? buyWeekly(p, m) : buyRegular(p, m);
    return MallBuyItemRsp{};
  });
  answer<MallItemListReq>([](Player& p, auto&) { return weeklyList(p); });
  answer<HeishiInfoReq>([](Player& p, auto&) {
    const auto& stall = market(p);
    // Rounded up, so that the countdown doesn't end before the goods change.
    return HeishiInfoRsp{{std::int64_t(std::ceil(stall.until - p.world.now))}, stall.goods};
  });
  answer<HeishiBuyReq>([](Player& p, auto& m) {
    auto& goods = market(p).goods;
    const auto offer = std::ranges::find(goods, m.itemId, &KeyInt32::key);
    const auto* row = config<HSshangpinCfg>().find(m.itemId);
    if (offer == goods.end() || !row) refuse(Code::OfferGone);
    // Each offer sells once per period. The value goes from 0 to 1, and the answer carries the new
    // one.
    if (offer->value++ > 0) refuse(Code::OfferSoldOut);
    sell(p, row->item, row->price);
    return HeishiBuyRsp{*offer};
  });
});

}  // namespace
}  // namespace server
