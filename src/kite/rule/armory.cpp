#include "kite/rule/armory.h"

#include <algorithm>

#include "kite/rule/build.h"
#include "kite/rule/rates.h"
#include "kite/rule/role.h"

namespace kite {

int factoryKind(std::int32_t buildId) {
  const auto found = std::find(std::begin(factoryIds), std::end(factoryIds), buildId);
  return found == std::end(factoryIds) ? 0 : int(found - std::begin(factoryIds)) + 1;
}

std::int64_t orderPlaces(std::int64_t shengChanDL, std::int64_t vip) {
  return shengChanDL + vipGives(vip, 1);
}

std::int64_t batchCap(std::int64_t playerLevel) {
  std::int64_t cap = 0;
  for (const auto& row : config<BGCteshuCfg>())
    if (playerLevel >= row.lvl) cap = row.max;
  return cap;
}

Needs conditionsOf(const WuQiCfg& weapon) {
  Needs needs{{NeedKind::Level, factoryIds[weapon.leixing - 1], weapon.lv_2},
              {NeedKind::Level, PlayerLevel, weapon.lv_1}};
  const auto& [technology, level] = weapon.futurekeji;
  if (technology != 0) needs.push_back({NeedKind::Skill, technology, level});
  return needs;
}

std::int64_t pieceTime(std::int64_t time, std::int32_t buildType, std::int32_t buildLevel) {
  const auto row = buildStep(buildType, buildLevel);
  return shortened(time, row ? row->speed : 0);
}

}  // namespace kite
