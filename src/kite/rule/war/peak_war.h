#pragma once
#include "kite/config/table.h"
#include "kite/config/war/peak_war.h"
#include "kite/message/war/peak_war.h"
#include "kite/rule/bands.h"

namespace kite {

inline constexpr std::int32_t peakWarEvent = 154;  // in CalendarCfg
inline constexpr std::int32_t firstPeakBattle = 11, lastPeakBattle = 14;
inline constexpr std::int32_t peakWarRounds = 3;

// The states of the event. During the last four of the battles the sub-state is the round.
enum PeakWarStage : std::int32_t {
  PeakQualifiers = 1,
  PeakDraw,
  PeakMuster,
  PeakFighting,
  PeakPause,
  PeakResults
};

enum PeakRanking : std::int32_t { PeakCorpsRanks = 1, PeakPlayerRanks };
enum PeakWarReward : std::int32_t { QualifierReward = 1, BattleReward, CorpsReward, MeritReward };
inline constexpr PeakWarReward peakWarRewards[] = {QualifierReward, BattleReward, CorpsReward,
                                                   MeritReward};

// The rows of such a table that hold on a day of the server, by their type; none before the first.
template <class Row>
std::vector<Row> peakRewardRows(std::int32_t day) {
  auto rows = rowsForDay(config<Row>(), day, &Row::openday);
  std::ranges::stable_sort(rows, {}, &Row::type);
  return rows;
}
template <class Row>
std::vector<ItemCount> peakAward(std::int32_t day, std::int32_t type) {
  std::vector<ItemCount> award;
  for (const auto& row : peakRewardRows<Row>(day))
    if (row.type == type) award = row.award;
  return award;
}
std::vector<ItemCount> getFinalsMeritRankRewards(std::int32_t rank, std::int32_t day);
// What a player gets of a kind of reward. Nothing if it has not been earned.
std::vector<ItemCount> peakWarReward(std::int32_t reward, const PeakWarFinalsRewardsInfoRsp& record,
                                     std::int32_t day);

std::int32_t getMaxBuyEnergy();  // how often war energy can be bought

}  // namespace kite
