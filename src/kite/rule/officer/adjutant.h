#pragma once
#include "kite/config/officer/adjutant.h"
#include "kite/message/officer/officer.h"
#include "kite/rule/need.h"

// What adjutants give and cost.
namespace kite {

constexpr std::int32_t adjutantSlots = 2;
constexpr std::int32_t adjutantsToCompose = 6;
constexpr std::int32_t bestAdjutantQuality = 4;

// The quality from which an officer has this slot.
constexpr std::int32_t adjutantSlotQuality(std::int32_t slot) { return slot == 1 ? 3 : 5; }

// The bag position of the adjutant in a slot; 0: none.
std::int32_t adjutantIn(const GeneralInfo& officer, std::int32_t slot);
void putAdjutant(GeneralInfo& officer, std::int32_t slot, std::int32_t pos);
bool wearsAdjutant(const GeneralInfo& officer, std::int32_t pos);

// {property, value} at a level. Level 0 stands for the kind and shows the first.
std::vector<ItemCount> adjutantProperties(const FuguanCfg& adjutant, std::int32_t level);
bool adjutantSkillWorks(const FuguanCfg& adjutant, std::int32_t officerId);
// Properties and skill together, as they count under this officer.
std::vector<ItemCount> adjutantBonuses(const ItemData& adjutant, std::int32_t officerId);

// None at the highest level.
std::optional<Needs> adjutantUpgradePrice(const ItemData& adjutant);
Needs composePrice(std::int32_t quality);

}  // namespace kite
