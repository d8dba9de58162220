/*
 * Works out when a base may step up its prosperity, keeps the player's troop count in step with
 * it, and prices lost points and extra energy. Changes go through setProsperity, which holds the
 * value within 0 and fanRongMax, so the maximum has to be right before the call. Prices come from
 * config tables, and a missing row mostly ends in zero or no offer.
 */
#include "kite/rule/commander/prosperity.h"

#include <algorithm>
#include <cmath>

#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"

namespace kite {

// Prices of a point are fractions; they are counted in 1/10000.
std::int64_t repairPrice(std::int64_t points, double each) {
  // Rounding to whole 1/10000 first drops the error of the double, which rounding up could turn
  // into an extra unit. At 0.3 each, 7 points cost 2.1, so 3.
  return part(points, std::llround(each * 10000), Round::Up);
}

bool canActivateProsperity(std::int32_t level, const Role& role, const BuildingLevel& buildings) {
  const auto* row = config<FanRongDuLvLCfg>().find(level);
  // The maximum counts here, not the current value, so a damaged base can still activate.
  return row && level > role.fanRongLv && role.fanRongMax >= row->fanrongdu &&
         std::all_of(row->jianzhu.begin(), row->jianzhu.end(), [&](const auto& need) {
           return need.id == row->noBuilding || buildings(need.id) >= need.count;
         });
}

void setProsperity(Role& role, std::int64_t value, std::int64_t activated) {
  const auto troops = [&] {
    const auto* row = config<FanRongDuLvLCfg>().find(prosperityLevel(role.fanRong, role.fanRongLv));
    return row ? row->daibing : 0;
  };
  // daiBing holds troops from other sources too, so the old level's share is taken out before the
  // fields change and the new one's added after.
  role.daiBing -= troops();
  role.fanRong = std::max<std::int64_t>(0, std::min(value, role.fanRongMax));
  role.fanRongLv = activated;
  role.daiBing += troops();
}

void gainProsperity(Role& role, std::int64_t points) {
  // The maximum rises first, or the clamp would cut the gain: 100 of 100 plus 50 would stay at
  // 100.
  role.fanRongMax += points;
  setProsperity(role, role.fanRong + points, role.fanRongLv);
}

Recovery recovery(std::int64_t value, std::int64_t most, std::int64_t repaired) {
  static const FanRongXiuFuCfg nothing;
  const FanRongXiuFuCfg* row = &nothing;
  // The last matching row wins, so rows must ascend by id. A row applies once repaired exceeds its
  // id: id 10 starts at 11.
  for (const auto& prices : config<FanRongXiuFuCfg>())
    if (prices.id == 0 || prices.id < repaired) row = &prices;
  const auto lines = config<FanRongDuHuifuCfg>();
  // The first row's id is itself the share of the maximum below which a base is a ruin.
  const auto line = lines.size() ? part(most, (*lines.begin()).id, Round::Up) : 0;
  if (value < line) {
    const auto points = line - value;
    return {points, repairPrice(points, row->jingkuang1), repairPrice(points, row->jinbixiaohao1),
            true};
  }
  const auto points = std::max<std::int64_t>(0, most - value);
  return {points, repairPrice(points, row->jingkuang2), repairPrice(points, row->jinbixiaohao2),
          false};
}

std::optional<NengLiangCfg> energyOffer(std::int64_t bought) {
  // With offers 1 to 5, bought 4 and bought 5 both give offer 5, and bought 6 gives none.
  for (const auto number : {bought + 1, bought})
    if (const auto* offer = config<NengLiangCfg>().find(number)) return *offer;
  return {};
}

std::int32_t energyPurchases(const Role& role) {
  constexpr int purchasesVip = 2;  // the function of VIP levels
  return vipGives(role.vip, purchasesVip);
}

// commonCfg gives 0 for a missing key; the floor of 1 keeps the interval usable as a divisor.
std::int64_t energySeconds() { return std::max<std::int64_t>(1, commonCfg("energySeconds")); }

}  // namespace kite
