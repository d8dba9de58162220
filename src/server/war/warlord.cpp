/*
 * Leads the bases of a warlord war from joining to the last mail. Requests, timers and stage
 * changes all work on the WarlordBase that a player has in the run of the event, and tellWarlord
 * passes the result on to the owner. The ruin of a base is shared work: damageProsperity starts
 * its timer, restoreProsperity calls it off, and knockOut acts when it runs out. changeStage pays
 * the prizes when the results begin, and mails unclaimed targets and clears the map when the war
 * is over.
 */
#include "server/war/warlord.h"

#include <algorithm>

#include "kite/message/commander/commander.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/world/tile_map.h"
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/bag/cards.h"
#include "server/servers.h"
#include "server/service/mail.h"
#include "server/topics.h"
#include "server/war/event_state.h"
#include "server/war/targets.h"
#include "server/world/map.h"
#include "server/world/map_war.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t targetsMail = 1721;

struct WarlordRun {
  std::vector<RoleId> joined;
};

JunFaFenZhengCfg settings() { return settingsOf<JunFaFenZhengCfg>(); }

WarTargets targetsOf(const WarlordBase& base) {
  WarTargets targets;
  // Players without a base have no targets at all, so there is nothing to count, claim or mail for
  // them.
  if (!base.hasJoined) return targets;
  for (const auto& row : config<JunFaMuBiaoCfg>())
    targets.push_back(
        {row.id, row.type == row.Score ? base.score : base.robbed, row.condition1, row.reward1});
  return targets;
}

std::int32_t countWaiting(const WarlordBase& base) {
  return std::int32_t(waitingTargets(targetsOf(base), base.claimed).size());
}

// The number of earlier uses picks the price, and no price means that no use is left. A price of 0
// is a free use, but it counts like the others and so moves on to the next price.
void payForSkill(Player& p, const std::vector<std::int64_t>& prices, std::int32_t& used) {
  const auto price = skillPrice(prices, used);
  if (!price) refuse(Code::WarlordNoUses);
  if (*price > 0) take(p, ITEM_GOLD, *price);
  ++used;
}

void moveBase(Player& p, std::int32_t pos) {
  auto& base = activeWarlord(p);
  // Checked before the payment, so that a taken tile costs neither gold nor a use.
  if (!isFreeTile(p.world, CrossServerMap, pos)) refuse(Code::TileTaken);
  payForSkill(p, settings().qiancheng, base.moves);
  placeBase(p, CrossServerMap, pos);
  tellWarlord(p);
  p.push(BaseRelocateRsp{pos, CrossServerMap});
}

void greet(Player& p) {
  tellWarlord(p);
  p.push(WarlordPunishNotify{warlordBase(p.world, p.id).isExposed});
}

// The members of the player's corps who take part.
void tellAllies(const Player& p, KfzShowTipNotify::Type type) {
  for (const auto id : warlords(p.world))
    if (id != p.id && areAllies(p.role, roleAt(p.world, id)))
      tell(p.world, id, KfzShowTipNotify{type, {p.role.jueSeMing}});
}

void knockOut(Player& p) {
  auto& base = changeWarlordBase(p);
  // The timer can run out when there is no ruin anymore: changeStage sets ruinedUntil to 0 at the
  // results and leaves the timer running.
  if (warlordState(p.world) != WarlordFighting || base.ruinedUntil == 0) return;
  base.ruinedUntil = 0;
  base.isOut = true;
  // Read before the base loses anything, because tellOfLeader compares the former leader with the
  // new one.
  const RoleId leader = warlordBoard(p.world, WarlordRank::Players).entries.front().id;
  // Nobody can rob it from now on, so without a price this would keep the richest in the lead.
  for (auto& amount : base.resources) {
    // The loss must be counted before the amount shrinks. Of 101, 50 are lost and 51 stay; the
    // other way round only 25 would be counted.
    base.lost += amount / 2;
    amount -= amount / 2;
  }
  bringHome(p, CrossServerMap);
  dismissGarrisons(p.world, p.id);
  tellWarlord(p);
  tellAllies(p, KfzShowTipNotify::KnockedOut);
  showRichest(p.world);
  tellOfLeader(p.world, leader);
}

// Players win prizes for their wealth, and for the score of their corps if they had a part in it.
void payPrizes(World& world) {
  // The boards are made once, before the loop, and serve all players.
  const auto rich = warlordBoard(world, WarlordRank::Players),
             corps = warlordBoard(world, WarlordRank::Corps);
  for (const auto id : warlords(world)) {
    if (!isHuman(id)) continue;
    const bool hasPart =
        warlordBase(world, id).score > 0 && sharesInCorpsPrize(world, warlordEvent, id);
    // Whoever scored nothing or has no share in the corps prize goes on with rank 0, however well
    // the corps did.
    const auto corpsRank = hasPart ? corps.rankOf(roleAt(world, id).junTuanId) : 0;
    for (const auto& [kind, rank, mail] : {std::tuple{WarlordRank::Players, rich.rankOf(id), 1722},
                                           {WarlordRank::Corps, corpsRank, 1723}})
      if (const auto prize = prizeOfRank(warlordPrizes(kind), rank); !prize.empty())
        sendMail(world, id, {.cfgId = mail, .args = {rank}, .items = prize});
  }
}

