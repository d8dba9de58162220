/*
 * Records which achievement tiers a player has reached, tells the client about rewards that wait,
 * and pays them out on request. After a change, noteReachedTiers compares the player's deed counts
 * with the config tables and stores the time at which a tier was reached. Claims build on these
 * stored times: a claimed tier yields points, and enough points open the reward of a stage.
 * Families that are not counted go to one holder, kept in state that all players share.
 */
#include "kite/config/commander/achievement.h"
#include "kite/message/commander/achievement.h"
#include "kite/message/role/role.h"
#include "kite/rule/role/edition.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/claims.h"
#include "server/deeds.h"
#include "server/login/language.h"
#include "server/rows.h"

namespace server {
namespace {

struct Achievements {
  std::map<std::int32_t, std::int64_t> reachedAt;  // by tier; it stays reached if the count falls
  // Points are not stored: pointsOf sums them from claimedTiers, so a tier must stay in that list
  // or its points are lost.
  std::vector<std::int32_t> claimedTiers, claimedStages;
};

// Who has earned the families that only the first player gets.
struct AchievementHolders {
  std::map<std::int32_t, RoleId> byFamily;
};

const AchieveShowCfg& tierRow(std::int32_t id) { return requiredRow<AchieveShowCfg>(id); }

std::int32_t pointsOf(const Achievements& own) {
  std::int32_t points = 0;
  for (const auto id : own.claimedTiers)
    if (const auto* tier = config<AchieveShowCfg>().find(id)) points += tier->score;
  return points;
}

// num1 counts tiers that are reached and unclaimed, num2 the unclaimed stages whose scoresum the
// points cover. With 30 points and unclaimed stages at 10, 30 and 50, num2 is 2.
AchieveHintNotify waitingRewards(const State& role) {
  const auto& own = role.get<Achievements>();
  AchieveHintNotify hint;
  for (const auto& family : config<AchieveTypeCfg>())
    for (const auto tier : family.relateid)
      hint.num1 += hasDeed(languageOf(role), family.renwu) && own.reachedAt.contains(tier) &&
                   !contains(own.claimedTiers, tier);
  const auto points = pointsOf(own);
  for (const auto& stage : config<AchieveStageCfg>())
    hint.num2 += stage.scoresum <= points && !contains(own.claimedStages, stage.id);
  return hint;
}

void noteReachedTiers(Player& p) {
  if (isStandIn(p)) return;
  for (const auto& family : config<AchieveTypeCfg>()) {
    // Once a family has a holder it is closed for everyone, the holder included. The test stands
    // outside the tier loop, so the pass that wins the family still records its other tiers.
    if (p.world.read<AchievementHolders>().byFamily.contains(family.id)) continue;
    const auto count = counted(p.state(), family.renwu);
    for (const auto id : family.relateid) {
      const auto* tier = config<AchieveShowCfg>().find(id);
      if (!tier || count < tier->jindu || p.read<Achievements>().reachedAt.contains(id)) continue;
      p.get<Achievements>().reachedAt[id] = std::int64_t(p.world.now);
      if (!family.isCounted()) p.world.shared.get<AchievementHolders>().byFamily[family.id] = p.id;
    }
  }
}

std::string nameOfRole(const World& world, RoleId id) {
  const auto* state = findRole(world, id);
  return state ? state->get<Role>().jueSeMing : "";
}

AchieveFamilyInfo familyInfo(const Player& p, const AchieveTypeCfg& family) {
  AchieveFamilyInfo info{family.id};
  if (family.isCounted()) {
    const Board all =
        board(p.world, onServer(), [&](const State& role) { return counted(role, family.renwu); });
    info.jinDu = counted(p.state(), family.renwu);
    info.rank = all.rankOf(p.id);
    if (!all.entries.empty()) info.name = nameOfRole(p.world, all.entries.front().id);
  } else if (const auto& holders = p.world.read<AchievementHolders>().byFamily;
             holders.contains(family.id)) {
    info.name = nameOfRole(p.world, holders.at(family.id));
  }
  const auto& own = p.read<Achievements>();
  for (const auto id : family.relateid) {
    const auto reached = own.reachedAt.find(id);
    // A reached tier shows no less than its goal: reached at 5, with a count that fell to 3, it
    // shows 5. State 2 is claimed, 1 is still to be claimed.
    if (reached == own.reachedAt.end())
      info.infoList.push_back({id, info.jinDu});
    else
      info.infoList.push_back({id, std::max(info.jinDu, tierRow(id).jindu),
                               contains(own.claimedTiers, id) ? 2 : 1, reached->second});
  }
  return info;
}

AchieveInfoRsp allInfo(const Player& p) {
  AchieveInfoRsp all{.point = pointsOf(p.read<Achievements>())};
  for (const auto& family : config<AchieveTypeCfg>()) all.infoList.push_back(familyInfo(p, family));
  return all;
}

const Feature achievements([] {
  afterChange(noteReachedTiers);
  afterwards<Achievements>([](Player& p, const Achievements& before) {
    const auto& own = p.read<Achievements>();
    if (own.claimedTiers != before.claimedTiers) p.push(allInfo(p));  // it carries the points
    // Sent even when both counts are 0, so that a claim can clear the client's hint; at login
    // zeros are left out.
    p.push(waitingRewards(p.state()));
  });
  atLogin([](Player& p, auto&) {
    if (const auto hint = waitingRewards(p.state()); hint.num1 + hint.num2 > 0) p.push(hint);
  });

  answer<AchieveInfoReq>([](Player& p, auto&) { return allInfo(p); });
  answer<AchieveDrawReq>([](Player& p, auto& m) {
    auto& own = p.get<Achievements>();
    // Tier ids carry their family: 12003 / 1000 is 12, so a request that pairs this tier with
    // family 13 is refused.
    if (m.dcId / 1000 != m.id || !own.reachedAt.contains(m.dcId)) refuse(Code::RewardNotReached);
    claimOnce(own.claimedTiers, m.dcId);
    giveAll(p, tierRow(m.dcId).award);
    return AchieveDrawRsp{m.id, m.dcId};
  });
  answer<AchievePointInfoReq>(
      [](Player& p, auto&) { return AchievePointInfoRsp{p.read<Achievements>().claimedStages}; });
  answer<AchievePointDrawReq>([](Player& p, auto& m) {
    auto& own = p.get<Achievements>();
    const auto* stage = config<AchieveStageCfg>().find(m.id);
    if (!stage || pointsOf(own) < stage->scoresum) refuse(Code::RewardNotReached);
    claimOnce(own.claimedStages, m.id);
    giveAll(p, stage->reward);
    return AchievePointDrawRsp{m.id};
  });
});

}  // namespace
}  // namespace server
