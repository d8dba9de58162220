/*
 * Decides which socket a crystal fits, whether it gets along with those already set, and what they
 * yield together. A bag position is decoded into a socket; the other checks and sums take the
 * crystals of one position as a list and look up each row by item id. An item without a row counts
 * as level 0 and type 0, so no caller has to test for null.
 */
#include "kite/rule/ship/crystal.h"

#include <algorithm>

namespace kite {
namespace {

const YuanjingCfg& rowOf(const ItemData& crystal) {
  static const YuanjingCfg unknown{.level = 0, .yuanjingtype = 0};
  const auto* row = config<YuanjingCfg>().find(crystal.itemId);
  return row ? *row : unknown;
}

}  // namespace

std::optional<CrystalSocket> socketAt(std::int32_t pos) {
  if (pos < CrystalSocket{}.pos()) return {};
  // Position 1025 gives (1025 - 1000) / 10 = 2 and 1025 % 10 = 5. The range test is still needed,
  // since 1020 would give index 0 and 1071 position 7.
  const CrystalSocket socket{(pos - 1000) / 10, pos % 10};
  if (socket.position > crystalPositions || socket.index < 1 || socket.index > crystalSockets)
    return {};
  return socket;
}

bool isCrystalForSocket(const YuanjingCfg& crystal, CrystalSocket socket) {
  return (crystal.shuangshuxing == 1) == socket.isDouble();
}

bool isCompatible(const YuanjingCfg& crystal, CrystalSocket socket, const SetCrystals& set) {
  return std::ranges::none_of(set, [&](const ItemData& other) {
    // The crystal in the socket itself is left out, so it can't block its own replacement.
    return other.pos != socket.pos() &&
           std::ranges::count(crystal.xiangqiantype, rowOf(other).yuanjingtype) > 0;
  });
}

CrystalConflict conflictOf(const YuanjingCfg& crystal, const SetCrystals& set) {
  for (const auto excluded : crystal.xiangqiantype) {
    for (const auto& other : set) {
      if (rowOf(other).yuanjingtype == crystal.yuanjingtype) return CrystalConflict::SameType;
      if (rowOf(other).yuanjingtype == excluded) return CrystalConflict::ExcludedType;
    }
  }
  return CrystalConflict::None;
}

std::int32_t crystalsOfLevel(const SetCrystals& set, std::int32_t leastLevel) {
  return std::int32_t(std::ranges::count_if(
      set, [=](auto& crystal) { return rowOf(crystal).level >= leastLevel; }));
}

bool isActivated(const YincangshuxingCfg& hidden, const SetCrystals& set) {
  // Higher levels count too: if two crystals of level 3 are needed, levels 2, 3 and 5 are enough.
  return crystalsOfLevel(set, hidden.jihuo.level) >= hidden.jihuo.count;
}

CrystalProperties positionProperties(std::int32_t position, const SetCrystals& set) {
  CrystalProperties sum;
  for (const auto& crystal : set)
    for (const auto& [id, value] : rowOf(crystal).shuxing) sum[id] += value;
  for (const auto& hidden : config<YincangshuxingCfg>()) {
    // Several hidden rows of one position can be active at once, and their values add up.
    if (hidden.zhenwei != position || !isActivated(hidden, set)) continue;
    for (const auto& [id, value] : hidden.yincangshuxing) sum[id] += value;
  }
  return sum;
}

std::int64_t compoundRate(std::int32_t count, std::optional<std::int32_t> activityGrade) {
  const auto* row = config<YuanjinghechengCfg>().find(count);
  if (!row) return 0;
  if (!activityGrade) return row->probability;
  const auto grades = config<Act_12167Cfg>();
  // Grades below 1 read row 1, and a grade without a row falls back to the last one.
  const auto* bonus = grades.find(std::max(*activityGrade, 1));
  if (!bonus) bonus = grades.last();
  // The activity has extra chances for one and two crystals only; from three on the plain rate
  // stays.
  if (!bonus || count > 2) return row->probability;
  return row->probability + (count == 1 ? bonus->OneYuanJingGaiLv : bonus->TwoYuanJingGaiLv);
}

}  // namespace kite
