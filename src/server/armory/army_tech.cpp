/*
 * Lets the player raise skills in technology trees, put them into slots and turn units into others
 * by recipe. ArmyTechState holds the levels and slots, and it also adds the resulting bonuses to
 * units. Requests are checked and charged before they change anything, and a reset returns a share
 * of what the levels cost.
 */
#include "kite/message/armory/army_tech.h"

#include "kite/message/build/build.h"
#include "kite/message/build/research.h"
#include "kite/rule/armory/army_tech.h"
#include "kite/rule/common.h"
#include "kite/rule/item_sum.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/command.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/troop/formations.h"

namespace server {
namespace {

constexpr std::int64_t largestReform = 1'000'000;

// Lists every tree, even one without progress, but within it only skills above level 0 and filled
// slots, which count from 1.
WarIndustryInfoRsp infoOf(const ArmyTechState& own) {
  WarIndustryInfoRsp info;
  for (const auto& tree : config<JG_kejishuCfg>()) {
    WarIndustryTech record{.id = tree.id, .positionAmount = tree.zb_num};
    for (const auto skill : tree.keji)
      if (own.levelOf(skill) > 0) record.techList.push_back({skill, own.levelOf(skill)});
    for (std::int32_t slot = 1; slot <= techSlots; ++slot)
      if (const auto skill = own.skillIn(tree.id, slot)) record.techOnList.push_back({slot, skill});
    info.infoList.push_back(std::move(record));
  }
  return info;
}

const Feature armyTech([] {
  addsToUnits([](const State& role, auto&, auto& sum) { role.get<ArmyTechState>().addTo(sum); });
  answer<WarIndustryInfoReq>([](Player& p, auto&) { return infoOf(p.read<ArmyTechState>()); });
  // The row of the next level decides: without one the skill counts as being at its top, otherwise
  // its tree must be open and the prerequisites met. The new level is stored while the reply is
  // built, after the payment, so a refusal changes nothing.
  answer<WarIndustryTechUpgradeReq>([](Player& p, auto& m) {
    auto& own = p.get<ArmyTechState>();
    const auto level = own.levelOf(m.techId) + 1;
    const auto* row = techLevelRow(m.techId, level);
    if (!row) refuse(Code::AtHighestLevel);
    if (buildingLevel(p, Lab) == 0 || !own.isOpen(requiredRow<JG_kejishuCfg>(row->kejishu)) ||
        !own.meetsPrerequisites(m.techId, level))
      refuse(Code::NotAllowed);
    pay(p, needsOf(row->xiaohao));
    did(p, Deed::ArmyTechRaised, 1, m.techId);
    return WarIndustryTechUpgradeRsp{{m.techId, own.levels[m.techId] = level}};
  });
  answer<WarIndustryTechOnOffReq>([](Player& p, auto& m) {
    auto& own = p.get<ArmyTechState>();
    if (m.position < 1 || m.position > requiredRow<JG_kejishuCfg>(m.category).zb_num)
      refuse(Code::Impossible);
    const auto offered = own.candidates(m.category, own.skillIn(m.category, m.position));
    // A skill id of 0 skips the check against the candidates and goes to equip() as it is.
    if (m.techId != 0 && std::ranges::count(offered, m.techId) == 0) refuse(Code::Impossible);
    own.equip(m.category, m.position, m.techId);
    return WarIndustryTechOnOffRsp{m.position, m.techId, m.category};
  });
  answer<WarIndustryReformReq>([](Player& p, auto& m) {
    const auto& recipe = requiredRow<JG_gaizhuangCfg>(m.id);
    // The amount is bounded before it multiplies the recipe's counts. With 2 old units in the
    // recipe, an amount of 5 passes 10 of them to refitDefences().
    if (m.amount < 1 || m.amount > largestReform) refuse(Code::Impossible);
    if (!p.read<ArmyTechState>().hasReached(recipe.keji)) refuse(Code::NotAllowed);
    pay(p, reformCost(recipe, m.amount));
    give(p, recipe.weapon_id, m.amount);
    did(p, Deed::UnitsRefitted, m.amount, recipe.weapon_id);
    for (const auto& [old, count] : recipe.weapon_cost)
      refitDefences(p, {old, count * m.amount}, recipe.weapon_id);
    return WarIndustryReformRsp{m.id};
  });
  command("setArmyTech", [](Player& p, const Words& words) {
    if (!techLevelRow(words.number(0), words.number(1))) refuse(Code::Impossible);
    p.get<ArmyTechState>().levels[words.number(0)] = words.number(1);
    p.push(infoOf(p.read<ArmyTechState>()));
  });
  answer<WarIndustryDataResetReq>([](Player& p, auto&) {
    std::vector<ItemCount> paid;
    // The whole state returns to its default, slots included, while the loop reads the old levels.
    // A skill at level 3 adds up the prices of levels 1, 2 and 3, and the refund is a share of the
    // total.
    for (const auto& [skill, reached] : std::exchange(p.get<ArmyTechState>(), {}).levels)
      for (std::int32_t level = 1; level <= reached; ++level)
        if (const auto* row = techLevelRow(skill, level)) addItems(paid, row->xiaohao);
    giveBack(p, refund(paid, commonCfg("army_tech_reset_refund")));
    return WarIndustryDataResetRsp{};
  });
});

}  // namespace
}  // namespace server
