/*
 * Turns units into better ones in the refit plant and its remodel hall, and makes goods in the
 * workshop. The three share one pattern: a request checks activation or level and calls `produce`,
 * the order's end delivers to stock or bag, and other requests cancel the order or finish it now.
 * Remodelling also has skills, which cost resources, strengthen units and open variants; resetting
 * them gives back their price and closes the variants again.
 */
#include "server/build/refit.h"

#include "kite/message/build/build.h"
#include "kite/message/build/diy.h"
#include "kite/message/build/repack.h"
#include "kite/message/build/research.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/armory/orders.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/troop/formations.h"

namespace server {
namespace {

using namespace GameDef;

// A missing entry counts as level 0, so a requirement of level 0 is met without one.
std::int32_t levelIn(const std::map<std::int32_t, std::int32_t>& levels, std::int32_t id) {
  return levels.contains(id) ? levels.at(id) : 0;
}

std::int32_t chipLevel(Player& p, std::int32_t unit) {
  return levelIn(p.read<Commander>().modifications, chipOfUnit(unit));
}

// Refuses a unit that isn't on the building's active list. A building without a list gets an empty
// one here and so refuses too.
void requireActive(Player& p, std::int32_t building, std::int32_t unit) {
  if (std::ranges::count(p.get<Armory>().active[building], unit) == 0) refuse(Code::Impossible);
}

// Serves both refits and remodels. What was paid may include units themselves, found by their row
// in WuQiCfg; for these the defences are told which product has taken their place.
void deliverUnits(Player& p, const Order& order) {
  p.get<Armory>().stock[order.product] += order.amount;
  did(p, Deed::UnitsRefitted, order.amount, order.product);
  for (const auto& paid : order.paid)
    if (config<WuQiCfg>().find(paid.id)) refitDefences(p, paid, order.product);
}

const Feature refits([] {
  // The client gets just the unit that changed, with the `completed` mark only when its time ran
  // out and not when it was cancelled.
  orderKind(TimerKind::Refit,
            {deliverUnits, [](Player& p, const Order& order, Change change) {
               p.push(ReformNotify{unitOf(p.world, order, change),
                                   change == Change::Finished ? ReformNotify::completed : 0});
             }});
  answer<ReformInfoReq>(
      [](Player& p, auto&) { return ReformInfoRsp{unitsOf(p, TimerKind::Refit)}; });
  answer<ReformReq>([](Player& p, auto& m) {
    const auto [unit, amount] = m.producerData;
    requireActive(p, BUILDING_PEPACK, unit);
    // The chip level belongs to the unit being made, and the terms are worked out from it when the
    // order is placed.
    produce(p, TimerKind::Refit, BUILDING_PEPACK, {unit, amount},
            termsOf(requiredRow<GZGCshengchanCfg>(unit), ownerOf(p), chipLevel(p, unit)));
  });
  answer<DereformReq>(
      [](Player& p, auto& m) { cancel(p, orderAt(p, TimerKind::Refit, m.buildId, m.index)); });
  answer<ReformSpeedUpReq>(
      [](Player& p, auto& m) { finishNow(p, orderAt(p, TimerKind::Refit, m.buildId, m.index)); });
});

const Feature remodels([] {
  // Unlike a refit, any change sends the whole list anew.
  orderKind(TimerKind::Remodel, {deliverUnits, [](Player& p, const Order&, Change) {
                                   p.push(RemodelInfoRsp{unitsOf(p, TimerKind::Remodel)});
                                 }});
  answer<RemodelInfoReq>(
      [](Player& p, auto&) { return RemodelInfoRsp{unitsOf(p, TimerKind::Remodel)}; });
  answer<RemodelReq>([](Player& p, auto& m) {
    requireActive(p, BUILDING_ARMS_REFIT, m.weaponId);
    // Activation is looked up under BUILDING_ARMS_REFIT, but the order stands under
    // BUILDING_PEPACK. Cancelling and finishing below must name the same building, or they won't
    // find it. Refits there stay apart by their TimerKind.
    produce(p, TimerKind::Remodel, BUILDING_PEPACK, {m.weaponId, m.amount},
            termsOf(requiredRow<WQGZCfg>(m.weaponId), ownerOf(p), chipLevel(p, m.weaponId)));
    return RemodelRsp{m.weaponId, m.amount};
  });
  answer<DeremodelReq>([](Player& p, auto& m) {
    cancel(p, orderAt(p, TimerKind::Remodel, BUILDING_PEPACK, m.index));
  });
  answer<RemodelSPeedUpReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::Remodel, BUILDING_PEPACK, m.index));
  });

  addsToUnits([](const State& role, auto&, auto& sum) {
    addRemodelSkills(sum, role.get<RemodelSkills>().levels);
  });
  answer<RemodelSkillInfoReq>([](Player& p, auto&) {
    RemodelSkillInfoRsp info;
    for (const auto& [skill, level] : p.read<RemodelSkills>().levels)
      info.skillList.push_back({skill, level});
    return info;
  });
  answer<RemodelSkillUpgradeReq>([](Player& p, auto& m) {
    // From the skill to the unit it belongs to, whose row says what plant level is needed.
    const auto& base = requiredRow<WQGZCfg>(requiredRow<WQGZskillCfg>(m.skillId).belongwuqi);
    if (buildingLevel(p, BUILDING_PEPACK) < base.lv_2) refuse(Code::NotAllowed);
    // A reference into the map, so the `++level` in the answer both stores and reports the new
    // level. At level 4, the cost of level 5 is paid and 5 is sent.
    auto& level = p.get<RemodelSkills>().levels[m.skillId];
    const auto cost = remodelSkillCost(m.skillId, level + 1);
    if (!cost) refuse(Code::AtHighestLevel);
    pay(p, *cost);
    return RemodelSkillUpgradeRsp{m.skillId, ++level};
  });
  answer<RemodelSkillResetReq>([](Player& p, auto& m) {
    const auto& variants = requiredRow<WQGZCfg>(m.weaponId).ziWuQi;
    const auto isVariant = [&](std::int32_t unit) {
      return std::ranges::count(variants, unit) > 0;
    };
    // While a variant of this weapon is being made, its skills must stay.
    if (std::ranges::any_of(unitsOf(p, TimerKind::Remodel), isVariant, &ProduceUnit::weaponId))
      refuse(Code::RemodelRuns);
    auto& levels = p.get<RemodelSkills>().levels;
    // The refund is worked out from the levels, so this has to come before they are erased.
    const auto back = remodelRefund(m.weaponId, levels);
    RemodelSkillResetRsp reset;
    for (const auto* skill : remodelSkillsOf(m.weaponId))
      if (levels.erase(skill->id) > 0) reset.skillList.push_back(skill->id);
    if (reset.skillList.empty()) refuse(Code::Impossible);
    // A variant is activated on the strength of these skills, as `checkRefitActivation` shows, so
    // without them it leaves the active list.
    std::erase_if(p.get<Armory>().active[BUILDING_ARMS_REFIT], isVariant);
    giveBack(p, back);
    return reset;
  });
});

