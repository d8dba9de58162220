/*
 * Stores the holders of territories by the position of their tower, and the player's scan and
 * donation data as one optional answer. Lookups by tile or by id are translated step by step into
 * a lookup by tower. The holders are requested at the first map view of a session and again at
 * midnight, and notices update them in between. Scan and donation answers change the player's data
 * only after it has been received in full once.
 */
#include "kite/manager/world/manor_manager.h"

#include "kite/event/world/map.h"
#include "kite/event/world/map_events.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/tile_map.h"

namespace kite {

static const ManagerRow<ManorManager> manorManagerRow;

void ManorManager::registerAll() {
  const auto redraw = [] { dispatchEvent(EventName::MAP_OBJECTS_CHANGE{}); };
  // Handlers below hold this reference, so the field has to stay at the same address for as long
  // as they are registered.
  auto& self = _session->self;
  on<MapViewPlayerRsp>([this] {
    // The exchange sets the flag and yields its old value, so later map views in the session do
    // not ask again.
    if (!std::exchange(_session->hasAsked, true)) reqManorInfo();
  });
  on<ManorInfoRsp>(apply(_session->holders, &ManorInfoRsp::infoList), redraw);
  on<ManorInfoNotify>(apply(_session->holders, &ManorInfoNotify::infoList), redraw);
  on<ManorSelfInfoRsp>(keep(self));
  on<ManorScanRsp>(
      [&self](auto& scan) {
        // A scan brings no donations, so those already held are carried over. Without earlier data
        // there is nothing to complete, and the scan is not stored.
        if (self)
          self = {scan.infoList, scan.curEnergy, scan.time,
                  scan.lastTime, scan.scanNum,   self->donateList};
      },
      unlessOpen<ManorActMod>(received()));
  on<ManorDonateRsp>([&self](auto& donation) {
    if (!self) return;
    // Removing the old entry keeps one per type, which getDonateCount() relies on. The new count
    // replaces the old: 3 followed by an answer of 4 gives 4, not 7.
    std::erase_if(self->donateList, [&](auto& count) { return count.key == donation.type; });
    self->donateList.push_back({donation.type, donation.count});
    self->scanEnergy = donation.curEnergy;
    self->time = donation.time;
  });
  // Stamps the report with the time of its arrival, converted from seconds to milliseconds.
  on<ManorScoutRsp>([](auto& report) { report.receiveTime = {getTimerS() * 1000}; });
  on<ManorRewardRsp>(received());
  on<ManorBonusStateNotify>(set(_session->rewardState, &ManorBonusStateNotify::state));
  askAt(When::Midnight, ManorInfoReq{});  // the bonus can be claimed again
}

const ManorInfo* ManorManager::getTeamInfoByManorPos(std::int32_t tower) const {
  return _session->holders.find(tower);
}

const ManorInfo* ManorManager::getTeamInfoByManorId(std::int32_t id) const {
  // An id that the configuration does not know gives null, just like a territory without a holder.
  const auto* territory = config<JunTuanLingDiCfg>().find(id);
  return territory ? getTeamInfoByManorPos(towerOf(*territory)) : nullptr;
}

const ManorInfo* ManorManager::getTeamInfoByPos(std::int32_t pos) const {
  // Any tile of a territory leads to its id, and from there to the tower under which the holder is
  // stored.
  const auto* territory = territoryAt(pos);
  return territory ? getTeamInfoByManorId(territory->id) : nullptr;
}

bool ManorManager::isOurs(std::int32_t tower) const {
  const auto* holder = getTeamInfoByManorPos(tower);
  // A territory without a holder is not ours; the check also protects the access to the corps id.
  return holder && TeamManager::checkIsSameTeam(holder->corpsId);
}

std::string ManorManager::getHolderName(std::int32_t tower) const {
  const auto* holder = getTeamInfoByManorPos(tower);
  return holder ? subColorStr(holder->corpsName) : getLang("manor_free");
}

std::vector<ManorInfo> ManorManager::getMyManor() const {
  // The result holds copies, so it stays valid when a notice changes the holders.
  return _session->holders.view(
      [](auto& holder) { return the<TeamManager>().checkIsSameTeam(holder.corpsId); });
}

std::vector<std::int32_t> ManorManager::getMyTowerByColor(std::int32_t color) const {
  std::vector<std::int32_t> ids;
  // Finds the territory through the map object at the tower's position; a holder without a
  // matching row is left out.
  for (const auto& holder : getMyManor())
    if (const auto* row = config<JunTuanLingDiCfg>().find(tileMap().objectAt(holder.pos));
        row && row->pinzhi == color)
      ids.push_back(row->id);
  return ids;
}

std::int64_t ManorManager::getOutputVal(std::int32_t id) {
  std::int64_t sum = 0;
  if (const auto* territory = config<JunTuanLingDiCfg>().find(id))
    for (const auto& item : territory->reward) sum += item.count;
  return sum;
}

std::int32_t ManorManager::getDonateCount(std::int32_t type) const {
  // 0 stands both for no donation and for data that has not arrived; getSelfInfo() tells them
  // apart.
  if (!_session->self) return 0;
  const auto found = std::ranges::find(_session->self->donateList, type, &KeyInt32::key);
  return found == _session->self->donateList.end() ? 0 : found->value;
}

}  // namespace kite
