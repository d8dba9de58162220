#include "server/service/merit.h"

#include "kite/config/role/role.h"
#include "kite/message/service/military_task.h"
#include "kite/rule/service/task.h"
#include "server/answer.h"
#include "server/main/reminders.h"
#include "server/service/task_progress.h"

namespace server {
namespace {

struct MeritRewardsToday {
  std::int32_t day = 0;
  std::int32_t lastTier = 0;
  bool isPaid = false;  // the pay of the rank
};

const Feature merit([] {
  answer<JungongRewardReq>([](Player& p, auto& m) {
    auto& claimed = ofToday<MeritRewardsToday>(p);
    if (m.rewardVal <= claimed.lastTier) refuse(Code::RewardTaken);
    const auto* tier = nextTier<meirijungongCfg>(claimed.lastTier);
    if (!tier || tier->id != m.rewardVal || p.role.junGongNow < tier->id)
      refuse(Code::RewardNotReached);
    giveAll(p, tier->jiangli);
    return JungongRewardRsp{claimed.lastTier = tier->id};
  });
  due("day", [](Player& p, auto) { p.role.junGongNow = 0; });
  command("addJunGong", [](Player& p, const Words& words) { gainMerit(p, words.number(0, 1)); });

  reminds(GameDef::MOD_REWARDS_GRADE_ID,
          {.waits =
               [](const Player& p) {
                 return config<JunXianCfg>().find(std::int32_t(p.role.junXian)) &&
                        !readToday<MeritRewardsToday>(p).isPaid;
               },
           .claim =
               [](Player& p) {
                 ofToday<MeritRewardsToday>(p).isPaid = true;
                 giveAll(p, config<JunXianCfg>().find(std::int32_t(p.role.junXian))->jiangli);
               }});
});

}  // namespace

void gainMerit(Player& p, std::int64_t amount) {
  p.role.junGong += amount;
  p.role.junGongNow += amount;
  did(p, Deed::MeritEarned, amount);
}

std::int32_t lastMeritTier(const Player& p) { return readToday<MeritRewardsToday>(p).lastTier; }

}  // namespace server
