#include "server/commander/energy.h"

#include "kite/core/clashes.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/prosperity.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"

// Energy comes back by itself up to its limit, whoever spent it; drinks and gold go beyond.
namespace server {

struct Rest {
  double since = 0;  // the next point is under way; 0: none is missing
};

namespace {

constexpr auto energyReturns = "energyReturns";

std::map<std::int32_t, std::function<void(Player&)>>& otherKinds() {
  static std::map<std::int32_t, std::function<void(Player&)>> all;
  return all;
}

// Starts the clock when something is missing, and stops it when nothing is.
void keepClock(Player& p) {
  auto& since = p.get<Rest>().since;
  if (p.role.nengLiang >= p.role.nengLiangMax) {
    since = 0;
    return p.cancel(energyReturns);
  }
  if (since == 0) since = p.world.now;
  p.again(since + double(energySeconds()) - p.world.now, energyReturns);
}

// Energy recovers for all time since then, also while the server did not run.
void rest(Player& p) {
  auto& since = p.get<Rest>().since;
  const auto points =
      std::max<std::int64_t>(1, std::int64_t(p.world.now - since) / energySeconds());
  since += double(points * energySeconds());
  p.role.nengLiang += std::clamp<std::int64_t>(p.role.nengLiangMax - p.role.nengLiang, 0, points);
  keepClock(p);
}

}  // namespace

const Feature energy([] {
  changed<Role>([](Player& p, const Role& before) {
    if (before.nengLiang != p.role.nengLiang || before.nengLiangMax != p.role.nengLiangMax)
      keepClock(p);
  });
  due(energyReturns, [](Player& p, auto) { rest(p); });
  answer<PlayerBuyEnergyReq>([](Player& p, auto& m) {
    if (const auto other = otherKinds().find(m.type); other != otherKinds().end()) {
      other->second(p);
      return PlayerBuyEnergyRsp{m.type, 1};
    }
    const auto offer = energyOffer(p.role.nengLiangBuyCount);
    if (m.type != 0 || !offer || p.role.nengLiangBuyCount >= energyPurchases(p.role))
      refuse(Code::Impossible);
    take(p, GameDef::ITEM_GOLD, offer->cost);
    p.role.nengLiang += offer->add_energy;
    ++p.role.nengLiangBuyCount;
    did(p, Deed::EnergyBought);
    return PlayerBuyEnergyRsp{0, 1};
  });
  due("day", [](Player& p, auto) { p.role.nengLiangBuyCount = 0; });
});

void spendEnergy(Player& p, std::int64_t points) {
  const auto paid = std::min(points, std::max<std::int64_t>(p.role.nengLiang, 1));
  take(p, GameDef::ITEM_ENERGY, paid);
  auto& since = p.get<Rest>().since;
  if (since == 0) since = p.world.now;
  since += double((points - paid) * energySeconds());
}

void sellsEnergy(std::int32_t kind, std::function<void(Player&)> sell, std::source_location where) {
  claimName("sale of energy " + std::to_string(kind), placeText(where));
  otherKinds()[kind] = std::move(sell);
}

}  // namespace server
