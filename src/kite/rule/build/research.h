#pragma once
#include "kite/config/build/research.h"
#include "kite/rule/need.h"
#include "kite/rule/property_sum.h"

// What research takes and gives.
namespace kite {

struct Role;

inline constexpr std::int32_t experienceTech = 63000016;
inline constexpr std::int32_t ammoTech = 63000026;  // how fast ammunition is made
inline constexpr std::int32_t missionsPerDay = 2;

using ResearchLevels = std::function<std::int32_t(std::int32_t tech)>;

bool isTechnology(std::int32_t id);  // of the lab, or a future one
const YJSjinengxiaohaoCfg* techCost(std::int32_t tech, std::int32_t level);
// The conditions and price of a level. The discount, in 1/10000, lowers the resources of the
// technologies that it applies to.
Needs techNeeds(std::int32_t tech, std::int32_t level, std::int64_t discount);
std::int64_t researchPlaces(const Role& role);

struct ResearchSpeed {
  std::int32_t labLevel = 0;
  std::int32_t scientist = 0;  // the highest that is active
  std::int64_t activity = 0;   // in 1/10000
};
std::int64_t researchTime(std::int64_t time, std::int32_t level, const Role& role,
                          const ResearchSpeed& speed);

// The property and value that a technology gives at a level. Of several effects the last counts.
ItemCount techEffect(std::int32_t tech, std::int32_t level);
void addResearch(PropertySum& sum, const ResearchLevels& levelOf);

}  // namespace kite
