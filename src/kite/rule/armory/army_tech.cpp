/*
 * Keeps the rules of war-industry technology: which skills are learned, which slot holds them and
 * what they add to a unit. Two packed keys run through the code, skill * 100 + level for rows of
 * the level table and tree * 10 + slot for equipped skills. Changes to slots go through equip,
 * which keeps a skill in one place at most, and addTo combines the equipped skills with the
 * achievements that each tree's points have earned.
 */
#include "kite/rule/armory/army_tech.h"

#include "kite/rule/resource_price.h"

namespace kite {

const jungongKJCfg* techLevelRow(std::int32_t skill, std::int32_t level) {
  // Calculated in 64 bits and used only if it fits the table's 32-bit key. Skill 1203 at level 4
  // becomes 120304; a level of 100 or more would run into the keys of the next skill.
  const auto key = skill * 100LL + level;
  return key == std::int32_t(key) ? config<jungongKJCfg>().find(std::int32_t(key)) : nullptr;
}

std::int32_t ArmyTechState::levelOf(std::int32_t skill) const {
  return levels.contains(skill) ? levels.at(skill) : 0;
}

std::int32_t ArmyTechState::skillIn(std::int32_t tree, std::int32_t slot) const {
  return slots.contains(tree * 10 + slot) ? slots.at(tree * 10 + slot) : 0;
}

// Undoes the slot key: 123 is tree 12, slot 3. The first match is enough, since equip never leaves
// a skill in two slots.
std::optional<ArmyTechState::Place> ArmyTechState::placeOf(std::int32_t skill) const {
  for (const auto& [key, held] : slots)
    if (held == skill) return Place{key / 10, key % 10};
  return {};
}

void ArmyTechState::equip(std::int32_t tree, std::int32_t slot, std::int32_t skill) {
  if (!config<JG_kejishuCfg>().find(tree) || slot < 1 || slot > techSlots) return;
  // Clears both the target slot and the place where the skill stood before, so equipping a skill
  // elsewhere moves it. Whether the skill is learned or suits the tree is not checked here;
  // candidates does that.
  std::erase_if(slots,
                [&](auto& held) { return held.first == tree * 10 + slot || held.second == skill; });
  if (skill != 0) slots[tree * 10 + slot] = skill;
}

// Level 0 is judged by the row of level 1, and a prerequisite with count 0 still has to be
// learned. A skill without a row for the level fails.
bool ArmyTechState::meetsPrerequisites(std::int32_t skill, std::int32_t level) const {
  const auto* row = techLevelRow(skill, std::max(level, 1));
  return row && std::ranges::all_of(row->qianzhi_keji, [&](const ItemCount& first) {
           return levelOf(first.id) >= std::max<std::int64_t>(first.count, 1);
         });
}

bool ArmyTechState::isOpen(const JG_kejishuCfg& tree) const {
  return tree.qianzhi == 0 || levelOf(tree.qianzhi) > 0;
}

// For 120304 it asks for skill 1203 at level 4. A key ending in 00 asks for level 1, so an
// unlearned skill never passes.
bool ArmyTechState::hasReached(std::int64_t techKey) const {
  return levelOf(std::int32_t(techKey / 100)) >= std::max<std::int64_t>(techKey % 100, 1);
}

ArmyTechState::Points ArmyTechState::pointsOf(std::int32_t tree) const {
  Points points;
  const auto* row = config<JG_kejishuCfg>().find(tree);
  if (!row) return points;
  for (const auto skill : row->keji) {
    points.current += levelOf(skill);
    // The highest level is the same question for the whole skill, so it is read from its first
    // row.
    if (const auto* first = techLevelRow(skill, 1)) points.most += first->lvl_max;
  }
  return points;
}

std::vector<std::int32_t> ArmyTechState::candidates(std::int32_t tree, std::int32_t held) const {
  const auto* own = config<JG_kejishuCfg>().find(tree);
  std::vector<std::int32_t> ordered, kept;
  for (const auto& [skill, level] : levels)
    if (skill != held && !placeOf(skill)) ordered.insert(ordered.begin(), skill);
  if (held != 0) ordered.insert(ordered.begin(), held);
  std::set<std::int32_t> kinds;
  for (const auto skill : ordered) {
    const auto* row = techLevelRow(skill, levelOf(skill));
    const auto* home = row ? config<JG_kejishuCfg>().find(row->kejishu) : nullptr;
    // A skill may come from this tree or one with a lower id, as long as both share the same
    // dalei.
    if (!own || !home || home->id > tree || home->dalei != own->dalei) continue;
    // The order of the tests matters: a skill without effects must not claim its kind and push out
    // a later one that has some.
    if (!row->xiaoguo.empty() && kinds.insert(row->lei).second) kept.push_back(skill);
  }
  return kept;
}

void ArmyTechState::addTo(PropertySum& sum) const {
  if (levels.empty()) return;
  for (const auto& tree : config<JG_kejishuCfg>()) {
    // Slots count only if the tree is for this very unit. The achievements below are tested for
    // every tree, because they name their own units.
    for (std::int32_t slot = 1; slot <= techSlots && tree.wuqi == sum.unit(); ++slot) {
      const auto skill = skillIn(tree.id, slot);
      if (const auto* row = techLevelRow(skill, levelOf(skill))) sum.add(row->xiaoguo);
    }
    const auto earn = [&](std::int32_t points, auto& units, auto& bonus) {
      if (points == 0 || std::ranges::count(units, sum.unit()) == 0) return;
      if (pointsOf(tree.id).current >= points) sum.add(bonus);
    };
    earn(tree.chengjiu1, tree.mubiao1, tree.xiaoguo1);
    earn(tree.chengjiu2, tree.mubiao2, tree.xiaoguo2);
    earn(tree.chengjiu3, tree.mubiao3, tree.xiaoguo3);
  }
}

std::vector<TechAchievement> achievementsOf(const JG_kejishuCfg& tree) {
  return {{tree.chengjiu1, tree.houzhui1, tree.mubiao1, tree.xiaoguo1},
          {tree.chengjiu2, tree.houzhui2, tree.mubiao2, tree.xiaoguo2},
          {tree.chengjiu3, tree.houzhui3, tree.mubiao3, tree.xiaoguo3}};
}

// Stops at the first achievement not reached, so thresholds must ascend. With 10, 20 and 0, 25
// points give the second title and 5 points give an empty text.
std::string achievementTitle(const JG_kejishuCfg& tree, std::int32_t points) {
  std::string title;
  for (const auto& achievement : achievementsOf(tree)) {
    if (achievement.points == 0 || achievement.points > points) break;
    title = achievement.title;
  }
  return title;
}

Needs reformCost(const JG_gaizhuangCfg& recipe, std::int64_t amount) {
  Needs needs = needsOf(resourcePrice(recipe), amount);
  // One consumed unit goes into each reformed one, so the number is `amount` itself.
  if (!recipe.weapon_cost.empty())
    needs.push_back({NeedKind::Weapon, recipe.weapon_cost.front().id, amount});
  return needs;
}

}  // namespace kite
