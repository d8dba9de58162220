/*
 * Keeps the newest scouting report of each tile and convoy in the session and writes it to device
 * storage. Saving sorts a report into one of two maps, by position or by player and team, and
 * stores both maps as text. Loading runs on PlayerEnterMainRsp, drops reports of other roles or
 * past their lifetime, and writes the rest back. The getters only look into the session.
 */
#include "kite/manager/armory/scout_cache.h"

#include "engine/storage.h"
#include "kite/core/find.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/login/login.h"
#include "kite/message/world/troop_kind.h"

namespace kite {
namespace {

constexpr auto tilesKey = "ScoutReports", convoysKey = "ScoutTradeReports";

void dropUseless(std::map<std::int64_t, CachedScout>& reports) {
  std::erase_if(reports, [](auto& each) {
    // A report sent at 1000 passes at server time 1600 and is dropped after that. Loading as one
    // role also removes the other roles' reports from the device.
    return each.second.scoutedBy != the<RoleManager>().getRoleId() ||
           each.second.age() > CachedScout::lifetime;
  });
}

}  // namespace

void ScoutCache::registerAll() { on<PlayerEnterMainRsp>(&ScoutCache::loadScoutReportInfo); }

void ScoutCache::saveScoutReportInfo(const ScoutReportDetail& report) {
  const bool isConvoy =
      report.type == GameDef::TROOP_IN_TRADE || report.type == GameDef::TROOP_TRADE_BACK;
  // A target seen for the first time gets an empty entry with sendTime 0, so the comparison below
  // lets its report through.
  auto& held = isConvoy ? _session->convoys[report.tong][report.tie] : _session->tiles[report.pos];
  // An older report that is read again in the mail does not replace a newer one.
  if (report.sendTime < held.sendTime) return;
  // The values follow the order of CachedScout's fields; a field added there in the middle has to
  // be added here at the same place.
  held = {report.pos,         report.sendTime,    report.type,      report.name,
          report.generalList, report.targetPower, report.unitList,  report.baoshi,
          report.mapId,       report.head,        report.garrisons, the<RoleManager>().getRoleId(),
          report.seenId};
  the<engine::Storage>().setText(tilesKey, storedText(_session->tiles));
  the<engine::Storage>().setText(convoysKey, storedText(_session->convoys));
}

void ScoutCache::loadScoutReportInfo() {
  auto& storage = the<engine::Storage>();
  if (readStored(storage.text(tilesKey), _session->tiles)) {
    dropUseless(_session->tiles);
    storage.setText(tilesKey, storedText(_session->tiles));
  }
  if (readStored(storage.text(convoysKey), _session->convoys)) {
    std::erase_if(_session->convoys, [](auto& each) { return each.second.empty(); });
    for (auto& [playerId, reports] : _session->convoys) dropUseless(reports);
    storage.setText(convoysKey, storedText(_session->convoys));
  }
}

const CachedScout* ScoutCache::getScoutReportInfo(std::int32_t pos) const {
  return findIn(_session->tiles, pos);
}

const CachedScout* ScoutCache::getScoutTradeReportInfo(std::int64_t playerId,
                                                       std::int64_t teamId) const {
  const auto* reports = findIn(_session->convoys, playerId);
  // An unknown player and an unknown team both give null.
  return reports ? findIn(*reports, teamId) : nullptr;
}

const ManagerRow<ScoutCache> scoutCacheRow;

}  // namespace kite
