#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/world/map.h"
#include "kite/message/role/role.h"
#include "kite/message/troop/formation.h"

// What scouting, gathering and attacks on the maps cost and bring.
namespace kite {

namespace GameDef {
inline constexpr std::int32_t ITEM_MIGRATE = 71200001, ITEM_MIGRATE_CRS = 71200002;
// How much faster one, two and three members of a corps gather together, in percent.
inline constexpr std::int32_t GATHER_SPEED_RATE[] = {0, 20, 50};
}  // namespace GameDef

inline constexpr std::size_t mostGatherers = std::size(GameDef::GATHER_SPEED_RATE);
inline constexpr std::int64_t relocationGold = 98;
inline constexpr std::int64_t garrisonSlotLevel = 25;
inline constexpr int marchSpeedVip = 10;  // the function of VIP levels

// How many troops can march at once. The garrison slot comes on top.
std::int64_t marchPlaces(const Role& role);

// Rows of SunBingLvCfg.
enum LossRow : std::int32_t {
  MapLosses = 2,
  PirateLosses = 4,
  CityLosses = 8,
  NoMansLandLosses,
  MonsterLosses,
  ConvoyLosses,
  WarlordLosses,
  DrillLosses,
  RobberLosses,
  RobberBoxLosses,
  ManorLosses = 17,
  SafeMineLosses,
};
// For a march of this kind on a target in this zone.
LossRow lossRowOf(std::int32_t kind, std::int32_t mapId, std::int32_t wzzd);
std::int32_t lossRate(LossRow row);  // of the fallen units that are lost for good, in 1/10000

std::int64_t scoutPrice(std::int32_t level);  // in gems
std::string scoutKey(std::int64_t time);      // what ScoutReq carries
std::int64_t marchSpeedUpPrice(double secondsLeft);

std::int32_t resourceOf(const KuangDianCfg& mine);  // its item
std::vector<WeaponUnit> guardsOf(const KuangDianCfg& mine);
// The level of mines and pirates that are a fair match for a player of this level.
std::int32_t fairMineLevel(std::int64_t playerLevel);
std::int32_t gatherBonus(std::int64_t gatherers);  // in percent

std::int64_t raidExperience(std::int64_t ownLevel, std::int32_t targetLevel);
std::int32_t getPirateRate(std::int32_t attackers);
std::int32_t baseSizeOf(std::int32_t prosperityLevel);
// The InviteType of a TroopType; 0: nobody can be invited to it.
std::int32_t getInviteType(std::int32_t kind);

}  // namespace kite
