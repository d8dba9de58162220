/*
 * Fights the bouts of the arena and of fair play and keeps their reports. The duel is run by
 * fightBout, which gives a winning player the prize and passes the description to file; that puts
 * it on the lists of the players involved and, for a public bout, on the top-ten list. A report is
 * stored once for all its readers and goes when the last of them is taken off. Requests to read,
 * delete and share find reports by way of these lists.
 */
#include "server/arena/reports.h"

#include "kite/message/arena/fair_play.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/rows.h"
#include "server/service/reports.h"
#include "server/topics.h"

namespace server {
namespace {

constexpr std::size_t longestList = 20;
constexpr std::int32_t arenaDuel = 190, fairPlayDuel = 191;  // the subjects of their deeds
constexpr RoleId everybody = 0;                              // the reader of the top-ten list

// A report is kept for as long as it is on somebody's list.
struct BoutReport {
  std::int64_t id = 0;
  std::int32_t readType = ArenaReport;
  ArenaReportDetail detail;
  std::map<RoleId, bool> isReadBy;
  Audiences sharedWith;  // besides those whose list it is on
};

// A report is on a list when isReadBy has a key for the reader; the value tells only whether it
// was read. The order matters to file, which drops the first one.
std::vector<std::int64_t> listOf(const World& world, RoleId reader, std::int32_t readType) {
  std::vector<std::int64_t> ids;  // the oldest first
  for (const auto& report : world.all<BoutReport>())
    if (report.readType == readType && report.isReadBy.contains(reader)) ids.push_back(report.id);
  return ids;
}

bool isListed(const World& world, RoleId reader, std::int64_t id, std::int32_t readType) {
  const auto* report = world.all<BoutReport>().find(id);
  return report && report->readType == readType && report->isReadBy.contains(reader);
}

// Other readers keep the report. With the last one gone, the battle is released before the
// erasing, because its id is read from the report.
void takeOffList(World& world, RoleId reader, std::int64_t id) {
  auto& report = world.all<BoutReport>().change(id);
  report.isReadBy.erase(reader);
  if (!report.isReadBy.empty()) return;
  releaseReport(world, report.detail.battleId);
  world.all<BoutReport>().erase(id);
}

std::vector<ArenaReportBrief> briefsOf(const World& world, RoleId reader, std::int32_t readType) {
  std::vector<ArenaReportBrief> briefs;
  for (const auto id : listOf(world, reader, readType)) {
    const auto& report = world.all<BoutReport>().at(id);
    const auto& fight = report.detail;
    briefs.push_back({id, required(report.isReadBy, reader), fight.challengeTime,
                      fight.atkerId == reader ? "" : fight.atkerName, fight.defId, fight.defName,
                      fight.result});
  }
  return briefs;
}

void sendLists(World& world, RoleId reader, std::int32_t readType) {
  auto own = briefsOf(world, reader, readType);
  // Fair play has no top-ten list, so only the arena's answer carries a second one.
  if (readType == FairPlayReport) return tell(world, reader, FairPlayReportRsp{std::move(own)});
  tell(world, reader, ArenaReportRsp{std::move(own), briefsOf(world, everybody, readType)});
}

void file(World& world, const ArenaReportDetail& detail, const BoutTerms& terms) {
  std::vector<RoleId> readers;
  for (const RoleId side : {detail.atkerId, detail.defId})
    if (isHuman(side)) readers.push_back(side);
  if (terms.isPublic) {
    readers.push_back(everybody);
    openReport(world, detail.battleId, Audience::of({TopicKind::Everyone}));
  }
  // Without a player on either side, a bout that is not public would be on no list, so no report
  // is made.
  if (readers.empty()) return;

  auto& report = world.all<BoutReport>().add();
  report.readType = terms.readType;
  report.detail = detail;
  report.detail.id = report.id;
  // One hold for the whole report, however many readers it has; takeOffList gives it back.
  holdReport(world, detail.battleId);
  for (const RoleId reader : readers) {
    report.isReadBy[reader] = false;
    // The new report is already counted: with 20 before it, the list has 21 and its oldest goes.
    const auto ids = listOf(world, reader, terms.readType);
    if (ids.size() > longestList) takeOffList(world, reader, ids.front());
  }
  // A loop of its own, because everybody comes last in readers, and lists sent any earlier would
  // lack the new report in the top ten.
  for (const RoleId reader : readers)
    if (reader != everybody) sendLists(world, reader, terms.readType);
}

void shareWith(Player& owner, const ReportLink& link, const Audience& readers) {
  // A link of another kind, or to a report that is not on the owner's list, is passed over without
  // a refusal.
  if (!link.readType || !isListed(owner.world, owner.id, link.report, *link.readType)) return;
  auto& report = owner.world.all<BoutReport>().change(link.report);
  // Both steps are needed: sharedWith is what mayRead asks for the description, and openReport
  // opens the battle itself.
  admit(report.sharedWith, readers);
  openReport(owner.world, report.detail.battleId, readers);
}

// The two sides may read a report even after deleting it from their own list, as long as another
// list keeps it.
bool mayRead(const Player& p, const BoutReport& report) {
  return report.detail.atkerId == p.id || report.detail.defId == p.id ||
         report.isReadBy.contains(everybody) || isAmong(p.world, p.id, report.sharedWith);
}

ArenaReportDetail forOnlookers(ArenaReportDetail detail) {
  detail.type = 2;
  detail.itemList.clear();
  return detail;
}

ArenaReadReportRsp read(Player& p, const ArenaReadReportReq& request) {
  const auto [id, readType] = request;
  auto reports = p.world.all<BoutReport>();
  // An id of 0 marks the whole list as read and returns no report.
  if (id == 0) {
    for (const auto own : listOf(p.world, p.id, readType))
      reports.change(own).isReadBy[p.id] = true;
    return {readType};
  }
  // The player's own list comes first. A report found only on the top-ten list is shown as to an
  // onlooker, without the prize, and is not marked as read.
  if (!isListed(p.world, p.id, id, readType)) {
    if (!isListed(p.world, everybody, id, readType)) refuse(Code::ReportGone);
    return {readType, id, {forOnlookers(reports.at(id).detail)}};
  }
  reports.change(id).isReadBy[p.id] = true;
  const auto& detail = reports.at(id).detail;
  auto own = ownCopyOf(detail, detail.atkerId == p.id);
  // The player's officers and carriers take no part in fair play, so they are no reason.
  if (readType == FairPlayReport && own.loseReason != TooFewUnits) own.loseReason = 0;
  // In the arena the injured fight as well, and in fair play they defend, so repairs are no remedy.
  if (own.loseReason == TooFewUnits && (readType == ArenaReport || detail.defId == p.id))
    own.loseReason = TooFewInArena;
  return {readType, id, {std::move(own)}};
}

const Feature boutReports([] {
  answer<ArenaReportReq>([](Player& p, auto&) { sendLists(p.world, p.id, ArenaReport); });
  answer<FairPlayReportReq>([](Player& p, auto&) { sendLists(p.world, p.id, FairPlayReport); });
  answer<ArenaReadReportReq>(read);
  onShare(shareWith);
  answer<ArenaDelReportReq>([](Player& p, auto& m) {
    if (m.id != 0 && !isListed(p.world, p.id, m.id, m.readType)) refuse(Code::ReportGone);
    // The loop runs over a vector of its own, so it goes on undisturbed while reports are erased.
    // An id of 0 takes off all of this type.
    for (const auto id : listOf(p.world, p.id, m.readType))
      if (m.id == 0 || id == m.id) takeOffList(p.world, p.id, id);
    return ArenaDelReportRsp{m.readType, m.id};
  });
  answer<ArenaShareReportReq>([](Player& p, auto& m) {
    if (!isListed(p.world, m.roleId, m.reportId, m.readType)) refuse(Code::ReportGone);
    const auto& report = p.world.all<BoutReport>().at(m.reportId);
    if (!mayRead(p, report)) refuse(Code::ReportGone);
    auto detail = forOnlookers(report.detail);
    detail.reportType = detail.defId == m.roleId;
    return ArenaShareReportRsp{std::move(detail), m.readType};
  });
});

}  // namespace

// The contestant keeps a pointer to the role, so the role must outlive it; fightOpponent holds its
// changed copies until the bout is over.
Contestant contestantOf(const State& role, const WeaponFormation& lineUp) {
  const bool isArmed = hasAmmo(role, lineUp);
  return {troopOf(role, lineUp), &role, {isArmed ? lineUp.ammoInfo.key : 0, isArmed}};
}

FightResV2 fightBout(World& world, const Contestant& attacker, const Contestant& defender,
                     const BoutTerms& terms) {
  const auto purpose = terms.readType == ArenaReport ? arenaDuel : fairPlayDuel;
  const Duel fought = duel(world, attacker.troop, defender.troop, {.purpose = purpose});
  FightResV2 result{.result = fought.attackerWon(), .fightReward = {.star = fought.stars}};
  if (const auto* stored = findReport(world, fought.reportId)) result.record = replay(*stored);

  auto detail =
      describeDuel(world, attacker.troop, defender.troop, fought, {attacker.role, defender.role});
  detail.atkAmmo = attacker.ammo;
  detail.defAmmo = defender.ammo;
  if (!defender.role) detail.defLv = defender.robotLevel;
  // The prize goes only to a player who attacked and won. It is entered in the detail before file
  // stores its copy.
  if (fought.attackerWon() && isHuman(attacker.troop.owner)) {
    Player winner(world, attacker.troop.owner);
    giveAll(winner, terms.prize);
    result.fightReward.itemList = terms.prize;
    for (const auto& [id, count] : terms.prize) detail.itemList.push_back({id, count});
  }
  file(world, detail, terms);
  return result;
}

}  // namespace server
