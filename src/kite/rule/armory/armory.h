#pragma once
#include "kite/config/armory/armory.h"
#include "kite/message/records.h"
#include "kite/rule/need.h"

// What making units and ammunition takes.
namespace kite {

// The factories, in the order of the unit types that they make.
inline constexpr std::int32_t factoryIds[] = {102, 103, 117, 118};
inline constexpr std::int32_t ammoFactoryId = 115;
int factoryKind(std::int32_t buildId);  // from 1; 0: no factory

// Whether a factory makes a unit: its conditions are not met, it can be activated, it can be
// ordered.
enum class Activation : std::uint8_t { Locked, Unlocked, Active };

enum OrderStatus : std::int32_t { Waiting, InProduction, Finished };
inline bool isOver(const ProduceUnit& order) { return order.status > InProduction; }

// What a building's level adds to the speed of its work, in 1/10000.
std::int64_t buildingSpeed(std::int32_t factory, const Owner& owner);
// Orders that each factory takes.
std::int64_t orderPlaces(std::int64_t shengChanDL, std::int64_t vip);
// Units that one order may hold.
std::int64_t batchCap(std::int64_t playerLevel);

// What it takes before a factory can make the unit at all.
Needs conditionsOf(const WuQiCfg& weapon);

// The terms on which a player can order something. Rates are in 1/10000.
struct OrderTerms {
  std::int64_t cap = 0;                  // pieces in one order
  std::vector<ItemCount> price;          // of a piece
  std::vector<std::int64_t> goldPrices;  // of 1000 of each of those; none: gold buys nothing
  std::int64_t time = 0;                 // seconds for it
  std::int64_t discount = 0, speed = 0;

  Needs costOf(std::int64_t amount) const;
  std::int64_t timeOf(std::int64_t amount) const;
  std::int64_t affordable(const Owner& owner) const;  // within the cap
  // The gold that buys what is short, and all that is paid then.
  std::int64_t goldFor(std::int64_t amount, const Owner& owner) const;
  Needs costWithGold(std::int64_t amount, const Owner& owner) const;
};
inline constexpr std::int32_t ADD_WEAPON_COUNT = 6;  // the talent that makes orders of units larger
OrderTerms termsOf(const WuQiCfg& weapon, const Owner& owner, std::int32_t talentLevel);
OrderTerms termsOf(const DanYaoCfg& ammo, const Owner& owner);

}  // namespace kite
