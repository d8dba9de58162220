/*
 * Lets a corps chief set a drill against a boss, and pays the corps out when it is over. A set
 * drill is one Drill row under the id of the corps, deployed on the map and carried on by timers
 * until endDrill removes it: at its end time, when no defender is left, or when the corps is gone.
 * What must outlive it is kept apart: levels, attempts and rest in DrillHistory, and each member's
 * unclaimed reward in a DrillSettlement. Changes to a drill or a settlement come before tellDrill,
 * which works out its messages from the stored state.
 */
#include "server/corps/drill.h"

#include "kite/message/activity/activity.h"
#include "kite/message/corps/war.h"
#include "kite/rule/common.h"
#include "server/bag/bag.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/world/map.h"

namespace server {
namespace {

using namespace GameDef;

constexpr auto endDue = "drillEnds", callDue = "drillCall", greeting = "drillState";
constexpr std::int32_t unclaimedMail = 1305, formerDrillMail = 1306, victoryNews = 34;

// What a corps keeps between its drills.
struct DrillHistory {
  std::int64_t id = 0;
  // By boss id, the level at which the next drill against that boss is set.
  DrillLevels levels;
  // `attempts` counts for `week` alone, so read it through historyOf, which drops a count from
  // another week.
  std::int32_t week = 0, attempts = 0;  // used in that week
  double restUntil = 0, calledAt = 0;
};

struct DrillSettlement {
  CorpsBossRewardInfoRsp info;
  std::vector<ItemCount> items;  // none: nothing waits
};

bool settlementWaits(const Player& p) { return !p.read<DrillSettlement>().items.empty(); }

// Returns a copy brought up to the current week and leaves the stored row alone. Whoever changes
// it must put it back, as setDrill does.
DrillHistory historyOf(const World& world, std::int64_t corpsId) {
  const auto* kept = world.all<DrillHistory>().find(corpsId);
  auto history = kept ? *kept : DrillHistory{corpsId};
  // The exchange stores the current week and yields the old one, so a count from an earlier week
  // falls to 0.
  if (std::exchange(history.week, weekOf(world)) != weekOf(world)) history.attempts = 0;
  return history;
}

const Drill& ownDrill(Player& p) {
  const auto* drill = p.world.all<Drill>().find(corpsOf(p).id);
  if (!drill) refuse(Code::DrillNotSet);
  return *drill;
}

CorpsBossInfoRsp infoFor(const Player& p) {
  const auto history = historyOf(p.world, p.role.junTuanId);
  CorpsBossInfoRsp info{
      .bossInfo = countersOf(history.levels),
      .corpsBossTimes = std::int32_t(commonCfg("drillAttempts")) - history.attempts,
      .challengeTime = std::int64_t(history.restUntil),
      .hasReward = settlementWaits(p)};
  if (const auto* drill = p.world.all<Drill>().find(p.role.junTuanId)) {
    info.actBossId = drill->bossId;
    info.startTime = std::int64_t(drill->start);
    info.endTime = std::int64_t(drill->end);
    info.actBossXY = drill->pos;
  }
  return info;
}

void tellDrill(Player& p) {
  const auto info = infoFor(p);
  p.push(info);
  p.push(
      ActStateNotify{{.id = ACT_YANXI_ID, .status = info.actBossId != 0, .time3 = info.startTime}});
  p.push(CorpsBossNengLiangNotify{drillEnergy(p.world, p.id)});
}

void forHumans(World& world, const Corps& corps, const std::function<void(Player&)>& handler) {
  for (const auto& seat : corps.members) {
    if (isStandIn(seat.roleId)) continue;
    Player member(world, seat.roleId);
    handler(member);
  }
}

void callMembers(World& world, const Drill& drill) {
  tell(world, Topic{TopicKind::Corps, drill.id},
       CorpsBossAssemblyNotify{drill.bossId, std::int64_t(drill.start)});
}

// The next moment at which the clock shows that time.
double startOf(const World& world, const CorpsBossStartReq& m) {
  if (m.hour < 0 || m.hour > 23 || m.min < 0 || m.min > 59) refuse(Code::Impossible);
  const double chosen = m.hour * secondsOfHour + m.min * 60;
  // UTC days are cut straight from the clock, others by dayOf; `on` must turn the day back into a
  // moment in the same way.
  const auto today = m.isUtc ? std::int32_t(world.now / secondsOfDay) : dayOf(world.now);
  const auto on = [&](std::int32_t day) {
    return m.isUtc ? day * secondsOfDay + chosen : timeOn(day, chosen);
  };
  // A minute that is still running counts as today. At 14:30:20 a choice of 14:30 stays today and
  // is left to the check below; from 14:31:00 on it means tomorrow.
  const double start = on(today) + 60 > world.now ? on(today) : on(today + 1);
  // The request may have crossed the turn of a minute.
  if (start - world.now < (drillNoticeMinutes - 1) * 60) refuse(Code::DrillTooSoon);
  return start;
}

// Returns 0 if the drill may be set. The code is returned rather than refused so that planDrill
// can try one boss after another.
std::int32_t obstacleTo(const World& world, const Corps& corps, const JunTuanYanXiCfg& boss) {
  const auto history = historyOf(world, corps.id);
  if (corps.level() < drillCorpsLevel || !isDrillBossUnlocked(boss, history.levels, corps.level()))
    return Code::DrillLocked;
  if (history.attempts >= commonCfg("drillAttempts")) return Code::DrillNoAttempts;
  if (world.all<Drill>().find(corps.id)) return Code::DrillAlreadySet;
  return history.restUntil > world.now ? Code::DrillCoolingDown : 0;
}

void setDrill(Player& chief, const CorpsBossStartReq& m) {
  constexpr double lastCall = 300;
  World& world = chief.world;
  const Corps& corps = corpsOf(chief, CORPS_POS_1);
  if (const auto code = obstacleTo(world, corps, requiredRow<JunTuanYanXiCfg>(m.bossId)))
    refuse(code);
  // This can still refuse, so it comes before the attempt is counted.
  const double start = startOf(world, m);
  // The right side is evaluated first, so the history is read before put touches the row. Storing
  // it also saves the reset of a new week.
  auto& history = world.all<DrillHistory>().put(corps.id) = historyOf(world, corps.id);
  ++history.attempts;
  // Gives a boss its first level and leaves a level already reached as it is.
  history.levels.try_emplace(m.bossId, 1);

  const auto pos = freeTileNear(world, WorldMap, std::int32_t(chief.role.zuoBiao));
  // The defenders are still missing here; deployDrill fills them in from the boss, level and start
  // set now.
  auto& drill = world.all<Drill>().put(corps.id) = {
      corps.id, m.bossId, history.levels[m.bossId],
      pos,      start,    start + double(commonCfg("drillSeconds"))};
  deployDrill(world, drill);
  world.later(drill.start - lastCall - world.now, callDue, corps.id);
  world.later(drill.end - world.now, endDue, corps.id);
  forHumans(world, corps, tellDrill);
  if (!isStandIn(chief)) callMembers(world, drill);
}

CorpsBossActInfoRsp progressOf(const World& world, const Drill& drill) {
  auto branches = drill.branches;
  // Turns the stored moments into seconds left, on a copy. Before the start the full time shows:
  // with a start at 1000 and a branch failing at 1600, it is 600 at 900, 300 at 1300 and 0 from
  // 1600 on.
  for (auto& branch : branches)
    branch.time =
        std::max<std::int64_t>(0, branch.time - std::int64_t(std::max(world.now, drill.start)));
  return {drill.bossId, drill.level, drill.guardsLeft(),
          drill.guards, branches,    std::int64_t(drill.start),
          drill.pos};
}

void settle(Player& p, const DrillSettlement& settlement) {
  auto& held = p.get<DrillSettlement>();
  // There is room for one settlement, so an older reward that was never claimed goes out by mail
  // before it is overwritten.
  if (!held.items.empty()) sendMail(p, {unclaimedMail, {}, held.items});
  held = settlement;
  tellDrill(p);
  p.push(settlement.info);
}

const DrillSettlement& waitingSettlement(const Player& p) {
  if (!settlementWaits(p)) refuse(Code::WarNoReward);
  return p.read<DrillSettlement>();
}

// A stand-in chief holds the evening's drill for the humans in the corps.
void planDrill(Player& human) {
  constexpr std::int32_t eveningHour = 21;
  const auto* corps = human.world.all<Corps>().find(human.role.junTuanId);
  // Leaves at least an hour until the drill: at 20:00:00 it may still be planned, a second later
  // no more.
  if (!corps || timeOfDay(human.world.now) > (eveningHour - 1) * secondsOfHour) return;
  // The last boss in table order without an obstacle wins; 0 means that there is none.
  std::int32_t best = 0;
  for (const auto& boss : config<JunTuanYanXiCfg>())
    if (obstacleTo(human.world, *corps, boss) == 0) best = boss.id;
  if (best == 0 || !isStandIn(chiefOf(human.world, *corps))) return;
  Player chief(human.world, chiefOf(human.world, *corps));
  act(chief, CorpsBossStartReq{best, eveningHour});
}

const Feature drills([] {
  answer<CorpsBossInfoReq>([](Player& p, auto&) { return infoFor(p); });
  answer<CorpsBossStartReq>([](Player& p, auto& m) {
    setDrill(p, m);
    return CorpsBossStartRsp{};
  });
  answer<CorpsBossAssemblyReq>([](Player& p, auto&) {
    constexpr double pause = 60;
    auto& history = p.world.all<DrillHistory>().put(corpsOf(p, CORPS_POS_2).id);
    // The pause is for the whole corps, as the time is kept in its history. After a call at 1000,
    // one at 1059 is refused and one at 1060 goes out.
    if (p.world.now < history.calledAt + pause) refuse(Code::DrillJustCalled);
    history.calledAt = p.world.now;
    callMembers(p.world, ownDrill(p));
    return CorpsBossAssemblyRsp{};
  });
  answer<CorpsBossActInfoReq>([](Player& p, auto&) { return progressOf(p.world, ownDrill(p)); });
  answer<CorpsBossNengLiangReq>(
      [](Player& p, auto&) { return CorpsBossNengLiangNotify{drillEnergy(p.world, p.id)}; });
  answer<CorpsBossRewardInfoReq>([](Player& p, auto&) { return waitingSettlement(p).info; });
  answer<CorpsBossRewardReq>([](Player& p, auto&) {
    // The items are read from the settlement itself, so they must be given before it is cleared.
    // Once it is empty, a second claim is refused.
    giveAll(p, waitingSettlement(p).items);
    p.get<DrillSettlement>().items.clear();
    p.push(infoFor(p));
    return CorpsBossRewardRsp{};
  });

  lastsUntil(Lasting::Corps, [](Player& p, auto) {
    giveAll(p, waitingSettlement(p).items);
    p.get<DrillSettlement>().items.clear();
  });

  due(endDue, endDrill);
  due(callDue, [](World& world, std::int64_t corpsId) {
    // endDrill does not cancel this timer, so the drill may be gone by now.
    if (const auto* drill = world.all<Drill>().find(corpsId)) callMembers(world, *drill);
  });
  due(greeting, [](Player& p, auto) {
    tellDrill(p);
    if (settlementWaits(p)) p.push(p.read<DrillSettlement>().info);
  });
  due("day", [](Player& p, auto) {  // the attempts are for a week
    // Others need no push, since historyOf works out the new week whenever it is read.
    if (isOnline(p.world, p.id) && p.role.junTuanId != 0) p.push(infoFor(p));
  });
  atLogin([](Player& p, auto&) {
    if (p.world.all<Drill>().find(p.role.junTuanId) || settlementWaits(p)) p.later(0, greeting);
  });
  afterwards<Role>([](Player& p, const Role& before) {
    const auto all = p.world.all<Drill>();
    if (before.junTuanId != p.role.junTuanId &&
        (all.find(before.junTuanId) || all.find(p.role.junTuanId)))
      tellDrill(p);
  });
  // If the corps went with its last member, its drill ends too, and endDrill can then only send
  // mails to those who marched.
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    if (!p.world.all<Corps>().find(corpsId)) endDrill(p.world, corpsId);
  });
  habit("corpsDrill", 3600, planDrill);
});

}  // namespace

