/*
 * Applies the server's read and delete answers to a box of reports and finds the names to show for
 * opponents. An answer passes the check of its read type before it changes the box or opens a
 * report window. In both kinds of answer, id 0 addresses the whole box.
 */
#include "kite/manager/arena/arena_reports.h"

#include "kite/config/arena/arena.h"
#include "kite/event/arena/arena.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/manager/arena/fair_play_manager.h"

namespace kite {

static const NameTable robotNames = nameTable<JJCaidiannaoCfg>(NameOrder::ArenaRobots);

std::string arenaNameOf(std::int64_t id, std::string sentName) {
  // The range is checked before the cast; otherwise an id such as 4294967297 would be cut to 1 and
  // could take a robot's name.
  const auto* robot =
      id <= INT32_MAX && id > 0 ? config<JJCaidiannaoCfg>().find(std::int32_t(id)) : nullptr;
  return robot ? getLang(robot->name) : std::move(sentName);
}

ArenaReports& arenaReportsOf(std::int32_t readType) {
  return readType == FairPlayReport ? the<FairPlayManager>().reports : the<ArenaManager>().reports;
}

void ArenaReports::registerAll() {
  on<ArenaReadReportRsp>(&ArenaReports::onRead, ifStillWanted([this](auto& answer) {
    // An answer that marks all reports as read may bring no detail, and then there is nothing to
    // open.
    if (answer.readType != _readType || answer.reportDetail.empty()) return;
    const auto& detail = answer.reportDetail.front();
    open(ArenaReportMod{detail.type == 1 ? GameDef::ARENA_REPORT_TYPE_1
                                         : GameDef::ARENA_REPORT_TYPE_2,
                        detail, _readType},
         Reopen::Yes);
  }));
  on<ArenaDelReportRsp>(&ArenaReports::onDeleted);
}

void ArenaReports::replace(const std::vector<ArenaReportBrief>& briefs) {
  auto named = briefs;
  for (auto& brief : named) brief.defName = arenaNameOf(brief.defId, brief.defName);
  _box->replace(named);
  _box->putUnreadFirst();
}

void ArenaReports::onRead(ArenaReadReportRsp& answer) {
  if (answer.readType != _readType) return;
  if (answer.id == 0) {
    _box->markAllRead([](auto&) { return true; });
    return showTip("mail_all_read");
  }
  // The report counts as read even if the answer has no detail to keep.
  _box->markRead(answer.id);
  if (!answer.reportDetail.empty()) _box->keepDetail(answer.reportDetail.front());
}

void ArenaReports::onDeleted(ArenaDelReportRsp& answer) {
  if (answer.readType != _readType) return;
  // A single report disappears without a tip; only emptying the box shows one.
  if (answer.id != 0) return _box->erase({answer.id});
  _box->replace({});
  showTip("mail_1031");
}

}  // namespace kite
