/*
 * Looks up the settings and rewards of the conquest tournament. The kind of reward selects a
 * table, the open day narrows its rows, and for the two ranked kinds the rank then selects a band.
 */
#include "kite/rule/war/conquest.h"

#include "kite/rule/bands.h"

namespace kite {
namespace {

// For rewards without ranks: the first row that holds on the day counts.
template <class Row>
std::vector<ItemCount> first(std::int32_t openDay) {
  const auto rows = rowsForDay(config<Row>(), openDay, &Row::openday);
  return rows.empty() ? std::vector<ItemCount>() : rows.front().reward;
}

template <class Row>
std::vector<ItemCount> ofRank(std::int64_t rank, std::int32_t openDay) {
  const auto rows = rowsForDay(config<Row>(), openDay, &Row::openday);
  // The reward is returned by value, since the band may point into the local rows.
  const auto* band = bandOf(rows, rank, &Row::mingci);
  return band ? band->reward : std::vector<ItemCount>();
}

}  // namespace

// Without row 1, callers get default settings rather than a failure.
SJZBtongyongCfg conquestSettings() {
  const auto* row = config<SJZBtongyongCfg>().find(1);
  return row ? *row : SJZBtongyongCfg{};
}

std::vector<ItemCount> conquestReward(std::int32_t kind, std::int64_t rank, std::int32_t openDay) {
  return kind == ConquestTakingPart     ? first<SJZBcanyuCfg>(openDay)
         : kind == ConquestWholeServer  ? first<SJZBquanfuCfg>(openDay)
         : kind == ConquestMeritRank    ? ofRank<SJZBgongjiCfg>(rank, openDay)
         : kind == ConquestPersonalRank ? ofRank<SJZBgerenCfg>(rank, openDay)
                                        : std::vector<ItemCount>();
}

}  // namespace kite