// Escorts do not count, as their stage is not 0.
std::int64_t Drill::guardsLeft() const {
  return std::ranges::count(defenders, 0, &DrillDefender::stage);
}

std::int32_t drillEnergy(const World& world, RoleId id) {
  const auto* drill = world.all<Drill>().find(roleAt(world, id).junTuanId);
  if (!drill) return 0;
  const auto used = drill->marches.contains(id) ? drill->marches.at(id) : 0;
  // Marches beyond the allowance are possible, so the rest is held at 0: with 3 allowed and 4 made
  // it is 0, not -1.
  return std::max(0, std::int32_t(commonCfg("drillEnergy")) - used);
}

void endDrill(World& world, std::int64_t corpsId) {
  if (!world.all<Drill>().find(corpsId)) return;
  // A copy, because the row is erased next while the settlement still needs it. Erasing first also
  // makes a second call return at once and lets tellDrill report that no drill is set.
  const Drill drill = world.all<Drill>().at(corpsId);
  world.all<Drill>().erase(corpsId);
  // Needed after an early victory: timers are known by the corps id alone, so this one could end
  // the next drill of the corps.
  world.cancel(endDue, corpsId);
  clearDrillFromMap(world, drill);
  const auto* corps = world.all<Corps>().find(corpsId);
  const auto* boss = config<JunTuanYanXiCfg>().find(drill.bossId);
  const auto* pays = boss ? drillRewards(boss->type, drill.level) : nullptr;
  if (!pays) return;

  const bool won = drill.guardsLeft() == 0;
  const double ended = std::min(world.now, drill.end);  // the server may have been off
  const std::int32_t step = won ? 1 : -1;
  // The level moves only where rewards exist for the new one. A victory at level 5 leads to 6, but
  // stays at 5 if 6 has no rewards.
  const std::int32_t change = drillRewards(boss->type, drill.level + step) ? step : 0;
  DrillSettlement settlement{{drill.bossId, drill.level, change, std::int64_t(ended - drill.start),
                              won, std::int64_t(ended)},
                             won ? pays->reward_victory : pays->reward_lose};
  for (const auto& item : won ? pays->reward_personal_victory : pays->reward_personal_lose)
    settlement.items.push_back(item);
  // Those who marched and have since left the corps get the same items by mail, as the settlement
  // below goes to members only.
  for (const auto& [id, marches] : drill.marches)
    if (!corps || !corps->has(id)) sendMail(world, id, {formerDrillMail, {}, settlement.items});
  if (!corps) return;  // its last member has left

  auto& history = world.all<DrillHistory>().put(corpsId);
  history.levels[drill.bossId] = drill.level + change;
  history.restUntil = ended + double(commonCfg("drillRest"));
  if (won) addCorpsNews(world, corpsId, victoryNews, {std::to_string(drill.level)}, HonorFeed);
  // Comes after the history is updated, so that settle tells members the new level and rest. A
  // member who marched is paid even where sharesIn says no.
  forHumans(world, *corps, [&](Player& member) {
    if (sharesIn(member, drill.start) || drill.marches.contains(member.id))
      settle(member, settlement);
  });
}

}  // namespace server
