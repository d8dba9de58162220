#pragma once
#include "kite/config/build/research.h"
#include "kite/message/build/timer.h"
#include "kite/message/role/role.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/property_sum.h"

// What refits, remodels and the workshop's goods take.
namespace kite {

namespace GameDef {
constexpr std::int32_t BUILDING_PEPACK = 104;
constexpr std::int32_t BUILDING_WORKSHOP = 112;
// The remodel hall is a wing of the refit plant. This id only names its list of activations.
constexpr std::int32_t BUILDING_ARMS_REFIT = 116;
}  // namespace GameDef

using RemodelLevels = std::map<std::int32_t, std::int32_t>;  // by skill

// The levels that open a refit. Its talent is checked apart, because talents are no Need.
Needs conditionsOf(const GZGCshengchanCfg& refit);
// The modification chip that serves a unit: a remodeled variant uses that of its base unit.
std::int32_t chipOfUnit(std::int32_t unit);

OrderTerms termsOf(const GZGCshengchanCfg& refit, const Owner& owner, std::int32_t chipLevel);
OrderTerms termsOf(const WQGZCfg& variant, const Owner& owner, std::int32_t chipLevel);
OrderTerms termsOf(const ZhiZGCgongnengCfg& goods, const Owner& owner);
// How many orders the queue of a factory, the refit plant or the workshop takes.
std::int64_t queuePlaces(TimerKind kind, const Role& role);

const std::vector<const WQGZskillCfg*>& remodelSkillsOf(std::int32_t unit);
// The price of reaching a level; none beyond the highest.
std::optional<Needs> remodelSkillCost(std::int32_t skill, std::int32_t level);
std::vector<ItemCount> remodelRefund(std::int32_t unit, const RemodelLevels& levels);
// If two skills raise the same property, the later one counts.
void addRemodelSkills(PropertySum& sum, const RemodelLevels& levels);

}  // namespace kite
