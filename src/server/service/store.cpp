#include "server/service/store.h"

#include <cstdio>

#include "kite/config/bag/recharge.h"
#include "kite/rule/bag/item.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/service/vip.h"

namespace server {
namespace {

constexpr std::int32_t goldKind = 1;
constexpr std::int64_t goldOfCredit = 10, centsOfCredit = 100;

auto& sellers() {
  static std::multimap<std::int32_t, std::function<std::int32_t(Player&, const Purchase&)>> all;
  return all;
}

auto& purchaseListeners() {
  static std::vector<std::function<void(Player&, std::int32_t)>> all;
  return all;
}

// A product without a tag is gold.
Purchase purchaseOf(const Words& words) {
  Purchase purchase{.price = words.number(0, 1), .kind = goldKind};
  const std::string tag = words.text(2);
  if (!tag.empty() &&
      std::sscanf(tag.c_str(), "%9d_%9d_%9d", &purchase.kind, &purchase.id, &purchase.index) < 1)
    refuse(Code::Impossible);
  return purchase;
}

void buy(Player& p, const Words& words) {
  const Purchase purchase = purchaseOf(words);
  std::int32_t price = 0;
  const auto [first, last] = sellers().equal_range(purchase.kind);
  for (auto seller = first; seller != last && price == 0; ++seller)
    price = seller->second(p, purchase);
  if (price != purchase.price) refuse(Code::Impossible);

  // A pack counts like the gold that its price would have bought.
  const auto* offer = config<ChongZhiCfg>().find(price);
  const auto gold = offer ? offer->jinBi : price * goldOfCredit, cents = price * centsOfCredit;
  checkRechargeLimit(p, cents);
  gainVipExperience(p, gold);
  p.role.chongZhi += cents;
  did(p, Deed::Recharged, gold);
  did(p, Deed::Paid, cents, price);
  did(p, Deed::Purchased, 1, price);
  for (const auto& listener : purchaseListeners()) listener(p, price);
  p.push(ChargeCompleteNotify{cents});
}

const Feature store([] {
  publicCommand("chongZhi", buy);
  sells(goldKind, [](Player& p, const Purchase& purchase) {
    const auto* offer = config<ChongZhiCfg>().find(purchase.price);
    if (!offer) return 0;
    give(p, GameDef::ITEM_GOLD, offer->jinBi);
    return offer->id;
  });
  afterwards<Deeds>([](Player& p, const Deeds& before) {
    const auto hasRisen = [&](DeedName deed) {
      const auto was = before.totals.find(std::string(deed));
      return counted(p.state(), deed) > (was == before.totals.end() ? 0 : was->second.at(0));
    };
    const auto paid = counted(p.state(), Deed::Paid, today(p.world));
    if (paid > 0 && (hasRisen(Deed::Paid) || hasRisen(Deed::Login)))
      p.push(DailyRechargeNotify{paid});
  });
});

}  // namespace

void sells(std::int32_t kind, std::function<std::int32_t(Player&, const Purchase&)> handler) {
  sellers().emplace(kind, std::move(handler));
}

void afterPurchase(std::function<void(Player&, std::int32_t)> handler) {
  purchaseListeners().push_back(std::move(handler));
}

}  // namespace server
