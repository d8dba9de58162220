/*
 * Keeps the record of who holds which city office, fed by server answers and pushes. Full lists
 * replace what the session stores, while a single change goes through change, which updates the
 * map of holders and the list of ours together. The queries join that map with the office table,
 * so an office without an entry in the map reads as vacant.
 */
#include <algorithm>

#include "kite/core/find.h"
#include "kite/event/bag/red_packet.h"
#include "kite/event/city/city.h"
#include "kite/event/corps/corps.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/city/city_war_manager.h"

namespace kite {

void CityOffices::registerAll() {
  const auto changed = [this](auto& message) { change(message.type, message.info); };
  on<CityAllOfficeListRsp>([this](auto& answer) {
    _session->holders.clear();
    for (const auto& office : answer.infoList) _session->holders[office.officeId] = office;
  });
  on<CityTeamOfficeListRsp>(set(_session->ours, &CityTeamOfficeListRsp::infoList));
  // The offices go with their cities.
  on<CityLineOccupyNotify>([this] {
    if (isOpen<JobSettingMod>()) reqCityTeamOfficeListReq();
  });
  on<CitySetOffcieRsp>(changed, tip("commander_result_success_text"));
  on<CityOfficeNotify>(changed);
  on<CityNationMailNumRsp>(set(_session->noticesLeft, &CityNationMailNumRsp::num));
  on<CityNationMailRsp>(set(_session->noticesLeft, &CityNationMailRsp::num),
                        ifOk(&CityNationMailRsp::result, tip("mail_1038"),
                             closes<SmallHornMod, TeamCityMod, TeamMod>()));
  on<EventName::SEND_OFFICE_NOTICE>(
      [this](auto& notice) { reqCityNationMailReq(notice.context, notice.officeId); });
}

void CityOffices::change(std::int32_t type, const CityOfficeRecord& office) {
  // Erasing first means that a type other than 0 leaves the office vacant. The list of ours is
  // only patched in place: an office that is not in it is not added.
  _session->holders.erase(office.officeId);
  if (type == 0) _session->holders[office.officeId] = office;
  for (auto& ours : _session->ours)
    if (ours.officeId == office.officeId) ours = office;
}

const CityOfficeRecord* CityOffices::getOfficeInfo(std::int32_t officeId) const {
  return findIn(_session->holders, officeId);
}

std::vector<std::int32_t> CityOffices::getOfficeList(std::int32_t mapId) const {
  std::vector<std::int32_t> ids;
  for (const auto& office : config<ChengShiGuanZhiCfg>())
    if (office.kuafu == mapId && office.id != getPresidentId(mapId)) ids.push_back(office.id);
  // False sorts before true, so held offices lead, and the table's order decides within each
  // group. A held office of order 3 thus comes before a vacant one of order 1. The find needs no
  // null check because the ids were taken from the same table.
  std::ranges::stable_sort(ids, {}, [&](std::int32_t id) {
    return std::pair(!getOfficeInfo(id), config<ChengShiGuanZhiCfg>().find(id)->order);
  });
  return ids;
}

std::vector<const ChengShiGuanZhiCfg*> CityOffices::officesOf(std::int64_t roleId) const {
  std::vector<const ChengShiGuanZhiCfg*> held;
  for (const auto& office : config<ChengShiGuanZhiCfg>())
    if (const auto* holder = getOfficeInfo(office.id); holder && holder->id == roleId)
      held.push_back(&office);
  return held;
}

std::string CityOffices::namesOf(std::int64_t roleId) const {
  std::string names;
  // The separator goes in front of the second and later names only, so one office gives its bare
  // name and none gives an empty text.
  for (const auto* office : officesOf(roleId))
    names += (names.empty() ? "" : getLang("common_10034") + " ") + getLang(office->name);
  return names;
}

}  // namespace kite
