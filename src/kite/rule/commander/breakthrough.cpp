/*
 * Works out what awaits a player at the highest level: how much experience is still of use, when
 * chains of tasks open, and what future technology gives. The player's state comes from the
 * caller, as a Role or as a function that tells the level of a technology; everything else comes
 * from config tables, partly through static indexes. loadRateOf sums techRate over the
 * technologies of one kind that serve the unit.
 */
#include "kite/rule/commander/breakthrough.h"

#include <algorithm>

#include "kite/config/bag/item.h"
#include "kite/config/commander/skill.h"
#include "kite/config/table_index.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"

namespace kite {

bool isAtTheTop(const Role& role) {
  return role.dengJi >= MaxLv && role.jingYan >= role.jingYanMax;
}

// Adds the rest of the current level to the whole of each higher one. If every level takes 100, a
// player at level 3 of 5 who holds 40 lacks 60 + 100 + 100 = 260. A surplus at the top counts as
// 0, not as a negative amount.
static std::int64_t experienceToTheTop(const Role& role) {
  const auto* highest = config<ShengJiCfg>().last();
  auto level = levelOf(role);
  auto missing = upLevelCfg(level).jingYan - role.jingYan;
  while (highest && ++level <= highest->id) missing += upLevelCfg(level).jingYan;
  return std::max<std::int64_t>(0, missing);
}

std::int64_t usefulCount(const Role& role, std::int32_t itemId, std::int64_t count) {
  const auto* package = config<DaoJlibaoCfg>().find(itemId);
  if (!package || package->item_list.empty()) return count;
  // Only the first item of a package decides; if that is not experience, any number is of use.
  const auto& held = package->item_list.front();
  if (held.id != GameDef::ITEM_EXPERIENCE) return count;
  return std::min(count, perStarted(experienceToTheTop(role), held.count));
}

bool isChainOpen(Chain chain, const Role& role) {
  const auto* row = config<TupoOpenCfg>().find(std::int32_t(chain));
  // At a SilingDengJi of 0 the player also has to be at the top; above 0, openlv alone decides.
  return row && role.SilingDengJi >= row->openlv && (role.SilingDengJi > 0 || isAtTheTop(role));
}

const std::vector<const TupoTaskCfg*>& tasksOf(Chain chain) {
  static TableIndex<TupoTaskCfg> tasks{{.group = &TupoTaskCfg::type, .order = &TupoTaskCfg::num}};
  return tasks[std::int32_t(chain)];
}

const TupoTaskCfg* firstTask(Chain chain) {
  const auto& rows = tasksOf(chain);
  return rows.empty() ? nullptr : rows.front();
}

const Act_RenWuCfg* deedOf(std::int32_t taskId) {
  const auto* task = config<TupoTaskCfg>().find(taskId);
  return task ? config<Act_RenWuCfg>().find(task->taskid) : nullptr;
}

const std::vector<const FutureTecShowCfg*>& futureTechs(FutureKind kind) {
  static TableIndex<FutureTecShowCfg> techs{{.group = &FutureTecShowCfg::skill_kind}};
  return techs[std::int32_t(kind)];
}

std::vector<const FutureTecShowCfg*> futureTechs(FutureKind kind, std::int32_t layer) {
  // auto drops the reference and copies the list, so the erasing leaves the shared index whole.
  auto techs = futureTechs(kind);
  std::erase_if(techs, [=](auto* tech) { return tech->cengji != layer; });
  return techs;
}

const std::vector<const FutureTecLevelCfg*>& futureTechLevels(std::int32_t tech) {
  static TableIndex<FutureTecLevelCfg> levels{
      {.group = &FutureTecLevelCfg::skill, .order = &FutureTecLevelCfg::lv}};
  return levels[tech];
}

bool isFutureTechOpen(std::int32_t tech, const TechLevel& levelOf) {
  const auto* row = config<FutureTecShowCfg>().find(tech);
  // Each entry pairs a technology with the level it has to reach. An empty list passes, so a
  // technology without predecessors is open at once.
  return row && std::ranges::all_of(row->exskillid, [&](const auto& first) {
           return levelOf(first.id) >= first.count;
         });
}

std::int64_t techRate(std::int32_t tech, TechEffect effect, const TechLevel& levelOf) {
  const auto* skill = config<SkillCfg>().find(tech);
  if (!skill) return 0;
  const auto first = std::ranges::find(skill->xiaoguo, std::int32_t(effect), &ItemCount::id);
  // The count is the gain of one level: 150 at level 4 gives 600, which is 6 percent. If an effect
  // is listed twice, only its first entry counts.
  return first == skill->xiaoguo.end() ? 0 : first->count * levelOf(tech);
}

// Unlike a talent, a technology that names no unit serves none.
std::int64_t loadRateOf(std::int32_t unit, const TechLevel& levelOf) {
  std::int64_t rate = 0;
  for (const auto* tech : futureTechs(FutureKind::Materials)) {
    const auto* skill = config<SkillCfg>().find(tech->id);
    // The rates of several technologies are added, not multiplied with each other.
    if (skill && std::ranges::count(skill->wuqi_xianzhi2, unit) > 0)
      rate += techRate(tech->id, TechEffect::Load, levelOf);
  }
  return rate;
}

}  // namespace kite
