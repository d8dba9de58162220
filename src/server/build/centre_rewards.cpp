/*
 * Hands out one reward after another as the control center rises. What waits is always worked out
 * from the last claimed level and the center's present one, so only the claimed level is stored. A
 * change of either brings a new reminder while something is left to claim.
 */
#include "kite/message/build/centre_reward.h"
#include "kite/message/main/main.h"
#include "kite/message/role/role.h"
#include "kite/message/service/task.h"
#include "kite/rule/build/centre_reward.h"
#include "kite/rule/need.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/main/reminders.h"
#include "server/rows.h"

namespace server {

struct CentreRewards {
  std::int32_t claimed = 0;  // the level of the last one
};

namespace {

using GameDef::MOD_REWARDS_CENTER_ID;

std::int32_t centreLevel(const Base& base) { return base.buildings.at(ControlCentre).lv; }

// Gives the level whose reward is next, or 0 if none waits.
std::int32_t waiting(const Player& p) {
  return nextCentreReward(p.read<CentreRewards>().claimed, centreLevel(p.read<Base>()));
}

void remind(Player& p) {
  if (waiting(p) != 0) p.push(RewardReminderDrawNotify{.id = MOD_REWARDS_CENTER_ID, .state = 0});
}

// Doesn't check that a reward waits; the request handler does so before, and the reminder passes
// `waits` along with it.
void claim(Player& p) {
  const auto level = waiting(p);
  p.get<CentreRewards>().claimed = level;
  giveAll(p, requiredRow<ZHZXjiangliCfg>(level).jiangli);
}

const Feature centreRewards([] {
  atLogin([](Player& p, PlayerLoginRes& record) { record.zhzxRewardId = waiting(p); });
  afterwards<Base>([](Player& p, const Base& before) {
    if (centreLevel(before) < centreLevel(p.read<Base>())) remind(p);
  });
  // Claiming changes this state, so the player is reminded at once of a further reward.
  afterwards<CentreRewards>([](Player& p, const auto&) { remind(p); });
  answer<CmdCenterRewardReq>([](Player& p, auto& m) {
    // Level 0 needs its own check, since it would equal `waiting` when nothing waits.
    if (m.lv == 0 || m.lv != waiting(p)) refuse(Code::RewardTaken);
    claim(p);
    return RewardReminderDrawRsp{MOD_REWARDS_CENTER_ID};
  });
  reminds(MOD_REWARDS_CENTER_ID,
          {.waits = [](const Player& p) { return waiting(p) != 0; }, .claim = claim});
});

}  // namespace
}  // namespace server
