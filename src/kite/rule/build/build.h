#pragma once
#include "kite/config/build/build.h"
#include "kite/message/records.h"
#include "kite/rule/need.h"

// What the steps of buildings take.
namespace kite {

struct Role;

inline constexpr std::int32_t MaxLv = 80;  // of buildings without a breakthrough, and of players

enum BuildType : std::int32_t {
  ControlCentreType = 1,
  IronMine = 7,
  CopperMine,
  OilWell,
  GemMine,
  SiliconMine,
  EmptyLot = 15,
  Harbour = 29,
  AmmoPlant = 37,
};
inline bool isMine(std::int32_t type) { return type >= IronMine && type <= SiliconMine; }

enum BreakThrough : std::int32_t { None, Running, Done };  // BuildingRecord::isTuPo

// One step of a building: that to its level `lv`, or its breakthrough.
struct BuildStep {
  std::int32_t lv = 0;
  std::int64_t time = 0;       // seconds
  std::int64_t free_time = 0;  // finishing costs nothing within so many of the last ones
  std::int32_t speed = 0;      // of production from then on, added in 1/10000
  Needs needs;
  std::string des;                // text key; empty: that of the type
  std::vector<ItemCount> stores;  // resources, and how much of each
};

// The steps of a building type; there is none beyond its last level.
std::optional<BuildStep> buildStep(std::int32_t type, std::int32_t lv);
std::optional<BuildStep> breakThroughStep(std::int32_t type);
// The next step of a building, which may be its breakthrough.
std::optional<BuildStep> nextStep(const BuildingRecord& building);
// Seconds at the end of the next step within which finishing it is free.
std::int64_t freeSeconds(const BuildingRecord& building, std::int64_t vip);
// Whether only a breakthrough leads beyond the building's level.
bool awaitsBreakThrough(const BuildingRecord& building);
// Whether the building takes a place in the building queue, also when its time is over.
bool isBusy(const BuildingRecord& building);
// Whether one of the builders is idle, or will be within so many seconds.
bool isBuilderFree(const std::vector<BuildingRecord>& buildings, std::int64_t builders,
                   double within = 0);
bool lacksControlCentre(const Needs& missing);
// Whether the building could go up a level, given the resources.
bool isUpgradable(const BuildingRecord& building, const Owner& owner);
// What a mine brings in an hour, with the owner's research on its resource.
std::int64_t hourlyYield(const JianZhuShengJiCfg& mine, std::int32_t lv, const Owner& owner);
// Up to how much of a resource mines deliver: what warehouse and depot hold together.
std::int64_t storageCap(std::int32_t resource, const Owner& owner);
// Small bases hold few mines of one kind.
bool mineAllowed(std::int32_t controlCentre, int owned);
// Gold for one more builder; none when the player's VIP level allows no more.
std::optional<std::int64_t> queuePrice(const Role& role);

}  // namespace kite
