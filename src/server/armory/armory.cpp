/*
 * Lets the player activate, order and hurry units and ammunition, and repair injured units. A
 * request is checked against the configuration and the active list, then produce() charges and
 * queues it; when the order ends, the callbacks given to orderKind() store the goods and tell the
 * client. Units are plain counts by id, while ammunition is kept as single numbered pieces.
 * Repairs move counts from `injured` to `stock`, and the hook on Armory reports the changed stock.
 */
#include "server/armory/armory.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/message/armory/armory.h"
#include "kite/message/build/build.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/gates.h"
#include "kite/rule/role/role.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/build/refit.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/pay.h"
#include "server/rows.h"

namespace server {
namespace {

std::vector<WeaponRecord> recordsOf(const std::map<std::int32_t, std::int64_t>& units) {
  std::vector<WeaponRecord> records;
  for (const auto& [id, amount] : units) records.push_back({id, amount});
  return records;
}

// Begun and Resumed share code 1; the status in the unit record tells whether the order runs or
// waits.
void tellWeapons(Player& p, const Order& order, Change change) {
  const auto unit = unitOf(p.world, order, change);
  switch (change) {
    case Change::Begun:
    case Change::Resumed:
      return p.push(ProduceNotify{1, unit});
    case Change::Finished:
      return p.push(ProduceNotify{2, unit});
    case Change::Cancelled:
      return p.push(ProduceNotify{3, unit});
    case Change::Shortened:
      return p.push(ProduceNotify{5, unit});
  }
}

void tellAmmo(Player& p, const Order& order, Change change) {
  p.push(AmmoProduceNotify{{unitOf(p.world, order, change)}});
}

// An amount of 3 becomes three entries with consecutive numbers. `last` only grows, so a number is
// not given out twice. A product missing from the configuration stores nothing.
void storeAmmo(Player& p, const Order& order) {
  const auto* ammo = config<DanYaoCfg>().find(order.product);
  if (!ammo) return;
  did(p, Deed::AmmoProduced, order.amount, ammo->id);
  auto& store = p.get<Ammunition>();
  AmmoInfoNotify push;
  for (std::int64_t i = 0; i < order.amount; ++i) {
    const AmmoEntry piece{++store.last, ammo->id, ammo->naijiu};
    store.pieces[piece.index] = piece;
    push.list.push_back(piece);
  }
  p.push(push);
}

// For one injured unit.
std::int64_t fullPriceOf(const World& world, std::int32_t unitId, std::int32_t money) {
  const auto* unit = config<WuQiCfg>().find(unitId);
  if (!unit) return 0;
  const bool isMerged = hasMergePrices(world);
  if (money == GameDef::ITEM_GOLD) return isMerged ? unit->hfjinbi : unit->jinbi;
  return isMerged ? unit->hfbaoshi : unit->baoshi;
}

// Both cuts are in parts of 10000 and follow one another, each rounded up. With `xiuli` 1000 and
// an activity cut of 500, 101 gems become 91 (from 90.9) and then 87 (from 86.45). Gold gets only
// the first cut.
std::int64_t discounted(const Player& p, std::int64_t price, std::int32_t money) {
  const auto off = money == GameDef::ITEM_GOLD ? 0 : activity::getYWZQcost(activitiesIn(p.world));
  return part(part(price, 10000 - p.role.xiuli, Round::Up), 10000 - off, Round::Up);
}

// As many units as the gems suffice for, the cheapest first.
void repairForAllGems(Player& p) {
  std::vector<std::pair<std::int64_t, std::int32_t>> kinds;
  for (const auto& [id, amount] : p.read<Armory>().injured)
    kinds.emplace_back(fullPriceOf(p.world, id, GameDef::ITEM_GEM), id);
  std::ranges::sort(kinds);
  std::int64_t price = 0;
  for (const auto& [priceOfOne, id] : kinds) {
    // Binary search for the largest count that still fits on top of what the earlier kinds cost.
    // With 5 injured at 30 gems, no cut and 100 gems in hand, it tries 3 (90, fits), then 4 (120,
    // too much), and ends at 3.
    std::int64_t count = 0, most = p.read<Armory>().injured.at(id);
    while (count < most) {
      // The half is rounded up, or with `most` just one above `count` the trial would equal
      // `count` and the loop would not end.
      const auto wanted = count + (most - count + 1) / 2;
      // The cut is taken on the running sum, as in the final charge, so rounding cannot lift the
      // charge above what was tested.
      const auto sum = discounted(p, price + wanted * priceOfOne, GameDef::ITEM_GEM);
      sum <= p.role.baoShi ? count = wanted : most = wanted - 1;
    }
    // Later kinds cost at least as much for one unit, so none of them would fit either.
    if (count == 0) break;
    price += count * priceOfOne;
    heal(p, id, count);
  }
  if (price == 0) take(p, GameDef::ITEM_GEM, repairPrice(p, GameDef::ITEM_GEM));  // refuses
  take(p, GameDef::ITEM_GEM, discounted(p, price, GameDef::ITEM_GEM));
}

// A building of kind 0 goes by the refit rules. Another needs a unit of its own kind, the level
// gate and, if the unit has `shifoutupo` 1, its own `isTuPo` done. The list grows only at the end,
// so a refusal leaves it as it was.
ProducerActiveRsp activate(Player& p, const ProducerActiveReq& m) {
  const auto* unit = config<WuQiCfg>().find(m.weaponId);
  auto& active = p.get<Armory>().active[m.id];
  if (!unit || contains(active, m.weaponId)) refuse(Code::Impossible);
  if (factoryKind(m.id) == 0) {
    checkRefitActivation(p, m.id, m.weaponId);
  } else {
    if (unit->index == 0 || factoryKind(m.id) != unit->leixing) refuse(Code::Impossible);
    if (levelOf(p.role) < gateOf(LevelGate::Weapon, unit->id)) refuse(Code::LevelTooLow);
    if (unit->shifoutupo == 1 && required(p.read<Base>().buildings, m.id).isTuPo != Done)
      refuse(Code::NotAllowed);
    pay(p, conditionsOf(*unit));
  }
  active.push_back(m.weaponId);
  return {m.id, m.weaponId};
}

// Takes only units active in that building, and none in a building of kind 0. The activity's
// bonuses are added on top of what termsOf() yields. The reply is empty, as begin() already
// notifies the client of the order.
ProduceRsp orderUnits(Player& p, const ProduceReq& m) {
  const auto [id, amount] = m.producerData;
  const auto* unit = config<WuQiCfg>().find(id);
  if (!unit || factoryKind(m.id) == 0 || !contains(p.get<Armory>().active[m.id], id))
    refuse(Code::Impossible);
  const auto& talents = p.read<Commander>().talents;
  const auto talent = talents.contains(ADD_WEAPON_COUNT) ? talents.at(ADD_WEAPON_COUNT) : 0;
  auto terms = termsOf(*unit, ownerOf(p), talent);
  using activity::Conversion;
  terms.discount += getAct12208CfgPerValue(activitiesIn(p.world), Conversion::UpgradeCost);
  terms.speed += getAct12208CfgPerValue(activitiesIn(p.world), Conversion::ProductionSpeed);
  produce(p, TimerKind::Weapon, m.id, {id, amount}, terms, Pay(m.useGold == 1));
  return {};
}

// Repairs of one unit, for gold or within the player's gems go through repair(), which charges the
// full price first. Only a request for all units with too few gems is met in part, and then the
// client also gets the list of those still injured.
void repairInjured(Player& p, const FixInjuredReq& m) {
  const std::int32_t money = m.type == 2 ? GameDef::ITEM_GOLD : GameDef::ITEM_GEM;
  if (m.id != 0 || money == GameDef::ITEM_GOLD || repairPrice(p, money) <= p.role.baoShi) {
    repair(p, money, m.id);
    return p.push(FixInjuredRsp{m.id});
  }
  repairForAllGems(p);
  p.push(FixInjuredRsp{});
  p.push(WeaponInjuredNotify{recordsOf(p.read<Armory>().injured)});
}

const Feature armory([] {
  // A finished order adds to the stock and hands back the share of its price that returnedCost()
  // grants. The hook on Armory below sends the new stock.
  orderKind(TimerKind::Weapon, {[](Player& p, const Order& order) {
                                  p.get<Armory>().stock[order.product] += order.amount;
                                  did(p, Deed::UnitsProduced, order.amount, order.product);
                                  giveAll(p, refund(order.paid, returnedCost(p.state())));
                                },
                                tellWeapons});
  atLogin([](Player& p, PlayerLoginRes& record) {
    record.weaponData = recordsOf(p.read<Armory>().stock);
  });
  changed<Armory>([](Player& p, const Armory& before) {
    WeaponInfoNotify push;
    for (const auto& [id, amount] : p.read<Armory>().stock) {
      const auto was = before.stock.find(id);
      if (was == before.stock.end() || was->second != amount)
        push.weaponList.push_back({id, amount});
    }
    if (!push.weaponList.empty()) p.push(push);
  });
  answer<WeaponInfoReq>([](Player& p, auto&) {
    const auto& armory = p.read<Armory>();
    return WeaponInfoRsp{recordsOf(armory.stock), recordsOf(armory.injured)};
  });

  answer<ProducerInfoReq>(
      [](Player& p, auto&) { return ProducerInfoRsp{unitsOf(p, TimerKind::Weapon)}; });
  answer<ProducerActiveInfoReq>([](Player& p, auto&) {
    ProducerActiveInfoRsp answer;
    for (const auto& [id, active] : p.read<Armory>().active)
      answer.activeList.push_back({id, active});
    return answer;
  });
  answer<ProducerActiveReq>(activate);
  answer<ProduceReq>(orderUnits);
  answer<DeproduceReq>([](Player& p, auto& m) {
    cancel(p, orderAt(p, TimerKind::Weapon, m.buildId, m.index));
    return DeproduceRsp{};
  });
  answer<ProduceSpeedUpReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::Weapon, m.buildId, m.index));
    return ProduceSpeedUpRsp{};
  });

  answer<FixInjuredReq>(repairInjured);
});

