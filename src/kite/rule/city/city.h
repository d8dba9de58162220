#pragma once
#include <optional>

#include "kite/config/city/city.h"
#include "kite/config/table.h"
#include "kite/rule/world/tile_map.h"

// What cities yield and cost, as client and server work it out.
namespace kite {

namespace GameDef {
constexpr std::int32_t MOD_REWARDS_CITY_BATTLE_ID = 151, MOD_REWARDS_KFCITY_BATTLE_ID = 152;
constexpr std::int32_t MOD_CITYWAR = 97;  // the window whose red dot counts the tax that waits
}  // namespace GameDef

inline constexpr std::int32_t cityWarEvent = 151, crossCityWarEvent = 152;  // in CalendarCfg
inline constexpr std::int32_t cityWarLevel = 20;  // required for an attack
inline constexpr std::int32_t cityRepairsPerDay = 3, unlimitedCityRepair = 4;
inline constexpr std::int32_t capitalGrade = 1;
inline constexpr std::size_t longestNationMail = 30;  // characters
// The five resources and the sixth output of a center city.
inline constexpr std::int32_t cityOutputIds[] = {20000002, 20000003, 20000004,
                                                 20000005, 20000006, 24000023};

// The kind of energy that the wars of a map need; kind 0 is the ordinary one.
constexpr std::int32_t cityEnergyKind(std::int32_t mapId) { return mapId + 1; }

constexpr std::int32_t cityRewardId(std::int32_t mapId) {
  return mapId == WorldMap ? GameDef::MOD_REWARDS_CITY_BATTLE_ID
                           : GameDef::MOD_REWARDS_KFCITY_BATTLE_ID;
}
const ZhuChengShuXingCfg* getCityShuXingCfg(std::int32_t cityId);
bool hasStyle(std::int32_t cityId, ZhuChengShuXingCfg::Style style);
std::int32_t tileOf(const ChengShiCfg& city);
const ChengShiCfg* cityOnTile(std::int32_t mapId, std::int32_t pos);
// The capital can't be attacked on the first day of a server.
bool isCityClosed(const ChengShiCfg& city, std::int32_t openDays);

// The entry of a list that goes by grade, level or edition; the last one for any other number.
template <class Entry>
Entry entryFor(const std::vector<Entry>& entries, std::int32_t number) {
  if (entries.empty()) return {};
  return number >= 1 && number <= std::ssize(entries) ? entries[std::size_t(number - 1)]
                                                      : entries.back();
}

// The share of its output that a city yields at this prosperity, in 1/10000.
std::int32_t getCityShuaiJian(std::int64_t cur, std::int64_t max);
// An hour's output at full prosperity, with a tax office of this level.
std::vector<ItemCount> cityOutput(const ChengShiCfg& city, std::int32_t taxLevel = 0);
std::vector<ItemCount> scaledItems(std::vector<ItemCount> items, std::int64_t rate);
// None while the tax can be collected; otherwise the hour at which it can be next.
std::optional<std::int32_t> nextTaxHour(std::int32_t cityId, std::int32_t hour);

std::int64_t repairedPoints(const CsFanRongduCfg& option, std::int64_t frMax);
ItemCount cityRepairCost(const CsFanRongduCfg& option, std::int64_t frMax);

std::int32_t getPresidentId(std::int32_t mapId = WorldMap);
// In a factory city the percentages grow with its capacity level.
std::vector<ItemCount> officeProperties(const ChengShiGuanZhiCfg& office, std::int32_t capacity);
std::vector<ItemCount> branchProperties(const ChengShiCfg& city);
std::int32_t branchSpeed(const ChengShiCfg& city);  // of marches, in percent

enum class CityPrize : bool { Members, Leader };
std::vector<ItemCount> cityPrize(std::int32_t cityId, CityPrize whose, std::int32_t edition);
std::vector<ItemCount> getPaiHangJiangLiCfg(std::int32_t mapId, std::int32_t rank,
                                            std::int32_t edition);

}  // namespace kite
