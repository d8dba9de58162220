/*
 * Works out VIP levels, packages and goals from the player's VIP experience, the config table and
 * the packages already drawn or bought. Two levels are in play: the one earned by experience,
 * which decides what is counted as waiting, and role().vip, which a trial can raise. One set of
 * drawn packages serves both kinds, with daily ones stored at an offset. The count of waiting
 * packages is derived from it after each change.
 */
#include "kite/manager/service/vip_manager.h"

#include "kite/event/service/mall.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"

namespace kite {

void VipManager::registerAll() {
  on<OpenDaysRsp>(set(_session->openDays, &OpenDaysRsp::days),
                  set(_session->openWeeks, &OpenDaysRsp::weeks));
  on<VipPackageInfoRsp>([this](auto& lists) {
    _session->drawn = {lists.drawList.begin(), lists.drawList.end()};
    _session->bought = {lists.buyList.begin(), lists.buyList.end()};
    countPackages();
  });
  // The level has to be in the set before the count runs. A purchase needs no new count, as
  // counting looks at drawn packages only.
  on<VipPackageDrawRsp>(received(), insert(_session->drawn, &VipPackageDrawRsp::lv),
                        &VipManager::countPackages);
  on<VipPackageBuyRsp>(received(), insert(_session->bought, &VipPackageBuyRsp::lv));
  on<FirstRechargeListNotify>([this](auto& push) {
    _session->firstCharges.insert(push.infoList.begin(), push.infoList.end());
  });
  on<PlayerRechargeLimitRsp>(set(_session->rechargeLimitType, &PlayerRechargeLimitRsp::type));
  askAt(When::Entry, VipPackageInfoReq{}, FirstRechargeListRsq{});
  askAt(When::Midnight, OpenDaysReq{}, VipPackageInfoReq{});
}

void VipManager::countPackages() {
  const auto level = std::int32_t(earnedVipLevel(role().vipExp));  // a trial brings no packages
  // Counts from zero each time. With earned level 4 and levels 1 and 2 drawn, 3 and 4 wait, which
  // makes 2; a waiting daily package makes it 3.
  auto& waiting = _session->waitingPackages = 0;
  for (std::int32_t below = 1; below <= std::min(level, getMaxLv()); ++below)
    waiting += !_session->drawn.contains(below);
  const auto* row = getVipCfg(level);
  const bool hasDaily = isAbroad() && !isFanti() && row && !row->Gongneng_26.empty();
  // Daily packages share the set with the level packages, and the offset keeps their numbers
  // apart. When none waits, a window showing the daily package is closed.
  if (hasDaily && !_session->drawn.contains(dailyVipPackage + level))
    ++waiting;
  else if (_session->shown == VipPackage::Daily)
    closeModule<VipRewardMod>();
}

// A daily package counts as claimed for each level below the earned one: at earned level 5, level
// 3 is done without a look at the set. For level packages, bought outranks drawn.
VipPackageState VipManager::checkVipRewardsState(std::int32_t level, VipPackage package) const {
  using enum VipPackageState;
  if (level > role().vip || !getVipCfg(level)) return Locked;
  if (package == VipPackage::Daily)
    return level < earnedVipLevel(role().vipExp) ||
                   _session->drawn.contains(dailyVipPackage + level)
               ? Claimed
               : Claimable;
  if (_session->bought.contains(level)) return Bought;
  return _session->drawn.contains(level) ? Claimed : Claimable;
}

std::vector<ChongZhiXianZhiCfg> VipManager::getRechargeLimitCfg() {
  std::vector<ChongZhiXianZhiCfg> limits;
  if (!isJapan()) return limits;
  for (const auto& row : config<ChongZhiXianZhiCfg>()) limits.push_back(row);
  return limits;
}

bool VipManager::isMyVipMax() { return role().vip == getMaxLv(); }

const vipDengjiCfg* VipManager::getVipCfg(std::int64_t level) {
  return config<vipDengjiCfg>().find(std::int32_t(level));
}

const vipDengjiCfg* VipManager::getVipGoal() {
  // Earned level 3 with vip 3 gives goal 4; a trial at vip 6 gives goal 6, the level to be kept.
  // Null when the goal lies beyond the table.
  return getVipCfg(std::max(earnedVipLevel(role().vipExp) + 1, role().vip));
}

std::string VipManager::vipGoalText() {
  const auto* goal = getVipGoal();
  if (!goal) return getLang("recharge_topVip");
  return getLang(goal->id > role().vip ? "recharge_nextVip" : "recharge_keepVip",
                 goal->vipExp - role().vipExp, goal->id);
}

// Gives the first row in table order that is above the player's level and grants more of the
// function than they have now, or 0 if none does.
std::int32_t VipManager::getNextVipOpen(int function) {
  const auto vip = role().vip;
  for (const auto& row : config<vipDengjiCfg>())
    if (row.id > vip && vipGives(row.id, function) > vipGives(vip, function)) return row.id;
  return 0;
}

std::int32_t VipManager::getMaxLv() {
  // Takes the last row as the highest level, so the table has to be in ascending order. An empty
  // table gives 0.
  const auto* highest = config<vipDengjiCfg>().last();
  return highest ? highest->id : 0;
}

const ManagerRow<VipManager> vipManagerRow{Hears::Early};

}  // namespace kite
