#include "server/service/vip.h"

#include <algorithm>

#include "kite/config/service/vip.h"
#include "kite/message/service/vip.h"
#include "server/answer.h"

namespace server {
namespace {

constexpr auto trialEnds = "vipTrial";
constexpr std::int64_t trialLevel = 3;
constexpr double trialSeconds = 86400;

std::int64_t earnedLevel(const Role& role) {
  std::int64_t level = 0;
  for (const auto& row : config<vipDengjiCfg>())
    if (role.vipExp >= row.vipExp) level = row.id;
  return level;
}

const Feature vip([] {
  due(trialEnds, [](Player& p, auto) { p.role.vip = earnedLevel(p.role); });
});

}  // namespace

void gainVipExperience(Player& p, std::int64_t amount) {
  p.role.vipExp += amount;
  p.role.vip = std::max(p.role.vip, earnedLevel(p.role));
}

void beginVipTrial(Player& p) {
  if (p.role.vip >= trialLevel) refuse(Code::VipAlready);
  p.role.vip = trialLevel;
  p.later(trialSeconds, trialEnds);
}

}  // namespace server
