#pragma once
#include "kite/rule/activity/recharge/tiers.h"

namespace kite::activity {

// The first offers among the activity's parts.
const Offers& offersOf(const ActivityState& state);

// The gold that coupons take off the price of the coupon pack. Its first row holds the coupons.
std::int64_t couponDeduction(const ActivityState& state);

// Packs that are bought level by level have the key 10 × series + level.
inline constexpr std::int32_t keysOfSeries = 10;
// The row that the answer names after a free pack of the opening shop.
inline constexpr std::int32_t freeOpeningPack = 99;
// The packs of each stage of a new server; the first one is free.
inline constexpr std::int32_t packsOfOpeningSet = 4;

// The weapon types of the conversion packs, in their order.
std::vector<Cell> conversionTypes(const ActivityState& state);

// Limited gifts.

// The first word of what the store is told about a pack.
enum class PackKind : std::int32_t { LimitedGift = 2, Activity = 3 };

Cell getLibaorewardCfg(std::int32_t giftId);
std::vector<std::int64_t> getXianshilbCfg(std::int32_t seriesId);  // its packs, in their order
std::int32_t seriesOfActivity(std::int32_t actId, std::int32_t grade);
std::int32_t giftIdOf(std::int32_t seriesId, std::int64_t place);  // 0: there is no such place
// A pack of a series. Besides its goods, the buyer gets one of the column `choice`.
Pack limitedPack(std::int32_t seriesId, std::int32_t place);

}  // namespace kite::activity
