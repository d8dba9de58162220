#include "server/service/vip.h"

#include <algorithm>

#include "kite/message/service/vip.h"
#include "kite/rule/service/vip.h"
#include "server/answer.h"

namespace server {
namespace {

constexpr auto trialEnds = "vipTrial";
constexpr double trialSeconds = 86400;

const Feature vip([] {
  due(trialEnds, [](Player& p, auto) { p.role.vip = earnedVipLevel(p.role.vipExp); });
});

}  // namespace

void gainVipExperience(Player& p, std::int64_t amount) {
  p.role.vipExp += amount;
  p.role.vip = std::max(p.role.vip, earnedVipLevel(p.role.vipExp));
}

void beginVipTrial(Player& p) {
  if (p.role.vip >= vipTrialLevel) refuse(Code::VipAlready);
  p.role.vip = vipTrialLevel;
  p.later(trialSeconds, trialEnds);
}

}  // namespace server
