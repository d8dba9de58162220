/*
 * Holds the warlord war's rules for joining, skill prices, troop capacity, repairs, units kept for
 * defense and rank prizes. Limits and prices come from config tables, so the functions keep no
 * state between calls.
 */
#include "kite/rule/war/warlord.h"

#include "kite/rule/activity/descriptor.h"
#include "kite/rule/rates.h"

namespace kite {

static const activity::ActivityRow warlordActivity({.id = GameDef::YYHD_ACT_12119_ID,
                                                    .asksDetail = false,
                                                    .screen = "KfWarlordMod"});

// Joining stays possible for baoming_delay after the fighting starts, with the end itself
// excluded.
bool canJoinWarlord(std::int32_t state, double stateStart, double now) {
  if (state == WarlordFighting)
    return now < stateStart + double(settingsOf<JunFaFenZhengCfg>().baoming_delay);
  return state == WarlordMovingIn || state == WarlordMustering;
}

// `used` is the index of the next price: with prices 10, 20 and 50, one use made gives 20 and
// three give none.
std::optional<std::int64_t> skillPrice(const std::vector<std::int64_t>& prices, std::int64_t used) {
  if (used < 0 || used >= std::ssize(prices)) return {};
  return prices[std::size_t(used)];
}

std::int64_t warlordCapacity(std::int64_t usual, std::int64_t fanRong, std::int64_t fanRongMax) {
  const auto share = divided(fanRong * 10000, fanRongMax, Round::Down);
  // The first step at or below the share wins, so the steps have to run from high to low. Below
  // the lowest step the usual capacity holds.
  for (const auto& step : settingsOf<FenJiDiCfg>().frd_daibing)
    if (step.fanRong <= share) return part(usual, step.rate, Round::Down);
  return usual;
}

Recovery warlordRecovery(std::int64_t fanRong, std::int64_t fanRongMax) {
  const auto settings = settingsOf<JunFaFenZhengCfg>();
  // Prosperity above the maximum counts as nothing to repair.
  const auto points = std::max<std::int64_t>(0, fanRongMax - fanRong);
  return {points, repairPrice(points, settings.jingkuang),
          repairPrice(points, settings.jinbixiaohao)};
}

std::int64_t besideDefense(std::int64_t stock, std::int32_t unitId,
                           const std::vector<WeaponUnit>& defense) {
  // A unit may stand in several places of the defense, so the amounts add up: 100 in stock less 60
  // and 70 leaves 0.
  for (const auto& units : defense)
    if (units.id == unitId) stock -= units.amount;
  return std::max<std::int64_t>(0, stock);
}

RankPrizes warlordPrizes(WarlordRank rank) {
  return rankPrizes(&JunFaPaiMingCfg::mingci, rank == WarlordRank::Players
                                                  ? &JunFaPaiMingCfg::ziyuan
                                                  : &JunFaPaiMingCfg::jifen);
}

}  // namespace kite
