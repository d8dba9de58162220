/*
 * Raises the VIP level with the experience gained, and lends a trial level that a timer takes back
 * after a day.
 */
#include "server/service/vip.h"

#include <algorithm>

#include "kite/message/service/vip.h"
#include "kite/rule/service/vip.h"
#include "server/answer.h"
#include "server/commander/commander.h"

namespace server {
namespace {

constexpr auto trialEnds = "vipTrial";
constexpr double trialSeconds = 86400;
constexpr std::int32_t trialBuff = 20701, trialCoverage = 207;  // they tell how long it lasts

const Feature vip([] {
  due(trialEnds, [](Player& p, auto) { p.role.vip = earnedVipLevel(p.role.vipExp); });
});

}  // namespace

void gainVipExperience(Player& p, std::int64_t amount) {
  p.role.vipExp += amount;
  // The maximum keeps a lent level while the earned one is still lower.
  p.role.vip = std::max(p.role.vip, earnedVipLevel(p.role.vipExp));
  // From here on the level is earned, so the timer that may still run will set the same level
  // again.
  if (earnedVipLevel(p.role.vipExp) >= vipTrialLevel) endBuff(p, trialCoverage);
}

void beginVipTrial(Player& p) {
  if (p.role.vip >= vipTrialLevel) refuse(Code::VipAlready);
  p.role.vip = vipTrialLevel;
  addBuff(p, trialBuff);
  p.later(trialSeconds, trialEnds);
}

}  // namespace server
