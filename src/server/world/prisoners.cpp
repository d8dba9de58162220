/*
 * Turns won raids into prisoners and conquered players. Raids call afterRaid, which puts part of
 * the defender's lost units into the winner's cells and records the defender as conquered.
 * Captured units can join the winner's armory after a timed capitulation, or be given up for merit
 * or experience. Conquests belong to the world, one per conquered player, and end by timer, by
 * release or by the loser's revenge.
 */
#include "kite/message/commander/breakthrough.h"
#include "kite/message/world/prisoner.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/armory/armory.h"
#include "server/corps/corps.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/merit.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

// The prisoner camp. The winner of a raid captures some of the units that the defender has lost for
// good, and holds the defender as conquered for a while.
namespace server {
namespace {

using namespace GameDef;

constexpr auto capitulates = "prisonersCapitulate", goesFree = "conquestEnds";

struct PrisonCells {
  std::map<std::int64_t, PrisonerInfo> captured, capitulating;
  // Numbers both maps, so a group that capitulates never gets the id of one still captured. It is
  // raised before use; the first id is 1.
  std::int64_t lastId = 0;
};

// The record of a conquest has the id of the conquered player.
struct ConqueredPlayer {
  std::int64_t id = 0;
  RoleId conqueror = 0;
  double until = 0;
  // The signature and the ornament are chosen by the conqueror and vanish with the record.
  std::string signature;
  std::int32_t ornament = 0;
};

LoserInfo infoOf(const World& world, const ConqueredPlayer& loser) {
  const auto& role = roleAt(world, loser.id);
  return {loser.id,
          {std::max<std::int64_t>(1, std::llround(loser.until - world.now))},
          loser.signature,
          loser.ornament,
          role.jueSeMing,
          std::int32_t(role.touXiang),
          std::int32_t(levelOf(role))};
}

std::vector<LoserInfo> losersOf(const Player& p) {
  std::vector<LoserInfo> losers;
  for (const auto& loser : p.world.all<ConqueredPlayer>())
    if (loser.conqueror == p.id) losers.push_back(infoOf(p.world, loser));
  return losers;
}

// Gives write access to a conquest after checking that it belongs to this player, so requests
// can't touch the losers of others.
ConqueredPlayer& changeLoser(Player& p, RoleId id) {
  const auto* loser = p.world.all<ConqueredPlayer>().find(id);
  if (!loser || loser->conqueror != p.id) refuse(Code::TargetGone);
  return p.world.all<ConqueredPlayer>().change(id);
}

// Does nothing for a player who isn't conquered. Both sides are told before the record is erased,
// because the conqueror is read from it.
void setFree(World& world, RoleId id) {
  const auto* loser = world.all<ConqueredPlayer>().find(id);
  if (!loser) return;
  tell(world, loser->conqueror, PrisonerLoserNotify{{{.roleId = id}}});
  tell(world, id, PrisonerLoserReleaseNotify{});
  world.all<ConqueredPlayer>().erase(id);
  // Matters when the conquest ends early: a timer left behind could cut short a later conquest of
  // the same player.
  world.cancel(goesFree, id);
}

void conquer(Player& p, Player& victim, std::int32_t cells) {
  constexpr std::int32_t conqueredMail = 12;
  const auto* captor = p.world.all<ConqueredPlayer>().find(p.id);
  if (captor && captor->conqueror == victim.id) setFree(p.world, p.id);  // revenge
  // A conquest is neither extended nor taken over by another winner. With 2 cells and 2 losers
  // held, the raid brings no further loser.
  if (p.world.all<ConqueredPlayer>().find(victim.id) || std::ssize(losersOf(p)) >= cells) return;
  const auto seconds = double(commonCfg("conquestSeconds"));
  const auto& loser =
      p.world.all<ConqueredPlayer>().put(victim.id) = {victim.id, p.id, p.world.now + seconds};
  p.world.later(seconds, goesFree, victim.id);
  p.push(PrisonerLoserNotify{{infoOf(p.world, loser)}});
  // With a name and an end time this message announces a conquest; setFree sends it empty to
  // announce freedom.
  victim.push(PrisonerLoserReleaseNotify{p.role.jueSeMing, std::int64_t(loser.until)});
  sendMail(victim,
           {.cfgId = conqueredMail, .args = {p.role.jueSeMing, std::int64_t(seconds) / 3600}});
}

void capture(Player& p, const Clash& fought, std::int64_t room) {
  // What remains is the free room. Units that are capitulating no longer take up any.
  for (const auto& [id, held] : p.read<PrisonCells>().captured) room -= held.amount;
  std::map<std::int32_t, std::int64_t> fallen;
  // Adds up the defenders by unit type and then subtracts the survivors. Slots of 300 and 200 with
  // 120 left give 380 fallen.
  for (const auto& units : fought.defenders) fallen[units.id] += units.amount;
  for (const auto& units : fought.survivors.units()) fallen[units.id] -= units.amount;
  PrisonerInfoNotify taken;
  for (const auto& [unit, count] : fallen) {
    const auto lost = part(count, lossRate(MapLosses), Round::Down);
    // With a loss rate of 30% and a capture rate of 10%, 380 fallen give 114 lost for good and 12
    // captured. If there is room for 5, only 5 are taken.
    const auto amount = std::min(room, part(lost, commonCfg("captureRate"), Round::Up));
    if (amount <= 0) continue;
    room -= amount;
    auto& cells = p.get<PrisonCells>();
    const auto id = ++cells.lastId;
    taken.list.push_back(cells.captured[id] = {id, unit, amount, std::int64_t(p.world.now)});
  }
  if (!taken.list.empty()) p.push(taken);
}

void afterRaid(Player& p, Player& victim, MarchingTroop& march, Clash& fought) {
  if (!fought.won || march.mapId != WorldMap || isStandIn(p)) return;
  const auto prison = prisonAt(buildingLevelOf(p.state(), prisonType));
  capture(p, fought, prison.units);
  conquer(p, victim, prison.players);
}

// Removes the whole group from the cells, so a caller that uses just a part must put the rest
// back.
PrisonerInfo takeOut(Player& p, std::int64_t id) {
  auto held = p.get<PrisonCells>().captured.extract(id);
  if (!held) refuse(Code::TargetGone);
  return held.mapped();
}

PrisonerCapitulateRsp capitulate(Player& p, const PrisonerCapitulateReq& m) {
  auto held = takeOut(p, m.id);
  if (m.amount < 1 || m.amount > held.amount) refuse(Code::Impossible);
  const auto terms = capitulationOf(held.weaponId, m.amount);
  take(p, terms.cost.id, terms.cost.count);
  auto& cells = p.get<PrisonCells>();
  // The rest keeps its old id. Of 100 units with 30 capitulating, 70 stay under that id and 30
  // move to a new one.
  if ((held.amount -= m.amount) > 0) cells.captured[held.id] = held;
  const auto id = ++cells.lastId;
  cells.capitulating[id] = {id, held.weaponId, m.amount, held.captureTime,
                            std::int64_t(p.world.now) + terms.seconds};
  p.later(terms.seconds, capitulates, id);
  p.push(PrisonerNotify{1, cells.capitulating[id]});
  return {m.id, m.amount};
}

// Ends a capitulation, either when its timer is due or when gold has been paid. The timer is
// cancelled for the second case, where it would later look for a group that is gone.
void enlist(Player& p, std::int64_t id) {
  const auto done = p.get<PrisonCells>().capitulating.extract(id);
  if (!done) refuse(Code::TargetGone);
  p.cancel(capitulates, id);
  p.get<Armory>().stock[done.mapped().weaponId] += done.mapped().amount;
  p.push(PrisonerNotify{2, done.mapped()});
}

void answerForUnits() {
  due(capitulates, [](Player& p, auto id) { enlist(p, id); });
  answer<PrisonerInfoReq>([](Player& p, auto&) {
    PrisonerInfoRsp answer;
    for (const auto& [id, held] : p.read<PrisonCells>().captured)
      answer.prinsonerList.push_back(held);
    for (const auto& [id, held] : p.read<PrisonCells>().capitulating)
      answer.capiList.push_back(held);
    return answer;
  });
  answer<PrisonerCapitulateReq>([](Player& p, auto& m) { return capitulate(p, m); });
  answer<PrisonerKillReq>([](Player& p, auto& m) {
    gainMerit(p, takeOut(p, m.id).amount * commonCfg("prisonerMerit"));
    return PrisonerKillRsp{m.id};
  });
  answer<PrisonerReleaseReq>([](Player& p, auto& m) {
    // Checked before the group is taken out, so a player who can't gain experience keeps the
    // prisoners.
    if (isAtTheTop(p.role)) refuse(Code::ExperienceFull);
    give(p, ITEM_EXPERIENCE, takeOut(p, m.id).amount * commonCfg("prisonerExperience"));
    return PrisonerReleaseRsp{m.id};
  });
  answer<PrisonerSpeedReq>([](Player& p, auto& m) {
    // The price follows from the time still left, so it has to be worked out before enlist removes
    // the group.
    take(p, ITEM_GOLD,
         marchSpeedUpPrice(double(required(p.read<PrisonCells>().capitulating, m.id).endTime) -
                           p.world.now));
    enlist(p, m.id);
    return PrisonerSpeedRsp{};
  });
}

void answerForPlayers() {
  due(goesFree, [](World& world, auto id) { setFree(world, id); });
  atLogin([](Player& p, PlayerLoginRes& record) {
    const auto* loser = p.world.all<ConqueredPlayer>().find(p.id);
    if (!loser) return;
    record.conquerorName = roleAt(p.world, loser->conqueror).jueSeMing;
    // This is the time at which the conquest ends, as in the message from conquer, and not the
    // seconds left as in infoOf.
    record.conquerorSecs = std::int64_t(loser->until);
  });
  answer<PrisonerLoserInfoReq>([](Player& p, auto&) { return PrisonerLoserInfoRsp{losersOf(p)}; });
  answer<PrisonerEditLoserSigReq>([](Player& p, auto& m) {
    checkCorpsText(m.sigStr, longestLoserSignature);
    // An empty text leaves the old signature in place, though the request is still answered
    // normally.
    if (!m.sigStr.empty()) changeLoser(p, m.roleId).signature = m.sigStr;
    return PrisonerEditLoserSigRsp{m.roleId, m.sigStr};
  });
  answer<PrisonerSetHeadReq>([](Player& p, auto& m) {
    changeLoser(p, m.roleId).ornament = requiredRow<PrisonerOrnamentCfg>(m.guaJianId).id;
    return PrisonerSetHeadRsp{m.roleId, m.guaJianId};
  });
  answer<PrisonerLoserReleaseReq>([](Player& p, auto& m) {
    // The detour through changeLoser makes sure that the player is the conqueror, which setFree
    // does not check.
    setFree(p.world, changeLoser(p, m.roleId).id);
    return PrisonerLoserReleaseRsp{m.roleId};
  });
}

const Feature prisoners([] {
  raidWatchers().push_back(afterRaid);
  answerForUnits();
  answerForPlayers();
});

}  // namespace
}  // namespace server
