/*
 * Counts a player's military merit and turns it into ranks, the rewards of the day's tiers and the
 * daily pay of the rank. gainMerit adds to a lasting total and to the day's sum, which is set back
 * to 0 by the "day" event. A change of the total or of the level sets off promote through the
 * afterwards hook, so whoever adds merit needn't call it. What was claimed today lies in
 * MeritRewardsToday, and what is still open when the day ends is handed out then.
 */
#include "server/service/merit.h"

#include <cmath>

#include "kite/config/commander/honors.h"
#include "kite/config/role/role.h"
#include "kite/message/service/military_task.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/task.h"
#include "server/activity/special/benefits.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/deeds.h"
#include "server/main/reminders.h"
#include "server/service/unclaimed.h"

namespace server {
namespace {

struct MeritRewardsToday {
  std::int32_t day = 0;
  std::int32_t lastTier = 0;
  bool isPaid = false;  // the pay of the rank
};

// A renshu of 0 means no limit on places. With 10, the tenth on the server's merit board still
// qualifies and the eleventh doesn't.
bool deservesRank(const Player& p, const JunXianCfg& rank) {
  if (p.role.junGong < rank.jungong || levelOf(p.role) < rank.xuqiulvl) return false;
  const auto meritOf = [](const State& role) { return role.get<Role>().junGong; };
  return rank.renshu == 0 || board(p.world, onServer(), meritOf).rankOf(p.id) <= rank.renshu;
}

// A rank that was earned is never lost.
void promote(Player& p) {
  if (isStandIn(p)) return;
  const auto ranks = config<JunXianCfg>();
  // Several ranks can be gained in one go, but none is skipped: the first one not deserved ends
  // the climb.
  while (const auto* next = ranks.find(p.role.junXian + 1)) {
    if (!deservesRank(p, *next)) break;
    // Looks up the old rank while already moving on to the new one. Only the difference in daibing
    // is added below: from 100 to 150 adds 50.
    const auto* held = ranks.find(p.role.junXian++);
    p.role.daiBing += next->daibing - (held ? held->daibing : 0);
  }
}

bool isPayWaiting(const Player& p) {
  return config<JunXianCfg>().find(std::int32_t(p.role.junXian)) &&
         !readToday<MeritRewardsToday>(p).isPaid;
}

// The rank must have a row, as isPayWaiting checks; the lookup is dereferenced without a test.
void payRank(Player& p) {
  const auto& rank = *config<JunXianCfg>().find(p.role.junXian);
  ofToday<MeritRewardsToday>(p).isPaid = true;
  giveAll(p, rank.jiangli);
  p.role.shengWang += rank.shengwang;
  for (const auto& level : config<ShengWangLvLCfg>())
    if (level.shengwang <= p.role.shengWang)
      p.role.shengWangLv = std::max<std::int64_t>(p.role.shengWangLv, level.id);
}

// A tier's id is its merit threshold, and only the one that follows the last claimed can be taken.
// With tiers at 100 and 300, claiming 300 is refused until 100 has been taken.
JungongRewardRsp claimTier(Player& p, std::int32_t merit) {
  auto& claimed = ofToday<MeritRewardsToday>(p);
  if (merit <= claimed.lastTier) refuse(Code::RewardTaken);
  const auto* tier = nextTier<meirijungongCfg>(claimed.lastTier);
  if (!tier || tier->id != merit || p.role.junGongNow < tier->id) refuse(Code::RewardNotReached);
  giveAll(p, tier->jiangli);
  return {claimed.lastTier = tier->id};
}

const Feature merit([] {
  afterwards<Role>([](Player& p, const Role& was) {
    if (was.junGong != p.role.junGong || levelOf(was) != levelOf(p.role)) promote(p);
  });
  answer<JungongRewardReq>([](Player& p, auto& m) { return claimTier(p, m.rewardVal); });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    // Goes through the tiers in the order of the table, since claiming one opens the next.
    for (const auto& tier : config<meirijungongCfg>()) wasGranted([&] { claimTier(p, tier.id); });
  });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    if (isPayWaiting(p) && wasThere(p, today(p.world))) payRank(p);
  });
  due("day", [](Player& p, auto) { p.role.junGongNow = 0; });
  command("addJunGong", [](Player& p, const Words& words) { gainMerit(p, words.number(0, 1)); });

  reminds(GameDef::MOD_REWARDS_GRADE_ID, {.waits = isPayWaiting, .claim = payRank});
});

}  // namespace

// The two terms meet at 40000, where both give 400. Below that the first decides, so 10000 gives
// 100; above it the root does, so 1000000 gives 2000 instead of 10000.
std::int64_t meritFor(std::int64_t destroyed) {
  constexpr std::int64_t powerPerMerit = 100;
  return std::min(destroyed / powerPerMerit, std::int64_t(2 * std::sqrt(double(destroyed))));
}

// Expects the amount without the server's bonus, which is added here. Both sums and the deed count
// the increased amount.
void gainMerit(Player& p, std::int64_t amount) {
  amount = part(amount, 10000 + meritBonus(p.world), Round::Down);
  p.role.junGong += amount;
  p.role.junGongNow += amount;
  did(p, Deed::MeritEarned, amount);
}

std::int32_t lastMeritTier(const Player& p) { return readToday<MeritRewardsToday>(p).lastTier; }

}  // namespace server
