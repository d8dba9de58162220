/*
 * Keeps the reports of one login: briefs and fight details in a box, scout reports in a map by id
 * with a second map from tile to id. Most handlers change the box first, then send the unread
 * count, and open a window last, so a report is filed even if the player has moved on. Reports
 * shared by others are only shown and never enter the box. The request methods note beforehand
 * which answers are expected and how the next scout report is to be shown.
 */
#include "kite/manager/service/reports.h"

#include "kite/config/armory/armory.h"
#include "kite/core/find.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/event_name.h"
#include "kite/event/service/mail.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/armory/scout_cache.h"
#include "kite/rule/world/raid.h"

namespace kite {

using namespace GameDef;
namespace {

// A march ends long after it was sent, and an attack comes when the player is busy elsewhere.
void tellOutcome(const ReportBrief& brief) {
  if (brief.type == ScoutReport) return;
  const bool hasWon = brief.result == 1;
  const char* key = brief.type == AttackReport
                        ? (hasWon ? "mail_attack_won_notice" : "mail_attack_lost_notice")
                        : (hasWon ? "mail_defense_won_notice" : "mail_defense_lost_notice");
  const auto text = getLang(key, subColorStr(nameOf(brief.otherId, brief.otherName)));
  // A win over someone who isn't a player gets a passing line. Each defeat, and each fight against
  // a player, gets a bulletin that leads to the mail.
  const bool isRoutine = hasWon && !isPlayerId(brief.otherId);
  isRoutine ? the<TipsWordManager>().showWord(text) : showBulletin(text, Bulletin::News, "MailMod");
}

}  // namespace

void Reports::registerAll() {
  auto& box = _session->box;
  // Reads the box when it is called, so it has to stand after the handler that changes the box.
  const auto recount = [&box] {
    dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"MailMod", 1, box.unread()});
  };
  on<ReportBriefRsp>([&box](auto& answer) { box.replace(answer.reportList); }, recount);
  // Deletions follow additions, so an id in both lists ends up removed. The outcome is still told
  // for each brief that was pushed.
  on<ReportBriefNotify>(
      [&box](auto& push) {
        box.add(push.reportBriefList);
        box.erase(push.deleteList);
      },
      recount, [](auto& push) { std::ranges::for_each(push.reportBriefList, tellOutcome); });
  on<ReportFightInfoRsp>([&box](auto& answer) { box.keepDetail(answer.report); }, recount,
                         ifStillWanted([](auto& answer) {
                           open(FightReportMod{MAIL_REPORT_TYPE_1, answer.report}, Reopen::Yes);
                         }));
  on<ReportScoutInfoRsp>(&Reports::onScoutReport, recount);
  on<ReportShareFightInfoRsp>(ifStillWanted([](auto& shared) {
    open(FightReportMod{MAIL_REPORT_TYPE_3, shared.report, shared.roleId, shared.roleName},
         Reopen::Yes);
  }));
  on<ReportShareScoutInfoRsp>(ifStillWanted([](auto& shared) {
    // A shared report doesn't pass through onScoutReport(), so its trade name is filled in here.
    shared.report.tradeName = nameOf(shared.report.tradeId, shared.report.tradeName);
    open(SpyMailMod{MAIL_REPORT_TYPE_3, shared.report, shared.roleId, shared.roleName},
         Reopen::Yes);
  }));
  on<ReportReadAllRsp>(
      [&box](auto& answer) {
        box.markAllRead([&](auto& brief) {
          // Splits the briefs in two: the scout category marks those whose targetType is
          // ScoutReports, and any other category marks all the rest.
          return (brief.targetType == ScoutReports) == (answer.reportCate == ScoutReports);
        });
      },
      recount);
  on<ReportCollectRsp>(
      [&box](auto& answer) {
        // The brief may be gone by the time the answer comes; the tip is shown all the same.
        if (auto* brief = box.find(answer.id)) brief->collected = answer.type;
        showTip(answer.type == 0 ? "mail_1029" : "mail_1030");
      },
      recount);
  on<ReportDeleteRsp>(
      [&box](auto& answer) {
        box.erase(answer.idDelList);
        // An id of 0 or 1 stands for a deletion of several reports, any other for a single one.
        // What is removed comes from idDelList in both cases.
        const bool several = answer.id == 0 || answer.id == 1;
        showTip(several ? "mail_1082" : "mail_remove_surcess_tips");
      },
      recount);
  on<FightReportRsp>(ifStillWanted([](auto& replay) {
    open(FightMod{.data = replay.data, .isReport = true, .ownSide = replay.ownSide});
  }));
  askAt(When::Entry, ReportBriefReq{});  // for the badge on the main screen
}

