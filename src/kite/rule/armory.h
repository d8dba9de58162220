#pragma once
#include "kite/config/armory.h"
#include "kite/message/records.h"
#include "kite/rule/need.h"

// What making units and ammunition takes.
namespace kite {

// By the kind of units that they make.
inline constexpr std::int32_t factoryIds[] = {102, 103, 117, 118};
inline constexpr std::int32_t ammoFactoryId = 115;
int factoryKind(std::int32_t buildId);  // from 1; 0: no factory

enum OrderStatus : std::int32_t { Waiting, InProduction, Finished };
inline bool isOver(const ProduceUnit& order) { return order.status > InProduction; }

// Orders that each factory takes.
std::int64_t orderPlaces(std::int64_t shengChanDL, std::int64_t vip);
// Units that one order may hold.
std::int64_t batchCap(std::int64_t playerLevel);

// What it takes before a factory can make the unit at all.
Needs conditionsOf(const WuQiCfg& weapon);
// Seconds for a piece, in a building of that type and level.
std::int64_t pieceTime(std::int64_t time, std::int32_t buildType, std::int32_t buildLevel);

}  // namespace kite