// Ammunition has a single factory, so its orders share one place and its active list is not split
// by building.
const Feature ammunition([] {
  orderKind(TimerKind::Ammo, {storeAmmo, tellAmmo});
  answer<AmmoInfoReq>([](Player& p, auto&) {
    AmmoInfoRsp answer;
    for (const auto& [index, piece] : p.read<Ammunition>().pieces) answer.list.push_back(piece);
    return answer;
  });
  answer<AmmoActiveInfoReq>(
      [](Player& p, auto&) { return AmmoActiveInfoRsp{p.read<Ammunition>().active}; });
  answer<AmmoActiveReq>([](Player& p, auto& m) {
    const auto* ammo = config<DanYaoCfg>().find(m.id);
    auto& active = p.get<Ammunition>().active;
    if (!ammo || contains(active, m.id)) refuse(Code::Impossible);
    if (buildingLevel(p, ammoFactoryId) < ammo->lv_2) refuse(Code::NotAllowed);
    active.push_back(m.id);
    return AmmoActiveRsp{m.id};
  });
  answer<AmmoProduceInfoReq>(
      [](Player& p, auto&) { return AmmoProduceInfoRsp{unitsOf(p, TimerKind::Ammo)}; });
  answer<AmmoProduceReq>([](Player& p, auto& m) {
    const auto* ammo = config<DanYaoCfg>().find(m.ammoId);
    if (!ammo || !contains(p.read<Ammunition>().active, m.ammoId)) refuse(Code::Impossible);
    return AmmoProduceRsp{
        unitOf(p.world, produce(p, TimerKind::Ammo, ammoFactoryId, {ammo->id, m.amount},
                                termsOf(*ammo, ownerOf(p)), Pay::Items))};
  });
  answer<AmmoDeproduceReq>([](Player& p, auto& m) {
    cancel(p, orderAt(p, TimerKind::Ammo, ammoFactoryId, m.index));
    return AmmoDeproduceRsp{};
  });
  answer<AmmoProduceSpeedUpReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::Ammo, ammoFactoryId, m.index));
    return AmmoProduceSpeedUpRsp{};
  });
});

}  // namespace