// All troops are home when the results are told, and the bases go when those are over.
void changeStage(World& world, const Stage& stage) {
  if (stage.state == WarlordResults) payPrizes(world);
  for (const auto id : warlords(world)) {
    Player p(world, id);
    if (stage.state == WarlordResults) {
      bringHome(p, CrossServerMap);
      // A base that is still a ruin when the results begin is not knocked out anymore, since
      // knockOut does nothing without ruinedUntil.
      changeWarlordBase(p).ruinedUntil = 0;
    } else if (stage.state == 0) {
      // Mails what was reached but not claimed, and marks it in the same base, so that it can't be
      // claimed afterwards.
      mailTargets(p, targetsOf(warlordBase(world, id)), changeWarlordBase(p).claimed, targetsMail);
      leaveMap(p, CrossServerMap);
    }
  }
  showRichest(world);
  // Goes through a copy of the online players, so the loop holds even if that map changes
  // meanwhile.
  for (const auto& [id, presence] : std::map(world.online)) {
    Player p(world, id);
    greet(p);
  }
}

WarlordInfoNotify summary(const World& world) {
  WarlordInfoNotify info;
  for (const auto id : warlords(world)) {
    ++info.bases;
    info.knockedOut += warlordBase(world, id).isOut;
  }
  return info;
}

const Feature warlordWar([] {
  announces(warlordEvent, KfzEvent::Warlord, [](auto& world, auto, auto& notice) {
    notice.subTime1 = std::int64_t(stageBegins(world, warlordEvent, WarlordFighting));
    notice.subTime2 = std::int64_t(stageEnds(world, warlordEvent, WarlordFighting));
    notice.srvNameList = serverNames();
  });
  onStage(warlordEvent, changeStage);
  enrolls(warlordEvent, WarlordMovingIn,
          [](Player& p) { joinWarlordWar(p, randomFreeTile(p.world, CrossServerMap)); });
  atLogin([](Player& p, auto&) { greet(p); });
  due("warlordRuin", [](Player& p, auto) { knockOut(p); });
  due("warlordShield", [](Player& p, auto) {
    if (!warlordBase(p.world, p.id).hasJoined) return;
    tellWarlord(p);
    p.push(KfzShowTipNotify{KfzShowTipNotify::ShieldEnded});
  });
  answer<WarlordJoinMapReq>([](Player& p, auto& m) {
    joinWarlordWar(p, m.pos);
    return WarlordJoinMapRsp{*basePos(p.state(), CrossServerMap)};
  });
  answer<WarlordSkillUseReq>([](Player& p, auto& m) {
    if (m.type == WarlordRelocation) return moveBase(p, m.pos);
    if (m.type != WarlordProtection) refuse(Code::Impossible);
    // activeWarlord supplies the counter, so its refusals come before any payment.
    payForSkill(p, settings().mianzhan, activeWarlord(p).shields);
    shieldWarlord(p);
  });
  answer<WarlordMemStateReq>([](Player& p, auto&) { return summary(p.world); });
  answer<WarlordScoreTargetReq>([](Player& p, auto&) {
    const auto& base = warlordBase(p.world, p.id);
    return WarlordScoreTargetRsp{base.score, base.robbed, base.claimed};
  });
  answer<WarlordScoreRewardReq>([](Player& p, auto& m) {
    auto& base = changeWarlordBase(p);
    claimTarget(p, targetsOf(base), base.claimed, m.index);
    // claimTarget has already added the target to base.claimed, so the number sent here no longer
    // includes it.
    p.push(WarlordDrawNumNotify{countWaiting(base)});
    return WarlordScoreRewardRsp{m.index};
  });
  // warlordLoss POINTS [NAME]: the player's base, or that of another one, loses prosperity as after
  // lost battles
  command("warlordLoss", [](Player& p, auto& words) {
    Player loser(p.world, words.size() > 1 ? roleNamed(p.world, words.text(1)) : p.id);
    damageProsperity(loser, words.number(0));
  });
  onItemUse(ITEM_WARLORD_PROTECT, [](Player& p) {
    // Called only for its refusals. A shield from the item costs no gold and doesn't count among
    // the uses of the skill.
    activeWarlord(p);
    shieldWarlord(p);
  });
});

const RulesRow redCount(warlordEvent, {.detail = [](Run& run) {
                          run.state.icon.num += countWaiting(warlordBase(run.p.world, run.p.id));
                        }});

}  // namespace

const WarlordBase& warlordBase(const World& world, RoleId id) {
  return readRun<WarlordBase>(world, id, warlordEvent);
}

bool isShieldedWarlord(const World& world, const WarlordBase& base) {
  return base.shieldedUntil > world.now;
}

