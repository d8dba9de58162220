/*
 * Holds the bracket of the finals and looks up bet prices and rank rewards. The reward of a rank
 * is found in two steps: the rows for the server's age and type are picked, then the band that
 * holds the rank.
 */
#include "kite/rule/army_war/army_war.h"

#include "kite/rule/bands.h"

namespace kite {

std::span<const FinalsMatch> finalsMatches() {
  using enum FinalsFeed::From;
  // Losers feed into later cells until their second defeat: seed 8 losing in cell 1 goes to cell
  // 7, and no cell takes the loser of that one.
  static constexpr FinalsMatch matches[] = {
      {1, 1, 1, {Seed, 1}, {Seed, 8}},          {2, 1, 1, {Seed, 4}, {Seed, 5}},
      {3, 1, 2, {Seed, 2}, {Seed, 7}},          {4, 1, 2, {Seed, 3}, {Seed, 6}},
      {5, 2, 1, {WinnerOf, 1}, {WinnerOf, 2}},  {6, 2, 1, {WinnerOf, 3}, {WinnerOf, 4}},
      {7, 2, 2, {LoserOf, 1}, {LoserOf, 2}},    {8, 2, 2, {LoserOf, 3}, {LoserOf, 4}},
      {9, 3, 2, {WinnerOf, 5}, {WinnerOf, 6}},  {10, 3, 1, {WinnerOf, 7}, {LoserOf, 6}},
      {11, 3, 1, {WinnerOf, 8}, {LoserOf, 5}},  {12, 3, 2, {WinnerOf, 10}, {WinnerOf, 11}},
      {13, 4, 1, {WinnerOf, 12}, {LoserOf, 9}}, {14, 4, 0, {WinnerOf, 9}, {}},
      {15, 4, 0, {WinnerOf, 13}, {}},           {16, 4, 2, {WinnerOf, 9}, {WinnerOf, 13}}};
  return matches;
}

QJZCcommonCfg armyWarSettings() {
  const auto* row = config<QJZCcommonCfg>().find(1);
  return row ? *row : QJZCcommonCfg{};
}

QJZCcommonCfg::Flowers paidBet(std::int64_t placed) {
  return editionOf(armyWarSettings().xianhuaJinbi, placed + 1);
}

std::vector<QJZCpaimingCfg> armyWarRewards(std::int32_t type, std::int32_t openDay) {
  // The open day is chosen across all types before filtering, so a type without rows for that day
  // yields nothing.
  auto rows = rowsForDay(config<QJZCpaimingCfg>(), openDay, &QJZCpaimingCfg::openday);
  std::erase_if(rows, [type](const auto& row) { return row.type != type; });
  return rows;
}

std::vector<ItemCount> armyWarReward(std::int32_t type, std::int32_t rank, std::int32_t openDay) {
  const auto rows = armyWarRewards(type, openDay);
  const auto* band = bandOf(rows, rank, &QJZCpaimingCfg::mingci);
  // `band` points into the local `rows`, so the reward is copied out.
  return band ? band->reward : std::vector<ItemCount>();
}

}  // namespace kite