// The cut applies once, to the whole sum. With `xiuli` 1000 and no other cut, ten units at 5 cost
// 45, while rounding up for each unit would make it 50.
std::int64_t repairPrice(Player& p, std::int32_t money, std::int32_t unitId) {
  std::int64_t price = 0;
  for (const auto& [id, amount] : p.read<Armory>().injured)
    if (unitId == 0 || unitId == id) price += amount * fullPriceOf(p.world, id, money);
  return discounted(p, price, money);
}

// Charges first, so a refused payment heals nothing. The loop walks a copy because heal() erases
// entries from `injured`.
void repair(Player& p, std::int32_t money, std::int32_t unitId) {
  take(p, money, repairPrice(p, money, unitId));
  for (const auto& [id, amount] : std::map(p.read<Armory>().injured))
    if (unitId == 0 || unitId == id) heal(p, id, amount);
}

// `amount` must not exceed the injured count, since the entry is erased only on reaching exactly
// 0. A kind that is fully healed thus drops out of prices and lists.
void heal(Player& p, std::int32_t unitId, std::int64_t amount) {
  auto& armory = p.get<Armory>();
  armory.stock[unitId] += amount;
  if ((required(armory.injured, unitId) -= amount) == 0) armory.injured.erase(unitId);
  did(p, Deed::UnitsRepaired, amount, unitId);
}

}  // namespace server
