#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include <functional>
#include "engine/node.h"
#include "kite/config/commander/commander.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/message/commander/commander.h"

namespace kite {

// A skill of the commander with its level; gray while it has none.
engine::NodeRef skillIcon(const ChipSkill& skill, float side);
engine::NodeRef skillIcon(std::int32_t skillId, float side);  // as the player has it
// What the skill gives at a level, or what it is about while there is none.
std::string skillText(std::int32_t skillId, std::int32_t level);
// Leads to what the skill needs next: chips, or a level.
void openSkill(std::int32_t skillId);
std::int32_t skillSection(std::int32_t skillId);  // of ChipSkillListCfg; 0: it is in none
std::string auraText(const GuangHuanCfg& aura);   // with what the energy cards of its unit add
std::int32_t auraMenuOf(std::int32_t unitKind);   // as SkillChipMod counts them
const char* unitKindName(std::int32_t unitKind);  // text key; empty for what is no unit type
// What all four chips of a skill unlock besides the skill; nothing if that is all.
engine::NodeRef unlockIcon(const XinPianSkillCfg& chips, float side);
bool isMandatoryGuide();

// For skills that are used: their buff while it runs, and how long it and the cooldown last.
const PlayerBuff* runningBuff(std::int32_t skillId);
void useSkill(std::int32_t skillId);
std::string skillDurations(std::int32_t skillId, std::int32_t level);
// The time until the skill is ready again; nothing if it is.
engine::NodeRef cooldownBar(std::int32_t skillId, std::function<void()> ready);

template <class Mod>
void refreshScreen() {
  if (auto* screen = the<ModuleManager>().getModule(typeName<Mod>())) screen->refresh();
}

// What remodeling costs once a modification chip makes it instant; empty where it does not.
std::string instantRemodeling(std::int32_t chip, std::int32_t level);
// Counts down what is left of a buff, unless it is paused.
engine::NodeRef buffTime(const PlayerBuff& buff);
// Name and time of the buffs of these coverage types; dormant are those that the player lacks.
enum class Dormant : std::uint8_t { Hidden, Shown };
std::vector<engine::NodeRef> buffPills(const std::vector<std::int32_t>& types,
                                       Dormant dormant = Dormant::Hidden);

}  // namespace kite