WarlordBase& activeWarlord(Player& p) {
  if (!isWarlordOpen(warlordState(p.world))) refuse(Code::WarlordNotFighting);
  auto& base = changeWarlordBase(p);
  if (!base.hasJoined) refuse(Code::WarlordNoBase);
  if (base.isOut) refuse(Code::WarlordOut);
  return base;
}

std::int32_t warlordState(const World& world) { return stageOf(world, warlordEvent).state; }

std::vector<RoleId> warlords(const World& world) {
  return readRun<WarlordRun>(world, warlordEvent).joined;
}

void tellWarlord(Player& p) {
  const auto& base = warlordBase(p.world, p.id);
  // Turns a point in time into the seconds that are left, at least 0. At 1000, an end at 1090.4
  // gives 90, while one that has passed or was never set gives 0.
  const auto left = [&](double until) {
    return Countdown{std::max<std::int64_t>(0, std::llround(until - p.world.now))};
  };
  // Without a base, or when no war is on, the owner gets this record with its default values.
  WarlordSelfInfoNotify record;
  if (base.hasJoined && warlordState(p.world) != 0) {
    record = {.outState = base.isOut,
              .outTime = left(base.ruinedUntil),
              .buffTime = left(base.shieldedUntil),
              .skill1 = base.shields,
              .skill2 = base.moves,
              .fanRong = base.fanRong,
              .fanRongMax = settings().fanrong,
              .robRc = base.robbed,
              .lostRc = base.lost,
              .cureNum = base.repairs,
              .rescues = base.rescues};
    // Both lists have the same length and order since joinWarlordWar, so one index serves the
    // amount and its kind.
    for (std::size_t i = 0; i < base.resources.size(); ++i)
      record.resList.push_back({warlordResources[i], base.resources[i]});
    showBase(p, CrossServerMap);
  }
  p.push(record);
  p.push(WarlordDrawNumNotify{countWaiting(base)});
}

void joinWarlordWar(Player& p, std::int32_t near) {
  const auto stage = stageOf(p.world, warlordEvent);
  if (!canJoinWarlord(stage.state, stage.from, p.world.now)) refuse(Code::WarlordClosed);
  auto& base = changeWarlordBase(p);
  // Also keeps each player in the list of the joined only once; the boards, prizes and sums go
  // through that list and would count a double entry twice.
  if (base.hasJoined) refuse(Code::Impossible);
  const auto start = settings();
  base.hasJoined = true;
  base.fanRong = start.fanrong;
  base.resources.assign(std::size(warlordResources), start.ziyuan);
  ofRun<WarlordRun>(p.world, warlordEvent).joined.push_back(p.id);
  placeBase(p, CrossServerMap, freeTileNear(p.world, CrossServerMap, near));
  tellWarlord(p);
}

void shieldWarlord(Player& p) {
  checkOwnAttacks(p, CrossServerMap);
  auto& base = changeWarlordBase(p);
  const auto seconds = double(settings().baohu);
  // Nobody can attack before the war is fought.
  const auto begins = stageBegins(p.world, warlordEvent, WarlordFighting);
  // A new shield is added to the end of a running one, and one bought before the fighting lasts
  // from its beginning. If a shield lasts 3600 seconds, it is 1000 now and the fighting begins at
  // 4000, the first shield ends at 7600 and a second one at 11200.
  base.shieldedUntil = std::max({base.shieldedUntil, p.world.now, begins}) + seconds;
  p.later(base.shieldedUntil - p.world.now, "warlordShield");
  tellWarlord(p);
}

void restoreProsperity(Player& p, std::int64_t points) {
  auto& base = changeWarlordBase(p);
  // Never goes above the full prosperity, so a caller who wants to know what was really restored
  // has to compare before and after.
  base.fanRong = std::min(settings().fanrong, base.fanRong + points);
  // Only points above 0 end a ruin. If the base stays at 0, its timer goes on with the time it
  // had.
  if (base.fanRong > 0) base.ruinedUntil = 0;
  if (base.ruinedUntil == 0) p.cancel("warlordRuin");
  tellWarlord(p);
}

void addWarlordScore(Player& p, std::int64_t points) { changeWarlordBase(p).score += points; }

void damageProsperity(Player& p, std::int64_t points) {
  auto& base = changeWarlordBase(p);
  base.fanRong = std::max<std::int64_t>(0, base.fanRong - points);
  // Further losses of a ruin don't set its timer again, so more attacks can't put off the
  // knockout.
  if (base.fanRong == 0 && base.ruinedUntil == 0) {
    base.ruinedUntil = p.world.now + double(settings().huimie);
    p.later(double(settings().huimie), "warlordRuin");
    // When all rescues of the base are used up, a call to the allies would be in vain, since
    // obstacleToRescue refuses them.
    if (base.rescues < settings().other_recovery) tellAllies(p, KfzShowTipNotify::InRuins);
  }
  tellWarlord(p);
}

}  // namespace server
