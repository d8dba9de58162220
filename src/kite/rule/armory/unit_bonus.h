#pragma once
#include <cstdint>
#include <map>

#include "kite/rule/property_sum.h"

// What the player's possessions add to a unit. The client shows these sums and the server fights
// with them; each hands in the records that it keeps.
namespace kite {

struct ChipSkill;

struct OfficerView;
struct Role;

constexpr std::int32_t hpProperty = 135, attackProperty = 136;

void addRank(PropertySum& sum, const Role& role);
void addProsperity(PropertySum& sum, const Role& role);
void addFashion(PropertySum& sum, std::int32_t fashionId);
void addChipSkill(PropertySum& sum, const ChipSkill& skill);
void addBuffBonus(PropertySum& sum, std::int32_t buffId);
void addTalents(PropertySum& sum, const std::map<std::int32_t, std::int32_t>& levels);

// Officers who look after the base strengthen all units, the others only the troop that they lead.
enum class Leads : bool { No, Yes };
void addOfficer(PropertySum& sum, const OfficerView& officer, Leads leads);

}  // namespace kite
