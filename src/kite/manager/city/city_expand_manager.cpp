/*
 * Holds what the server tells about city facilities and pubs, and works out the figures shown for
 * them. Handlers write answers and pushes into the session, and the lookups by city read from
 * there, so they find nothing until an answer has come. Seats start from a pub's info and are then
 * patched by member pushes, both through seat(). Descriptions and the days until opening are
 * computed from config tables instead.
 */
#include "kite/manager/city/city_expand_manager.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/event/city/city.h"
#include "kite/event/role/identity.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"

namespace kite {

const ManagerRow<CityExpandManager> cityExpandManagerRow;

void CityExpandManager::registerAll() {
  on<CityEpBuildInfoRsp>([this](auto& answer) {
    // The city's old levels go first, so a facility that the answer leaves out falls back to level
    // 0. Other cities keep theirs.
    std::erase_if(_session->levels, [&](auto& each) { return each.first.first == answer.id; });
    for (const auto& [facility, level] : answer.list)
      _session->levels[{answer.id, facility}] = level;
  });
  on<CityEpBuildUpLevelRsp>(
      [this](auto& answer) { _session->levels[{answer.id, answer.info.key}] = answer.info.value; },
      tip("team_1124"));
  on<CityEpSetDefendRsp>(
      ifOk(&CityEpSetDefendRsp::result, tip("codeWord_47"), closes<CityEpDefendMod>()));
  registerPubs();
}

void CityExpandManager::registerPubs() {
  on<CityEpPubListRsp>(keep(_session->pubs));
  on<CityEpPubInfoRsp>([this](auto& answer) {
    // The seats of every city go, so the map then holds just the pub that was asked for, until
    // pushes add to it.
    _session->seats.clear();
    seat(answer.id, answer.list);
    _session->events = answer.events;
    _session->experience = {answer.exp, answer.speed};
  });
  on<CityEpPubMemberNotify>([this](auto& push) {
    seat(push.id, push.list);
    _session->events = push.events;
  });
  on<CityEpJoinPubRsp>([this](auto& answer) {
    // The visit is taken over whatever the result; only the tip depends on it.
    _session->visit = {answer.times, answer.id};
    if (answer.result == 1) showTip(answer.type == 0 ? "cityExpand_29" : "cityExpand_30");
  });
  on<CityEpExpNotify>(keep(_session->experience));
  on<CityEpBaseInfoRsp>(keep(_session->visit));
  askAt(When::Midnight, CityEpBaseInfoReq{});  // the visits of the day start anew
  on<CityEpPubKickOutNotify>([this] { _session->seats.clear(); });
  // The event is a question: whoever raised it reads the city from it afterwards.
  on<EventName::SITTING_PUB>([this](auto& question) { question.cityId = getSitPubCityId(); });
}

// A guest has one seat, and a record without a guest empties its seat.
void CityExpandManager::seat(std::int32_t cityId, const std::vector<CityPubSeat>& seats) {
  for (const auto& taken : seats) {
    // Frees the guest's old seat, in whatever city, and the seat's old guest. If A in seat 1 and B
    // in seat 2 change places, the record for seat 1 removes both and seats B, and the one for
    // seat 2 then seats A.
    std::erase_if(_session->seats, [&](auto& each) {
      return each.second.roleId == taken.roleId || each.first == InCity(cityId, taken.num);
    });
    if (taken.roleId != 0) _session->seats[{cityId, taken.num}] = taken;
  }
}

std::int32_t CityExpandManager::getEpBuildLevel(std::int32_t cityId, std::int32_t facility) const {
  const auto found = _session->levels.find({cityId, facility});
  return found == _session->levels.end() ? 0 : found->second;
}

std::string CityExpandManager::getBuildPropertyDesc(const ChengShiCfg& city, std::int32_t facility,
                                                    std::int32_t level) {
  constexpr std::int64_t taxedResources = 5;
  const auto* row = config<CityEpFcltyCfg>().find(facility);
  // The level rows below are read without a check of their own, so the test for a cost at this
  // level has to stay ahead of them.
  if (!row || !facilityCost(facility, level)) return {};
  switch (facility) {
    case FacilityHall:
      return getLang(row->desc, facilityLimit(level));
    case FacilitySecurity: {
      // The values are picked by the city's jibie, so one facility level can read differently from
      // city to city.
      const auto& security = *config<CityEpSecurityCfg>().find(level);
      return getLang(row->desc, propertyText({entryFor(security.shuxing, city.jibie)}),
                     entryFor(security.range, city.jibie));
    }
    case FacilityTax: {
      // The table's amount is multiplied by the five resources for the text: 200 is shown as a
      // total of 1000.
      const auto each = entryFor(config<CityEpTaxCfg>().find(level)->tax, city.jibie);
      return getLang(row->desc, formatNumber(double(each * taxedResources)));
    }
    case FacilityPub:
      return getLang(row->desc, pubSeats(city, level), pubExperience(city, level));
    default:
      return getLang(row->desc);
  }
}

std::int32_t CityExpandManager::checkPubOpenDay() {
  // Each platform has its own opening day. Once it has passed the result is negative: opening day
  // 7 with 10 open days gives -3.
  const bool isIosDay = the<RoleManager>().getGamePlatFromId() == 1;
  return (isIosDay ? cityEpCommon().iosday : cityEpCommon().androidday) -
         the<VipManager>().getOpenDays();
}

const CityPubRecord* CityExpandManager::getThreePubInfo(std::int32_t cityId) const {
  const auto found = std::ranges::find(_session->pubs.list, cityId, &CityPubRecord::id);
  // Points into the stored list, so it holds only until the next pub list replaces that; null if
  // no record names the city.
  return found == _session->pubs.list.end() ? nullptr : &*found;
}

std::int64_t CityExpandManager::getPubTeamId(std::int32_t cityId) const {
  const auto found = std::ranges::find(_session->pubs.idList, cityId, &KeyInt64::key);
  return found == _session->pubs.idList.end() ? 0 : found->value;
}

const CityPubSeat* CityExpandManager::getPubRoleInfo(std::int32_t cityId, std::int32_t seat) const {
  // Null for a free seat. A later seat update can remove the entry, so the pointer should not be
  // kept.
  return findIn(_session->seats, {cityId, seat});
}

}  // namespace kite
