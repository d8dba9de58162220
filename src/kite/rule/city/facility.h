#pragma once
#include <optional>

#include "kite/config/city/facility.h"
#include "kite/rule/city/city.h"

// The facilities of a city, and its pub.
namespace kite {

enum CityFacility : std::int32_t {
  FacilityHall = 1,
  FacilitySecurity,
  FacilityTax,
  FacilityPub,
  FacilityDefense
};
inline constexpr std::int32_t pubCityIds[] = {310101, 320101, 320201};
inline constexpr std::int32_t lowestPubGrade = 2;

const CityEpCommonCfg& cityEpCommon();
// Only the center cities of the world map have facilities, and only the great ones a pub.
bool hasFacility(const ChengShiCfg& city, std::int32_t facility);
// The price of reaching a level; none if there is no such level.
std::optional<std::vector<ItemCount>> facilityCost(std::int32_t facility, std::int32_t level);
std::int32_t facilityLimit(std::int32_t hallLevel);  // of the other facilities

std::int32_t pubSeats(const ChengShiCfg& city, std::int32_t level);
std::int64_t pubExperience(const ChengShiCfg& city, std::int32_t level);  // a minute

}  // namespace kite