void tellWorkshop(Player& p, const Order& order, Change change) {
  using enum DiyProductionNotify::Reason;
  // Finished and cancelled orders both leave the list. Of the others, only a new one is added; the
  // rest are changes to an entry the client already has.
  const auto why = hasEnded(change) ? Removed : change == Change::Begun ? Added : Changed;
  p.push(DiyProductionNotify{unitOf(p.world, order, change), why});
}

const Feature workshop([] {
  // Goods go to the bag by `give`, while refitted units go to the armory's stock.
  orderKind(TimerKind::Workshop, {[](Player& p, const Order& order) {
                                    give(p, order.product, order.amount);
                                    did(p, Deed::GoodsMade, order.amount, order.product);
                                  },
                                  tellWorkshop});
  answer<DiyProductionInfoReq>(
      [](Player& p, auto&) { return DiyProductionInfoRsp{unitsOf(p, TimerKind::Workshop)}; });
  answer<DiyProductionMakeReq>([](Player& p, auto& m) {
    const auto& goods = requiredRow<ZhiZGCgongnengCfg>(m.itemId);
    if (buildingLevel(p, BUILDING_WORKSHOP) < goods.lv) refuse(Code::NotAllowed);
    // No chip level enters these terms, as it does for units.
    produce(p, TimerKind::Workshop, BUILDING_WORKSHOP, {m.itemId, m.count},
            termsOf(goods, ownerOf(p)));
    return DiyProductionMakeRsp{};
  });
  answer<DiyProductionCancelReq>([](Player& p, auto& m) {
    cancel(p, orderAt(p, TimerKind::Workshop, BUILDING_WORKSHOP, m.index));
    return DiyProductionCancelRsp{};
  });
  answer<DiyProductionSpeedReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::Workshop, BUILDING_WORKSHOP, m.index));
    return DiyProductionSpeedRsp{};
  });
});

}  // namespace

void checkRefitActivation(Player& p, std::int32_t building, std::int32_t unit) {
  if (buildingLevel(p, BUILDING_PEPACK) == 0) refuse(Code::NotAllowed);
  // In the plant, activation has a price, paid here, and needs a talent. The remodel hall below
  // takes nothing and only checks levels, since its price lies in the skills.
  if (building == BUILDING_PEPACK) {
    const auto& refit = requiredRow<GZGCshengchanCfg>(unit);
    pay(p, conditionsOf(refit));
    const auto& [talent, level] = refit.jihuo_skillidlv;
    if (levelIn(p.read<Commander>().talents, talent) < level) refuse(Code::NotAllowed);
    return;
  }
  const auto& variant = requiredRow<WQGZCfg>(unit);
  // A `belongwuqi` of 0 marks a row that is no variant of another unit. Buildings other than the
  // two are refused here as well.
  if (building != BUILDING_ARMS_REFIT || variant.belongwuqi == 0) refuse(Code::Impossible);
  const auto& [skill, level] = variant.openjineng;
  if (buildingLevel(p, BUILDING_PEPACK) < variant.lv_2 ||
      levelIn(p.read<RemodelSkills>().levels, skill) < level)
    refuse(Code::NotAllowed);
}

}  // namespace server
