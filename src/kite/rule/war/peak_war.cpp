/*
 * Works out what a player gets from the peak war by matching the player's record with the reward
 * tables for the day. Qualifier and corps rewards go by type, merit by rank band, and battles by
 * the number of wins and losses.
 */
#include "kite/rule/war/peak_war.h"

#include "kite/rule/item_sum.h"

namespace kite {

std::vector<ItemCount> getFinalsMeritRankRewards(std::int32_t rank, std::int32_t day) {
  const auto rows = peakRewardRows<DFDJgongjiCfg>(day);
  const auto* row = bandOf(rows, rank, &DFDJgongjiCfg::rank);
  return row ? row->award : std::vector<ItemCount>();
}

std::vector<ItemCount> peakWarReward(std::int32_t reward, const PeakWarFinalsRewardsInfoRsp& record,
                                     std::int32_t day) {
  constexpr std::int32_t won = 1, lost = 2;
  std::vector<ItemCount> items;
  switch (reward) {
    case QualifierReward:
      return peakAward<DFDJyuxuanCfg>(day, record.preselectType);
    case BattleReward:
      // The award is added once per battle: 3 wins and 1 loss give three times the winner's award
      // and once the loser's.
      for (std::int32_t i = 0; i < record.wins; ++i)
        addItems(items, peakAward<DFDJzhandouCfg>(day, won));
      for (std::int32_t i = 0; i < record.losses; ++i)
        addItems(items, peakAward<DFDJzhandouCfg>(day, lost));
      return items;
    case CorpsReward:
      return peakAward<DFDJteamrankCfg>(day, record.corpsType);
    case MeritReward:
      return getFinalsMeritRankRewards(record.meritRank, day);
  }
  return {};
}

// The highest row id is the number of purchases; an empty table allows none.
std::int32_t getMaxBuyEnergy() {
  std::int32_t most = 0;
  for (const auto& row : config<DFDJnengliangCfg>()) most = std::max(most, row.id);
  return most;
}

}  // namespace kite
