/*
 * Handles carriers: buying them, raising their level, fitting weapons, refitting and rerolling
 * their qualities and raising their grade. Handlers get a record and its table row through held
 * and change the record in place. A reroll only writes to Fleet::offers; a second request accepts
 * or drops the offer. Fleet::carrier joins a record with its warships for whoever needs the whole,
 * such as the power sum and the troop bonuses.
 */
#include "server/ship/ship.h"

#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "kite/rule/ship/ship.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"

namespace server {
namespace {

constexpr std::int32_t firstShip = 51000009;
// Ten rerolls take resetExp from 0 to full.
constexpr std::int32_t fullProgress = 100, progressOfReroll = 10;

// The record itself, and what its tables say of it.
struct Held {
  // A reference into the fleet, so what a handler changes through Held is kept.
  ShipData& ship;
  const HangMuCfg& row;
};
Held held(Player& p, std::int32_t index) {
  auto& ship = required(p.get<Fleet>().ships, index);
  const auto& row = requiredRow<HangMuCfg>(ship.id);
  return {ship, row};
}

const HMgzcailiaoCfg& materials(const HangMuCfg& ship) {
  return requiredRow<HMgzcailiaoCfg>(ship.id);
}

// No number is given twice, since saved troops still name carriers that are gone.
std::int32_t nextIndex(Fleet& fleet) {
  // lastIndex is first lifted to the highest index in use, as the first carrier gets index 1
  // without touching it. With carriers 1 and 4 and lastIndex 0, the result is 5; if 5 is then
  // scrapped, the next is still 6.
  for (const auto& [index, ship] : fleet.ships) fleet.lastIndex = std::max(fleet.lastIndex, index);
  return ++fleet.lastIndex;
}

std::int64_t powerOf(const Fleet& fleet) {
  std::int64_t sum = 0;
  for (const auto& [index, data] : fleet.ships)
    if (const auto ship = fleet.carrier(index)) sum += shipStrength(*ship);
  return sum;
}

}  // namespace

std::optional<Carrier> Fleet::carrier(std::int32_t index) const {
  if (!ships.contains(index)) return {};
  // The escort is a copy cut down to the warships that name this carrier, so the fleet's own list
  // keeps them all.
  auto escort = warships;
  std::erase_if(escort, [&](auto& ship) { return ship.shipIdx != index; });
  return carrierOf(ships.at(index), std::move(escort));
}

std::map<std::int32_t, ShipData> Fleet::first() {
  // The default of Fleet::ships. Without a row for the first carrier, a fleet starts empty.
  const auto* row = config<HangMuCfg>().find(firstShip);
  if (!row) return {};
  auto ship = newShip(*row);
  ship.index = 1;
  return {{1, ship}};
}

Carrier carrierAtHome(Player& p, std::int32_t index) {
  const auto ship = p.read<Fleet>().carrier(index);
  // Status 0 means at home. A missing carrier and one that is away are refused with the same code.
  if (!ship || ship->data.status != 0) refuse(Code::Impossible);
  return *ship;
}

const Feature ship([] {
  addsPower([](const State& role) { return powerOf(role.get<Fleet>()); });
  // Only the carrier that leads the troop counts, and a troop without one gets nothing from here.
  addsToUnits([](const State& role, auto& troop, auto& sum) {
    if (const auto ship = role.get<Fleet>().carrier(troop.shipIndex)) addBonuses(sum, *ship);
  });
  answer<ShipInfoReq>([](Player& p, auto&) {
    ShipInfoRsp answer{.openSlotNum = p.read<Fleet>().berths};
    for (const auto& [index, ship] : p.read<Fleet>().ships) answer.infoList.push_back(ship);
    for (const auto& [index, offer] : p.read<Fleet>().offers)
      answer.changeList.push_back({index, offer});
    return answer;
  });
  answer<ShipBuyReq>([](Player& p, auto& m) {
    const auto* offer = config<HMshangchengCfg>().find(m.id);
    const auto* row = config<HangMuCfg>().find(m.id);
    // A carrier is for sale only if it has a row in both tables and the offer is shown.
    if (!row || !offer || offer->show != 1) refuse(Code::Impossible);
    if (levelOf(p.role) < offer->zhihui_lv) refuse(Code::LevelTooLow);
    auto& ships = p.get<Fleet>().ships;
    // Places by VIP level and bought berths add up: with two of the former and one berth, a player
    // who has three carriers cannot buy a fourth.
    if (std::int32_t(ships.size()) >= shipPlaces(p.role.vip) + p.get<Fleet>().berths)
      refuse(Code::NoRoomForShip);
    pay(p, needsOf(offer->cost_item));
    auto bought = newShip(*row);
    bought.index = nextIndex(p.get<Fleet>());
    bought.time = std::int64_t(p.world.now);
    ships[bought.index] = bought;
    did(p, Deed::ShipBought, 1, m.id);
    return ShipBuyRsp{bought};
  });
  answer<ShipUpgradeReq>([](Player& p, auto& m) {
    auto [ship, row] = held(p, m.index);
    const auto* next = nextShipLevel({&row, ship});
    if (!next) refuse(Code::Impossible);
    pay(p, needsOf(next->cost));
    return ShipUpgradeRsp{m.index, ship.level = next->id};
  });
  // What was in the slot goes back into the bag.
  answer<ShipAddWeaponReq>([](Player& p, auto& m) {
    auto [ship, row] = held(p, m.index);
    // Slots are counted from 1, so that 0 can mean that none is free for the piece. The list is
    // indexed with slot - 1.
    const auto slot = std::size_t(weaponSlot({&row, ship}, m.lockList));
    if (slot == 0 || !config<HangMuSkillCfg>().find(m.weaponId)) refuse(Code::Impossible);
    take(p, m.weaponId, 1);
    auto& pieces = ship.weaponList;
    if (slot <= pieces.size()) give(p, pieces[slot - 1], 1);
    // The list grows up to the slot and never shrinks: slot 3 on a carrier with one piece makes it
    // three long, while slot 1 on a carrier with three leaves the length alone.
    pieces.resize(std::max(slot, pieces.size()));
    pieces[slot - 1] = m.weaponId;
    return ShipAddWeaponRsp{m.index, std::int32_t(slot), m.weaponId};
  });
  answer<ShipGaiZaoReq>([](Player& p, auto& m) {
    auto [ship, row] = held(p, m.index);
    // itemIndex counts from 1. A 0 wraps round to the largest size_t, which lies beyond the end of
    // any list.
    const auto& material = required(materials(row).cailiao, std::size_t(m.itemIndex) - 1);
    for (auto& quality : ship.qualityList) {
      if (quality.proId != m.proId) continue;
      const auto value = refitted(m.proId, quality.gaizaoValue, material.adds);
      // A refit that would add nothing is refused before it is paid for, for instance when the
      // value is already at its limit.
      if (value <= quality.gaizaoValue) break;
      pay(p, needsOf(material.cost));
      did(p, Deed::ShipRefitted);
      return ShipGaiZaoRsp{m.index, m.proId, quality.gaizaoValue = value};
    }
    refuse(Code::Impossible);
  });
});

// A reroll offers other qualities; enough of them lead to a higher grade.
const Feature rerolls([] {
  answer<ShipQualityChangeReq>([](Player& p, auto& m) {
    auto [ship, row] = held(p, m.index);
    if (levelOf(p.role) < GameDef::SHIP_QUALITY_LIMIT) refuse(Code::LevelTooLow);
    pay(p, needsOf(materials(row).xilian));
    // The offer starts as a copy of the carrier's qualities and replaces an earlier offer. The
    // carrier itself stays unchanged until the player accepts.
    auto& offer = p.get<Fleet>().offers[m.index] = ship.qualityList;
    for (auto& quality : offer) {
      const auto span = row.inte.find(quality.proId);
      // A quality without a range in the table keeps its value in the offer.
      if (span == row.inte.end()) continue;
      quality.qualityValue = std::int32_t(
          kite::random(span->second.lowest, highestQuality(row, quality.proId, ship.grade)));
    }
    // Progress grows with each reroll, whether or not the offer is accepted later, and stops at
    // full.
    ship.resetExp = std::min(ship.resetExp + progressOfReroll, fullProgress);
    return ShipQualityChangeRsp{m.index, offer, ship.resetExp};
  });
  answer<ShipQualityRecoverReq>([](Player& p, auto& m) {
    auto& ship = required(p.get<Fleet>().ships, m.index);
    auto& offers = p.get<Fleet>().offers;
    // Type 1 accepts the offer; any other only drops it. Either way the offer is gone afterwards,
    // so it cannot be accepted twice.
    if (m.recoverType == 1) {
      // What refits have added since the reroll stays.
      for (const auto& rolled : required(offers, m.index))
        for (auto& quality : ship.qualityList)
          if (quality.proId == rolled.proId) quality.qualityValue = rolled.qualityValue;
    }
    offers.erase(m.index);
    return ShipQualityRecoverRsp{m.index, m.recoverType, ship.qualityList};
  });
  answer<ShipChangeGenerationReq>([](Player& p, auto& m) {
    auto [ship, row] = held(p, m.index);
    if (ship.grade >= row.generation || ship.resetExp < fullProgress) refuse(Code::Impossible);
    // The progress is spent before the draw, so a failed attempt also needs ten new rerolls.
    ship.resetExp = 0;
    const bool hasBuff = p.read<Commander>().buffs.contains(activity::HUAN_DAI_BUFF_ID);
    const auto bonus = activity::carrierBonus(activitiesIn(p.world), hasBuff, ship.grade);
    // Chance and bonus are both in ten-thousandths and add up: 3000 and 500 make 35 percent.
    const bool success = kite::random(1, 10000) <= generationChance(row, ship.grade) + bonus;
    if (success) ++ship.grade;
    return ShipChangeGenerationRsp{m.index, success, ship.grade};
  });
});

}  // namespace server
