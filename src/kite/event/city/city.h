#pragma once
#include <cstdint>

// The screens of the city war, and what it asks other features.
namespace kite {

// The overview maps.
struct CityWarMapMod {};
struct KuafCityWarMapMod {};

// The pop-ups of a city on a map.
struct CityInfoMod {
  std::int32_t cityId = 0;
};
struct BranchCityInfoMod {
  std::int32_t cityId = 0;
};
struct CityOperationMod {
  std::int32_t cityId = 0;
};
struct CityWarOperInfoMod {
  std::int32_t cityId = 0;
};
struct FactoryInfoMod {
  std::int32_t cityId = 0;
};
struct CityDefendMod {
  std::int32_t cityId = 0;
};
struct CityWarGarrisonMod {
  std::int32_t pos = 0;
};
struct CityWarProPertyMod {
  std::int32_t cityId = 0;
  std::int32_t war = 0;  // 1: it offers the bookmark and sharing
};

// The cities of the corps, and their offices.
struct TeamCityMod {
  std::int32_t index = 0, subIndex = 0;
};
struct KuaFuCityMod {
  std::int32_t index = 0;
};
struct ControlChoiceCityMod {};
struct CityPropertyAlert {
  std::int32_t cityId = 0;
};
struct CityFanRongRepairAlert {
  std::int32_t cityId = 0;
};
struct CityCollectBonusAlert {};
struct CityOfficeMod {
  std::int32_t ofId = 0;
};
struct JobSettingMod {};

// Ranks, rewards and help.
struct CityBattleRewardMod {
  std::int32_t mapType = 0, index = 0;
};
struct CityDetailMod {
  std::int32_t index = 0;
};
struct CityWarGraphicMod {};
struct KuaFuCityWarRankGiftMod {
  std::int32_t mapType = 0, index = 0;
};
struct KuaFuCityRewardsAlert {
  std::int32_t mapType = 0;
};

// Facilities and pubs.
struct CityExpandBuildMod {
  std::int32_t cityId = 0;
};
struct CityEpBuildingInfoMod {
  std::int32_t cityId = 0, id = 0;
};
struct CityEpLevelUpMod {
  std::int32_t cityId = 0, id = 0;
};
struct CityEpDefendMod {
  std::int32_t cityId = 0;
};
struct CityPubSelectMod {};
struct CityPubMod {
  std::int32_t cityId = 0;
};
struct CityPubMenuMod {
  std::int32_t cityId = 0;
};

namespace EventName {

// Question to the capital war.
struct CAPITAL_WAR_FACTS {
  bool isRunning = false;
  std::int64_t defenderId = 0;  // a corps; all others attack
};

}  // namespace EventName
}  // namespace kite
