#include "server/service/vip.h"

#include <algorithm>

#include "kite/message/service/vip.h"
#include "kite/rule/service/vip.h"
#include "server/answer.h"

namespace server {
namespace {

constexpr auto trialEnds = "vipTrial";
constexpr std::int64_t trialLevel = 3;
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
  if (p.role.vip >= trialLevel) refuse(Code::VipAlready);
  p.role.vip = trialLevel;
  p.later(trialSeconds, trialEnds);
}

}  // namespace server
