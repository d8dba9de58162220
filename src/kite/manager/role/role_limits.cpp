/*
 * Answers what the player's level, VIP standing and the days the server has been open allow. Most
 * answers are computed afresh from other managers and tables. Sharing is the exception: canShare
 * compares the clock with the times that saveShareTime has stored.
 */
#include "kite/kit/edition.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "kite/rule/role/gates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"

// What the player may do yet.
namespace kite {

RoleManager::Gate RoleManager::checkLevelXianzhi(LevelGate style, std::int32_t id) const {
  const std::int32_t needed = gateOf(style, id);
  if (style != LevelGate::Building) return {getLevel() >= needed};
  const std::int32_t days = the<VipManager>().getOpenDays();
  // Buildings are gated by open days, not by level, and the second value is the days still to
  // wait: 10 needed and 7 open give 3, and 12 open give 0.
  return {days >= needed, std::max(0, needed - days)};
}

RoleManager::Limit RoleManager::checkChatOrMail(LevelLimit what) const {
  // Indexed by LevelLimit, so the order must match its enumerators.
  constexpr const char* lists[] = {"siliaolvlmt", "shijielvlmt", "liuyanlvlmt", "permaillvlmt",
                                   "teammaillvlmt"};
  if (isJapan() && what != LevelLimit::PersonalMail) return {};
  const auto level = levelLimit(lists[int(what)], the<VipManager>().getOpenDays());
  return {getLevel() >= level, level};
}

bool RoleManager::canShare(int shareType, ShareTo channel, double seconds) const {
  constexpr int invitations[] = {8, 11};  // these wait in the corps' chat as well
  const bool invites =
      std::find(std::begin(invitations), std::end(invitations), shareType) != std::end(invitations);
  // Relies on the order of ShareTo: Text and the channels after it never wait.
  if (channel == ShareTo::PrivateChat || channel >= ShareTo::Text) return true;
  if (channel == ShareTo::CorpsChat && !invites) return true;
  const auto last = _kept->shareTimes.find({shareType, channel});
  if (last == _kept->shareTimes.end()) return true;
  // With a wait of 60 seconds and a share 45.5 seconds ago, 14.5 remain and the tip says 15.
  // Rounding down would promise too early a time.
  const double wait = seconds - (getTimerS() - last->second);
  if (wait <= 0) return true;
  showTip(shareType == 8 ? "common_10079" : "common_wait_share", std::int64_t(std::ceil(wait)));
  return false;
}

void RoleManager::saveShareTime(int shareType, ShareTo channel) {
  // Kept per type and channel, so a share in one channel does not delay the same share in another.
  _kept->shareTimes[{shareType, channel}] = getTimerS();
}

std::int32_t RoleManager::getQueueLimitNum(Queue queue) {
  // The largest possible level stands for the last row, so the result is the limit at the highest
  // level and highest VIP, not the player's present one.
  const auto& last = upLevelCfg(std::numeric_limits<std::int32_t>::max());
  const auto vip = [](int function) { return vipGives(VipManager::getMaxLv(), function); };
  switch (queue) {
    case Queue::JianZaoDL:
      return last.jianZaoDL + vip(3);
    case Queue::ZhiZaoDL:
      return last.zhizaoDL + vip(1);
    case Queue::KeJiDL:
      return last.keJiDL + vip(1);
    case Queue::ShengChanDL:
      return last.shengChanDL + vip(1);
  }
  return 0;
}

std::int64_t RoleManager::getMaxSoureValue(std::string_view typeName) const {
  const auto* attribute = numberOf(role(), typeName);
  for (const auto& resource : resourceItems) {
    // Compares addresses, not values, since two resources may hold equal amounts. An unknown name
    // gives null, which matches no field and ends in 0.
    if (&(role().*resource.attribute) == attribute)
      return the<CommanderManager>().buffs.withStorageBuff(
          storageCap(resource.itemId, ownedAmount));
  }
  return 0;
}

}  // namespace kite
