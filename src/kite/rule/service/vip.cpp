/*
 * Reads vipDengjiCfg in both directions, from a level to its gifts and from experience to the
 * level.
 */
#include "kite/rule/service/vip.h"

#include "kite/config/role/role.h"
#include "kite/config/service/vip.h"

namespace kite {

std::int32_t vipGives(std::int64_t vip, int function) {
  const auto* row = config<vipDengjiCfg>().find(std::int32_t(vip));
  if (!row) return 0;
  const auto found = row->Gongneng.find(function);
  return found == row->Gongneng.end() ? 0 : found->second;
}

std::int64_t earnedVipLevel(std::int64_t vipExp) {
  std::int64_t level = 0;
  // The last row reached wins, so vipExp must rise with the rows.
  for (const auto& row : config<vipDengjiCfg>())
    if (vipExp >= row.vipExp) level = row.id;
  return level;
}

}  // namespace kite
