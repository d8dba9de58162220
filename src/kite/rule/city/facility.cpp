/*
 * Looks up what the facilities of a city cost and allow, by level, in a config table for each
 * kind. A missing row is no error: it gives no price, a limit, seat count or experience of 0, or
 * blank common settings. hasFacility looks at the city's style and grade, not at levels.
 */
#include "kite/rule/city/facility.h"

namespace kite {
namespace {

template <class Level>
std::optional<std::vector<ItemCount>> costIn(std::int32_t level) {
  const auto* row = config<Level>().find(level);
  return row ? std::optional(row->cost) : std::nullopt;
}

}  // namespace

const CityEpCommonCfg& cityEpCommon() {
  // Static, because the function returns a reference that has to outlive the call.
  static const CityEpCommonCfg blank;
  const auto* row = config<CityEpCommonCfg>().find(1);
  return row ? *row : blank;
}

bool hasFacility(const ChengShiCfg& city, std::int32_t facility) {
  // Grades count downwards from 1, the capital's, so grades 1 and 2 pass the pub test and 3 fails.
  return hasStyle(city.id, ZhuChengShuXingCfg::Center) && config<CityEpFcltyCfg>().find(facility) &&
         (facility != FacilityPub || city.jibie <= lowestPubGrade);
}

std::optional<std::vector<ItemCount>> facilityCost(std::int32_t facility, std::int32_t level) {
  switch (facility) {
    case FacilityHall:
      return costIn<CityEpHallCfg>(level);
    case FacilitySecurity:
      return costIn<CityEpSecurityCfg>(level);
    case FacilityTax:
      return costIn<CityEpTaxCfg>(level);
    case FacilityPub:
      return costIn<CityEpPubCfg>(level);
    default:
      // FacilityDefense has no case of its own and is priced here, as is any other number.
      return costIn<CityEpBarbackCfg>(level);
  }
}

std::int32_t facilityLimit(std::int32_t hallLevel) {
  const auto* hall = config<CityEpHallCfg>().find(hallLevel);
  return hall ? hall->fcltymax : 0;
}

std::int32_t pubSeats(const ChengShiCfg& city, std::int32_t level) {
  const auto* pub = config<CityEpPubCfg>().find(level);
  return pub ? entryFor(pub->num, city.jibie) : 0;
}

std::int64_t pubExperience(const ChengShiCfg& city, std::int32_t level) {
  const auto* pub = config<CityEpPubCfg>().find(level);
  return pub ? entryFor(pub->expa, city.jibie) : 0;
}

}  // namespace kite
