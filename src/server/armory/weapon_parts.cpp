/*
 * Keeps the player's weapon parts, from wearing and strengthening them to dismantling and
 * recasting. Parts share one map of positions with their fragments, and wearing a part means
 * moving it to the position of its slot. The requests find their part through partAt, check,
 * charge and then change the entry in the bag. Recasting has a state of its own, with the
 * proficiency and the running automatic series; single and automatic requests both roll through
 * the same function and differ in how they store the result.
 */
#include "kite/core/random.h"
#include "kite/message/armory/weapon_part.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/build/research.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/armory/fragments.h"
#include "server/armory/unit_bonus.h"
#include "server/command.h"
#include "server/commander/breakthroughs.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"

namespace server {
namespace {

constexpr std::int32_t mostAutoRounds = 100;

// The auto fields describe one series of automatic recasts, and starting another overwrites them.
// The proficiency outlives the series.
struct Recasting {
  std::int64_t proficiency = 0;
  std::int32_t autoPos = 0, autoType = 0, autoLeft = 0, autoImproved = 0;
  bool autoStops = false;
};

Bag::Places& partBag(Player& p) { return p.get<Bag>().equip; }

ItemData& partAt(Player& p, std::int32_t pos) {
  ItemData& part = required(partBag(p), pos);
  requiredRow<PeiJianCfg>(part.itemId);
  return part;
}

// Runs after the change, so exactly equipCap loose parts still fit. Worn parts and entries without
// a PeiJianCfg row take no room.
void requireRoom(Player& p) {
  const auto loose = std::ranges::count_if(partBag(p), [](auto& place) {
    return !isPartWorn(place.second) && config<PeiJianCfg>().find(place.second.itemId);
  });
  if (loose > p.read<Bag>().equipCap) refuse(Code::PartBagFull);
}

// Moves go through here, because the key in the map and part.pos have to agree.
void put(Bag::Places& places, std::int32_t pos, ItemData part) {
  part.pos = pos;
  places[pos] = std::move(part);
}

// Rewards always fit. Only what the player does on purpose is refused by a full bag.
void givePartItem(Player& p, const DaoJbiaoCfg& item, std::int64_t count) {
  // Things without a part row stack. A part gets a position of its own, since level, diy and
  // extras belong to the single piece.
  if (!config<PeiJianCfg>().find(item.id))
    return addToStack(partBag(p), item.id, count, firstLoosePart);
  for (; count > 0; --count)
    put(partBag(p), freePosition(partBag(p), firstLoosePart),
        {.itemId = item.id, .count = 1, .level = 1});
}

void wear(Player& p, std::int32_t pos) {
  // A copy, because the erase below destroys the entry. Erasing first also frees pos for the part
  // that this one replaces.
  const ItemData part = partAt(p, pos);
  auto& places = partBag(p);
  places.erase(pos);
  if (isPartWorn(part)) {
    put(places, freePosition(places, firstLoosePart), part);
    return requireRoom(p);
  }
  const auto& row = requiredRow<PeiJianCfg>(part.itemId);
  const auto slot = wornPosition(row.postfix, row.type_1);
  // The part worn so far moves to the freed position. The number of loose parts does not grow, so
  // there is no check for room.
  if (places.contains(slot)) put(places, pos, places.at(slot));
  put(places, slot, part);
}

EquipStrengthRsp strengthenPart(Player& p, const EquipStrengthReq& m) {
  ItemData& part = partAt(p, m.pos);
  const auto* next = config<PJqianghuaCfg>().find(part.level + 1);
  if (!next) refuse(Code::AtHighestLevel);
  // A part cannot pass its owner's level: at player level 30 a part of level 29 can still rise to
  // 30.
  if (part.level >= levelOf(p.role)) refuse(Code::LevelTooLow);
  if (next->id > partSettings().levels && !p.read<Breakthroughs>().isComplete(Chain::Parts))
    refuse(Code::NotAllowed);
  const auto gems = next->gems(itemQuality(part.itemId));
  take(p, GameDef::ITEM_GEM, gems);
  if (m.costNum != 0) take(p, partSettings().item_1, m.costNum);
  did(p, Deed::PartStrengthened);
  // The chance counts in ten-thousandths: with 2500, rolls from 1 to 2500 succeed. The price is
  // already paid, whatever the roll gives.
  const bool succeeds = random(1, 10000) <= strengthenChance(next->id, m.costNum);
  part.level += succeeds;
  if (!succeeds) {
    // After a failure a share of the gems returns, rounded down; the pieces of item_1 stay spent.
    const auto rate = activity::gemsGivenBack(activitiesIn(p.world));
    giveBack(p, {{GameDef::ITEM_GEM, kite::part(gems, rate, Round::Down)}});
  }
  return {succeeds};
}

EquipDiyRsp modifyPart(Player& p, const EquipDiyReq& m) {
  ItemData& part = partAt(p, m.pos);
  const auto* next = config<PJgaizaoCfg>().find(part.diy + 1);
  if (!next) refuse(Code::AtHighestLevel);
  pay(p, needsOf(next->cost(itemQuality(part.itemId))));
  if (m.useType == 1) {
    take(p, partSettings().item_2, 1);
  } else if (!activity::arePartsSafe(activitiesIn(p.world))) {
    // Stops at level 1: with 5 lost levels, level 8 becomes 3 and level 4 becomes 1.
    part.level = std::max(1, part.level - partSettings().lostLevels);
  }
  ++part.diy;
  did(p, Deed::PartModified);
  return {};
}

EquipAdvanceRsp advancePart(Player& p, const EquipAdvanceReq& m) {
  ItemData& part = partAt(p, m.pos);
  const auto& row = requiredRow<PJjinjieCfg>(part.itemId);
  if (part.diy < row.GZlvl) refuse(Code::NotAllowed);
  // The price depends on the part as it is, so it is paid before itemId changes. Level, diy and
  // extras stay with the entry.
  pay(p, needsOf(advancePrice(part)));
  part.itemId = row.next;
  return {};
}

EquipComposeRsp composeParts(Player& p, const EquipComposeReq& m) {
  const auto recipe = [](std::int32_t chip) {
    const auto* row = config<PJsuipianCfg>().find(chip);
    return row ? FragmentRecipe{row->part, row->num} : FragmentRecipe{};
  };
  const auto made = compose(
      p, partBag(p), {m.pos, m.batchList, m.useType == 1 ? partSettings().item_3 : 0}, recipe);
  requireRoom(p);
  return {asRewardList(made)};
}

EquipDecomposeRsp dismantleParts(Player& p, const EquipDecomposeReq& m) {
  const auto yield = [&](const ItemData& entry, std::int64_t count) {
    if (isPartWorn(entry)) refuse(Code::PartIsWorn);
    if (requiredRow<DaoJbiaoCfg>(entry.itemId).type != m.equipType) refuse(Code::Impossible);
    return decomposeYield(entry, count);
  };
  return {
      asRewardList(decompose(p, partBag(p), {m.pos, m.count, m.indexList, m.batchList}, yield))};
}

EquipAttrShiftRsp shiftLevels(Player& p, const EquipAttrShiftReq& m) {
  ItemData &from = partAt(p, required(m.posList, 0)), &to = partAt(p, required(m.posList, 1));
  const auto result = shifted(from, to);
  if (!result) refuse(Code::Impossible);
  // Price and result are both read from the parts before either is overwritten. Of the giving part
  // just level and diy start over; its extras stay.
  take(p, GameDef::ITEM_GOLD, activity::shiftPrice(activitiesIn(p.world), *shiftRow(from, to)));
  to = *result;
  from.level = 1, from.diy = 0;
  return {};
}

const Feature parts([] {
  itemStore(partBagType,
            {givePartItem, [](Player& p, auto&) -> Bag::Places& { return partBag(p); }});
  // The troop is ignored, so worn parts strengthen units in whatever troop they stand.
  addsToUnits([](const State& role, auto&, auto& sum) {
    const auto& places = role.get<Bag>().equip;
    if (places.empty()) return;
    addWornParts(
        sum, [&](std::int32_t pos) { return places.contains(pos) ? &places.at(pos) : nullptr; });
  });
  answer<EquipWearReq>([](Player& p, auto& m) {
    wear(p, m.pos);
    return EquipWearRsp{};
  });
  answer<BagAddEquipCapReq>([](Player& p, auto&) {
    auto& capacity = p.get<Bag>().equipCap;
    if (capacity >= partSettings().max) refuse(Code::Impossible);
    take(p, GameDef::ITEM_GOLD, partSettings().addgezi_cost);
    // The last step may be smaller: with steps of 10 and a limit of 55, 50 becomes 55 at the full
    // price.
    capacity = std::min(capacity + partSettings().addgezi, partSettings().max);
    return BagAddEquipCapRsp{1, capacity};
  });
  answer<EquipStrengthReq>(strengthenPart);
  answer<EquipDiyReq>(modifyPart);
  answer<EquipAdvanceReq>(advancePart);
  answer<EquipComposeReq>(composeParts);
  answer<EquipDecomposeReq>(dismantleParts);
  answer<EquipAttrShiftReq>(shiftLevels);
  command("setPartLevel", [](Player& p, const Words& words) {
    ItemData& part = partAt(p, words.number(0));
    part.level = words.number(1, 1), part.diy = words.numberOr(2, part.diy);
  });
});

// Pays for a recast and gives the part with new extras. An expert never rolls in the lower half.
ItemData roll(Player& p, std::int32_t pos, std::int32_t type) {
  // Works on a copy, so the part in the bag keeps its extras until the caller stores the new ones.
  ItemData part = partAt(p, pos);
  if (type != PlainRecast && type != ExpertRecast) refuse(Code::Impossible);
  if (!canRecast(part, levelOf(p.role))) refuse(Code::NotAllowed);
  take(p, recastPrice(type).id, recastPrice(type).count);
  auto& proficiency = p.get<Recasting>().proficiency;
  part.extList1.clear();
  // Gives one extra for each limit in the row of the engineer's level. For a limit of 9, a plain
  // recast rolls from 0 and an expert one from 4, as 9 / 2 rounds down.
  for (const auto most : requiredRow<CZgongchengshiCfg>(engineerLevel(proficiency)).most)
    part.extList1.push_back(std::int32_t(random(type == ExpertRecast ? most / 2 : 0, most)));
  // The type is also the number of points earned. They count from the next roll on, since the
  // level was read above.
  proficiency = std::min(proficiency + type, config<CZgongchengshiCfg>().last()->num);
  p.push(EquipRecastEgInfoNotify{proficiency});
  did(p, Deed::PartRecast);
  return part;
}

const Feature recasting([] {
  atLogin(
      [](Player& p, auto&) { p.push(EquipRecastEgInfoNotify{p.read<Recasting>().proficiency}); });
  answer<EquipRecastReq>([](Player& p, auto& m) {
    const auto rolled = roll(p, m.pos, m.type).extList1;
    // This is an offer: extList1 stays in force until the player saves.
    partAt(p, m.pos).extList2 = rolled;
    return EquipRecastRsp{m.pos, rolled};
  });
  answer<EquipRecastSaveReq>([](Player& p, auto& m) {
    ItemData& part = partAt(p, m.pos);
    if (part.extList2.empty() || !canRecast(part, levelOf(p.role))) refuse(Code::Impossible);
    // The exchange empties the offer, so it cannot be saved twice.
    part.extList1 = std::exchange(part.extList2, {});
    return EquipRecastSaveRsp{};
  });
  answer<EquipRecastAutoStartReq>([](Player& p, auto& m) {
    if (m.times < 1 || m.times > mostAutoRounds) refuse(Code::Impossible);
    auto& own = p.get<Recasting>();
    partAt(p, m.pos).extList2.clear();
    own = {own.proficiency, m.pos, m.type, m.times, 0, m.stopFlag == 1};
    return EquipRecastAutoRsp{own.autoLeft};
  });
  answer<EquipRecastAutoReq>([](Player& p, auto& m) {
    auto& own = p.get<Recasting>();
    if (own.autoLeft <= 0 || own.autoPos != m.pos) refuse(Code::Impossible);
    // Plays one round per request. A roll that is refused ends here, before the round is counted.
    const ItemData rolled = roll(p, m.pos, own.autoType);
    --own.autoLeft;
    // A better part is stored at once, with no request to save; an equal one is dropped.
    if (partWorth(rolled) > partWorth(partAt(p, m.pos))) {
      partAt(p, m.pos) = rolled;
      ++own.autoImproved;
      if (own.autoStops) own.autoLeft = 0;
    }
    return EquipRecastAutoRsp{own.autoLeft, own.autoImproved};
  });
  answer<EquipRecastAutoStopReq>([](Player& p, auto&) {
    auto& own = p.get<Recasting>();
    return EquipRecastAutoRsp{own.autoLeft = 0, own.autoImproved};
  });
});

}  // namespace
}  // namespace server
