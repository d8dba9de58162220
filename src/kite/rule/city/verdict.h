#pragma once
#include "kite/message/city/city_war.h"
#include "kite/rule/city/city.h"

// What the fight button of a city's pop-up does.
namespace kite {

enum class CityPopup : std::uint8_t { Peace, Branch, Operations, War, Factory };
enum class CityVerdict : std::uint8_t {
  Unheld,  // it can be attacked only in a war
  Garrison,
  Protected,
  NeutralProtected,
  War,
  Attack,  // a raid between two wars
  Barred
};

inline bool isFoughtOver(const MapCityInfo& tile) {
  return tile.status == TileRising || tile.status == TileFalling;
}
CityVerdict cityVerdict(CityPopup popup, const ChengShiCfg& city, const MapCityInfo& tile,
                        std::int64_t ownCorps);

}  // namespace kite
