/*
 * Stores merit ranks, top three names and rewards of the wars by map, and opens the reward window
 * for results that have not been read. A pushed reward and the closing of that window both lead to
 * openUnread, so two results appear one after the other. This relies on noteRead marking a result
 * before its window closes, or the same one would be found again.
 */
#include "kite/core/find.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/game/unread.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/city/city_war_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/message/main/main.h"

namespace kite {
namespace {

// The results of both maps open in the same window.
LastRead lastRead(std::int32_t mapId) {
  return LastRead(mapId == WorldMap ? "CityWar" : "CrossCityWar");
}

}  // namespace

void CityWarResults::registerAll() {
  on<CityMeritListRsp>(
      [this](auto& answer) { _session->merits[{answer.mapId, answer.type}] = answer.list; });
  on<CityLastMeritListRsp>(
      [this](auto& answer) { _session->topThree[answer.mapId] = answer.infoList; });
  on<CityRewardInfoRsp>([this](auto& record) {
    // The type of the record serves as the map id in every later lookup.
    _session->rewards[record.type] = record;
    // An answer to reqCityRewardInfoReq is stored as well, but does not open the window.
    if (the<Answers>().isHearingPush()) openUnread();
  });
  on<RewardReminderDrawRsp>([](auto& claim) {
    if (claim.id == cityRewardId(WorldMap) || claim.id == cityRewardId(CrossServerMap))
      showReceived();
  });
  on<EventName::Modulable_Unloaded>([this](auto& closed) {
    if (closed.moduleName == typeName<CityBattleRewardMod>()) openUnread();
  });
}

// The wars of the two maps can both end before the player is free.
void CityWarResults::openUnread() {
  // The search sits inside the callback, so it sees the rewards as they are when it runs. It stops
  // at the first unread record, and the lower map id comes first.
  openWhenFree(typeName<CityBattleRewardMod>(), [this] {
    for (const auto& [mapId, record] : _session->rewards)
      if (!lastRead(mapId).is(record)) return open(CityBattleRewardMod{mapId});
  });
}

void CityWarResults::noteRead(std::int32_t mapId) const {
  if (const auto* record = getCityRewardInfo(mapId)) lastRead(mapId).note(*record);
}

std::vector<CityMeritRow> CityWarResults::getCityWarMeritList(std::int32_t mapId,
                                                              std::int32_t type) const {
  const auto found = _session->merits.find({mapId, type});
  return found == _session->merits.end() ? std::vector<CityMeritRow>{} : found->second;
}

void CityWarResults::askAgain(std::int32_t mapId) {
  // Only types received before have a key, so others are not requested. The old ranks stay
  // readable until the new answer replaces them.
  for (const auto& [list, ranks] : _session->merits)
    if (list.first == mapId) reqCityMeritListReq(1, list.second, mapId);
}

std::vector<std::string> CityWarResults::getTopThreeList(std::int32_t mapId) const {
  const auto found = _session->topThree.find(mapId);
  return found == _session->topThree.end() ? std::vector<std::string>{} : found->second;
}

const CityRewardInfoRsp* CityWarResults::getCityRewardInfo(std::int32_t mapId) const {
  return findIn(_session->rewards, mapId);
}

bool CityWarResults::isRewardWaiting(std::int32_t mapId) {
  const auto& reminders = the<MainManager>().getRewardsObj();
  const auto found = reminders.find(cityRewardId(mapId));
  // Only a reminder with the value 0 is waiting; a missing one counts as not waiting.
  return found != reminders.end() && found->second == 0;
}

}  // namespace kite
