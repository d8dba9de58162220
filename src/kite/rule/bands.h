#pragma once
#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "kite/config/rank_band.h"

// Finding the reward of a rank. `rows` is a table or a vector, and a column is named by a pointer
// to its field:
//   const auto today = rowsForDay(config<MeritPrizeCfg>(), openDays, &MeritPrizeCfg::openday);
//   if (const auto* row = bandOf(today, rank, &MeritPrizeCfg::mingci)) give(p, row->reward);
namespace kite {

// The first row whose band holds the rank. It points into `rows`; nothing for rank 0.
template <class Rows, class Column>
auto bandOf(const Rows& rows, std::int64_t rank, Column band) -> decltype(&*rows.begin()) {
  for (const auto& row : rows) {
    if (std::invoke(band, row).holds(rank)) return &row;
  }
  return nullptr;
}

// The index of the band that holds the rank, where the bands are numbered columns of one row.
inline std::optional<std::size_t> bandIndex(const std::vector<RankBand>& bands, std::int64_t rank) {
  const auto* band = bandOf(bands, rank, std::identity());
  return band ? std::optional(std::size_t(band - bands.data())) : std::nullopt;
}

// Copies of the rows with the latest open day that has been reached; none before the first one.
template <class Rows, class Column>
auto rowsForDay(const Rows& rows, std::int64_t day, Column openDay) {
  std::vector<std::remove_cvref_t<decltype(*rows.begin())>> group;
  for (const auto& row : rows) {
    const auto from = std::invoke(openDay, row);
    if (from > day || (!group.empty() && from < std::invoke(openDay, group.front()))) continue;
    if (!group.empty() && from > std::invoke(openDay, group.front())) group.clear();
    group.push_back(row);
  }
  return group;
}

// Edition `number`, from 1, of numbered columns. Later editions repeat the last one.
template <class Value>
Value editionOf(const std::vector<Value>& editions, std::int64_t number) {
  if (editions.empty()) return {};
  return editions[std::size_t(std::clamp<std::int64_t>(number, 1, std::ssize(editions))) - 1];
}

}  // namespace kite
