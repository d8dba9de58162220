#include "server/service/reports.h"

#include <algorithm>
#include <cmath>

#include "kite/config/armory/armory.h"
#include "kite/config/table.h"
#include "kite/message/world/troop_kind.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/names.h"
#include "server/officer/officers.h"
#include "server/ship/ship.h"

namespace server {
namespace {

constexpr std::size_t mostReports = 50, mostCollected = 20;

struct FiledReport {
  std::int64_t id = 0;
  std::vector<FightReportDetail> fight;  // one of the two has a record
  std::vector<ScoutReportDetail> scout;
  Audiences sharedWith;
};

struct ReportList {
  std::vector<ReportBrief> briefs;  // the oldest first
};

std::vector<ReportOfficer> officersOf(const State* owner, const Troop& troop) {
  std::vector<ReportOfficer> officers;
  if (!owner) return officers;
  const auto& serving = owner->get<Officers>().serving;
  for (const auto& [location, id] : troop.officers)
    if (const auto found = serving.find(std::int32_t(id)); found != serving.end())
      officers.push_back({found->first, found->second.qual, found->second.lv, location});
  return officers;
}

// The summed ratings of the worn weapon parts, for each kind of unit that has any.
std::vector<KeyInt64> partRatingsOf(const State* owner) {
  std::vector<KeyInt64> ratings;
  if (!owner) return ratings;
  const auto& places = owner->get<Bag>().equip;
  for (std::int32_t kind = TankKind; kind <= MissileKind; ++kind) {
    double sum = 0;
    for (std::int32_t slot = 1; slot <= partSlots; ++slot)
      if (const auto worn = places.find(wornPosition(kind, slot)); worn != places.end())
        sum += partScore(worn->second);
    if (sum > 0) ratings.push_back({kind, std::llround(sum)});
  }
  return ratings;
}

std::vector<UnitLoss> lossesOf(const Troop& before, const Troop& after) {
  std::vector<UnitLoss> losses;
  for (std::size_t i = 0; i < before.army.size(); ++i) {
    const auto& units = before.army[i].units;
    const auto fallen = units.amount - after.army[i].units.amount;
    if (fallen > 0) losses.push_back({units.id, fallen});
  }
  return losses;
}

std::int64_t unitsIn(const std::vector<WeaponUnit>& units) {
  std::int64_t sum = 0;
  for (const auto& unit : units) sum += unit.amount;
  return sum;
}

std::int64_t powerLost(const std::vector<UnitLoss>& losses) {
  std::int64_t power = 0;
  for (const auto& [id, num] : losses)
    if (const auto* unit = config<WuQiCfg>().find(id)) power += unit->zhanli * num;
  return power;
}

// What a report says of a side besides its units. It is blank for a monster.
struct SideFacts {
  std::int32_t lv = 0, vip = 0;
  std::string corps;
  ShipData ship;
  std::int64_t shipPoint = 0;
};

SideFacts factsOf(const State* owner, const Troop& troop) {
  if (!owner) return {};
  const auto& role = owner->get<Role>();
  SideFacts facts{std::int32_t(levelOf(role)), std::int32_t(role.vip), role.junTuan};
  if (const auto carrier = owner->get<Fleet>().carrier(troop.shipIndex)) {
    facts.ship = carrier->data;
    facts.shipPoint = getShipPower2(*carrier);
  }
  return facts;
}

LoseReason whyLost(const ArenaReportDetail& fight, bool asAttacker) {
  const auto own = unitsIn(asAttacker ? fight.atkList : fight.defList);
  const auto other = unitsIn(asAttacker ? fight.defList : fight.atkList);
  if (own < other) return TooFewUnits;
  return (asAttacker ? fight.atkGeneral : fight.defGeneral).empty() ? NoOfficers : Outclassed;
}

template <class Goes>
std::vector<std::int64_t> removeReports(Player& p, Goes goes) {
  std::vector<std::int64_t> ids;
  std::erase_if(p.get<ReportList>().briefs, [&](auto& brief) {
    if (!goes(brief)) return false;
    ids.push_back(brief.id);
    for (const auto& report : p.world.all<FiledReport>().at(brief.id).fight)
      releaseReport(p.world, report.fight.battleId);
    p.world.all<FiledReport>().erase(brief.id);
    return true;
  });
  return ids;
}

// A full list loses its oldest report that is not in the collection.
FiledReport& file(Player& p, ReportBrief brief) {
  auto reports = p.world.all<FiledReport>();
  auto* report = &reports.add();
  if (report->id == 1) {  // in the answer to a deletion, id 1 stands for several
    reports.erase(1);
    report = &reports.add();
  }
  brief.id = report->id;
  brief.sendTime = std::int64_t(p.world.now);
  brief.targetType = brief.type == ScoutReport ? ScoutReports : BattleReports;
  bool isFull = p.read<ReportList>().briefs.size() >= mostReports;
  const auto dropped = removeReports(
      p, [&](auto& held) { return held.collected == 0 && std::exchange(isFull, false); });
  p.get<ReportList>().briefs.push_back(brief);
  p.push(ReportBriefNotify{{brief}, dropped});
  return *report;
}

void fileFor(World& world, FightReportDetail report, RoleId owner) {
  if (!isHuman(owner)) return;
  const bool isAttacker = owner == report.atkId, hasFought = isAttacker || owner == report.defId;
  auto& fight = report.fight;
  const bool hasWon = (fight.result == 1) == isAttacker;
  Player p(world, owner);
  auto& filed = file(p, {.type = isAttacker ? AttackReport : DefenceReport,
                         .result = hasWon,
                         .otherId = isAttacker ? report.defId : report.atkId,
                         .otherName = isAttacker ? report.defName : report.atkName,
                         .otherLv = isAttacker ? fight.defLv : fight.atkerLv,
                         .pos = report.pos});
  report.id = fight.id = filed.id;
  if (hasFought) report.zhansun = powerLost(isAttacker ? fight.atkerLoseList : fight.defLoseList);
  fight = ownCopyOf(std::move(fight), isAttacker);
  if (!isAttacker) report.exploit = 0;
  holdReport(world, fight.battleId);  // it can be replayed for as long as it is in the mail
  if (!hasFought) openReport(world, fight.battleId, {.role = owner});
  filed.fight = {std::move(report)};
}

bool holds(const State& role, std::int64_t id) {
  return std::ranges::count(role.get<ReportList>().briefs, id, &ReportBrief::id) > 0;
}

void shareWith(Player& owner, const ReportLink& link, const Audience& readers) {
  if (link.readType || !holds(owner.state(), link.report)) return;
  auto& filed = owner.world.all<FiledReport>().change(link.report);
  admit(filed.sharedWith, readers);
  for (const auto& report : filed.fight) openReport(owner.world, report.fight.battleId, readers);
}

bool mayRead(const Player& p, const FiledReport& filed) {
  const bool hasFought = std::ranges::any_of(
      filed.fight, [&](auto& report) { return report.atkId == p.id || report.defId == p.id; });
  return holds(p.state(), filed.id) || hasFought || isAmong(p.world, p.id, filed.sharedWith);
}

ReportBrief& briefOf(Player& p, std::int64_t id) {
  auto& briefs = p.get<ReportList>().briefs;
  const auto found = std::ranges::find(briefs, id, &ReportBrief::id);
  if (found == briefs.end()) refuse(Code::ReportGone);
  return *found;
}

bool isOf(const ReportBrief& brief, std::int32_t category) {
  return (brief.targetType == ScoutReports) == (category == ScoutReports);
}

void answerReading() {
  answer<ReportBriefReq>(
      [](Player& p, auto&) { return ReportBriefRsp{p.read<ReportList>().briefs}; });
  answer<ReportInfoReq>([](Player& p, auto& m) {
    briefOf(p, m.id).read = 1;
    const auto& filed = p.world.all<FiledReport>().at(m.id);
    for (const auto& report : filed.fight) p.push(ReportFightInfoRsp{report});
    for (const auto& report : filed.scout) p.push(ReportScoutInfoRsp{report});
  });
  answer<ReportShareInfoReq>([](Player& p, auto& m) {
    // The link names the player who fought, and the report can be in the mail of another.
    const State* teller = findRole(p.world, m.roleId);
    const auto* filed = p.world.all<FiledReport>().find(m.reportId);
    if (!teller || !filed || !mayRead(p, *filed)) refuse(Code::ReportGone);
    const auto& name = teller->get<Role>().jueSeMing;
    for (const auto& report : filed->fight) p.push(ReportShareFightInfoRsp{report, m.roleId, name});
    for (const auto& report : filed->scout) p.push(ReportShareScoutInfoRsp{report, m.roleId, name});
  });
  answer<FightReportReq>([](Player& p, auto& m) {
    const auto* report = findReport(p.world, m.id);
    if (!report || !mayWatch(p.world, p.id, *report)) refuse(Code::ReportGone);
    return FightReportRsp{{.result = report->stars > 0,
                           .fightReward = {.star = report->stars},
                           .record = replay(*report)},
                          report->attacker.owner == p.id   ? AttackingSide
                          : report->defender.owner == p.id ? DefendingSide
                                                           : NoSide};
  });
}

const Feature reportService([] {
  answerReading();
  onShare(shareWith);
  answer<ReportReadAllReq>([](Player& p, auto& m) {
    for (auto& brief : p.get<ReportList>().briefs)
      if (isOf(brief, m.reportCate)) brief.read = 1;
    return ReportReadAllRsp{m.reportCate};
  });
  answer<ReportCollectReq>([](Player& p, auto& m) {
    briefOf(p, m.id).collected = m.type != 0;
    const auto held = std::ranges::count(p.read<ReportList>().briefs, 1, &ReportBrief::collected);
    if (std::size_t(held) > mostCollected) refuse(Code::CollectionFull);
    return ReportCollectRsp{m.id, m.type != 0};
  });
  answer<ReportDeleteReq>([](Player& p, auto& m) {
    if (m.id != 0) briefOf(p, m.id);
    return ReportDeleteRsp{m.id, removeReports(p, [&](auto& brief) {
                             if (m.id != 0) return brief.id == m.id;
                             return isOf(brief, m.reportCate) && brief.read && !brief.collected;
                           })};
  });
});

}  // namespace

ArenaReportDetail describeDuel(const World& world, const Troop& attacker, const Troop& defender,
                               const Duel& duel, DuelOwners owners) {
  if (!owners.attacker) owners.attacker = findRole(world, attacker.owner);
  if (!owners.defender) owners.defender = findRole(world, defender.owner);
  const auto atk = factsOf(owners.attacker, attacker), def = factsOf(owners.defender, defender);
  const auto looksOfOwner = [&](const Troop& troop) {
    const auto* owner = findRole(world, troop.owner);
    return owner ? looksOf(owner->get<Role>()) : Looks{};
  };
  return {.result = duel.attackerWon(),
          .challengeTime = std::int64_t(world.now),
          .battleId = defender.stands() ? duel.reportId : 0,
          .atkerId = attacker.owner,
          .defId = defender.owner,
          .atkerName = nameToday(world, attacker.owner, attacker.name),
          .defName = nameToday(world, defender.owner, defender.name),
          .atkerLv = atk.lv,
          .defLv = def.lv,
          .atkerJTName = atk.corps,
          .defJTName = def.corps,
          .atkVipLv = atk.vip,
          .defVipLv = def.vip,
          .atkerHeadId = std::int32_t(attacker.head),
          .defHeadId = std::int32_t(defender.head),
          .atkList = attacker.units(),
          .defList = defender.units(),
          .atkerLoseList = lossesOf(attacker, duel.attacker),
          .defLoseList = lossesOf(defender, duel.defender),
          .atkPjScore = partRatingsOf(owners.attacker),
          .defPjScore = partRatingsOf(owners.defender),
          .atkGeneral = officersOf(owners.attacker, attacker),
          .defGeneral = officersOf(owners.defender, defender),
          .atkShipId = atk.ship.id,
          .defShipId = def.ship.id,
          .atkShipName = atk.ship.name,
          .defShipName = def.ship.name,
          .atkShipLv = atk.ship.level,
          .defShipLv = def.ship.level,
          .atkShipGrade = atk.ship.grade,
          .defShipGrade = def.ship.grade,
          .atkShipPoint = atk.shipPoint,
          .defShipPoint = def.shipPoint,
          .atkLooks = looksOfOwner(attacker),
          .defLooks = looksOfOwner(defender)};
}

ArenaReportDetail ownCopyOf(ArenaReportDetail fight, bool isAttacker) {
  const bool hasWon = (fight.result == 1) == isAttacker;
  fight.type = 1;
  fight.reportType = !isAttacker;
  if (hasWon)
    fight.loseReason = 0;
  else if (fight.loseReason == 0)
    fight.loseReason = whyLost(fight, isAttacker);
  if (!isAttacker) fight.itemList.clear();
  return fight;
}

const FightReportDetail* findFightReport(const World& world, RoleId owner, std::int64_t id) {
  const State* role = findRole(world, owner);
  if (!role || !holds(*role, id)) return nullptr;
  const auto& fights = world.all<FiledReport>().at(id).fight;
  return fights.empty() ? nullptr : &fights.front();
}

void fileFightReport(World& world, const FightReportDetail& report) {
  fileFor(world, report, report.atkId);
  fileFor(world, report, report.defId);
  const bool wasGarrison =
      report.type == GameDef::TROOP_PLAYER && report.battleFieldId != report.defId;
  if (wasGarrison && report.fight.result == 0) fileFor(world, report, report.battleFieldId);
}

ScoutReportDetail fileScoutReport(Player& p, ScoutReportDetail report) {
  auto& filed = file(p, {.type = ScoutReport,
                         .read = 1,
                         .otherId = report.targetId,
                         .otherName = report.name,
                         .otherLv = report.lv,
                         .pos = report.pos});
  report.id = filed.id;
  report.sendTime = std::int64_t(p.world.now);
  filed.scout = {report};
  return report;
}

void describeDefender(const World& world, const Troop& troop, ScoutReportDetail& report) {
  report.targetPower = troop.power();
  report.unitList = troop.units();
  report.generalList = officersOf(findRole(world, troop.owner), troop);
}

}  // namespace server