// The names are completed first because the report is then copied into the session and handed to
// the scout cache. A tile points to its latest report only; earlier ones can still be found by id.
void Reports::onScoutReport(ReportScoutInfoRsp& answer) {
  auto& report = answer.report;
  report.name = nameOf(report.targetId, report.name);
  report.tradeName = nameOf(report.tradeId, report.tradeName);
  _session->scouted[report.id] = report;
  _session->scoutedAt[report.pos] = report.id;
  _session->box.markRead(report.id);
  the<ScoutCache>().saveScoutReportInfo(report);
  const auto show = [&] { open(SpyMailMod{MAIL_REPORT_TYPE_1, report}, Reopen::Yes); };
  // The choice holds for one answer: reading it puts the default back, so a later report opens by
  // itself again. ByTheAsker matches neither test below and opens nothing.
  const auto shown = std::exchange(_session->nextScout, Shown::InItsWindow);
  if (shown == Shown::InItsWindow) show();
  if (shown == Shown::IfStillWanted) ifStillWanted(show)(answer);
}

// Everything that isn't a scout report counts as a battle. Collection matches no brief here and
// gives an empty list; getAllCollectedInfo() serves that tab.
std::vector<ReportBrief> Reports::getReportBriefInfo(std::int32_t tab) const {
  return _session->box.briefs(
      [tab](auto& brief) { return tab == (brief.type == ScoutReport ? Scouting : Battles); });
}

std::vector<ReportBrief> Reports::getAllCollectedInfo() const {
  return _session->box.briefs([](auto& brief) { return brief.collected == 1; });
}

bool Reports::isCollected(std::int64_t id) const {
  const auto* brief = getReportBriefListById(id);
  return brief && brief->collected == 1;
}

const ScoutReportDetail* Reports::getSpyReportIdObj(std::int64_t id) const {
  return findIn(_session->scouted, id);
}

// Goes from the tile to an id and from there to the report, so both lookups give the same object.
// Null if the tile was never scouted in this login.
const ScoutReportDetail* Reports::getSpyReportPosObj(std::int32_t pos) const {
  const auto found = _session->scoutedAt.find(pos);
  return found == _session->scoutedAt.end() ? nullptr : getSpyReportIdObj(found->second);
}

// Sums in double, so large armies can't overflow on the way, and fits the total into the integer
// at the end. With 50 units of zhanli 120 and 10 of 80 the result is 6800. Units without a config
// row add nothing.
std::int64_t Reports::calculateArmyPower(const std::vector<WeaponUnit>& units) {
  double power = 0;
  for (const auto& unit : units)
    if (const auto* row = config<WuQiCfg>().find(unit.id))
      power += double(row->zhanli) * double(unit.amount);
  return fitted<std::int64_t>(power);
}

// The id doesn't tell whether a fight or a scout report will come back, so both answers are
// expected. The way of showing is set before the request goes out.
void Reports::reqGetReportDetailInfo(std::int64_t id) {
  _session->nextScout = Shown::IfStillWanted;
  the<Answers>().expect({opcodeOf<ReportFightInfoRsp>(), opcodeOf<ReportScoutInfoRsp>()});
  request(ReportInfoReq{id});
}

void Reports::reqReportShareInfoReq(std::int64_t roleId, std::int64_t reportId) {
  the<Answers>().expect({opcodeOf<ReportShareFightInfoRsp>(), opcodeOf<ReportShareScoutInfoRsp>()});
  request(ReportShareInfoReq{roleId, reportId});
}

void Reports::reqFightReportReq(std::int64_t battleId) {
  requestOnce<FightReportRsp>(FightReportReq{battleId}, battleId);
}

// The key is computed from the time, so the time has to be set first. The target is a copy, and
// the caller's stays as it was. The way of showing changes only if requestOnce() reports success,
// so a refused repeat doesn't alter it for the report already under way.
void Reports::reqScout(ScoutReq target, Shown shown) {
  target.time = std::int64_t(getServerTime());
  target.key = scoutKey(target.time);
  if (requestOnce<ReportScoutInfoRsp>(target, target.pos)) _session->nextScout = shown;
}

// Here the troop marks the request, not a tile as in reqScout().
void Reports::reqTradeScout(const ReportScoutTradeReq& convoy, Shown shown) {
  if (requestOnce<ReportScoutInfoRsp>(convoy, convoy.troopId)) _session->nextScout = shown;
}

}  // namespace kite
