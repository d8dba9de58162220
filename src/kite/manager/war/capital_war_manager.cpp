/*
 * Stores what the server tells about the siege and opens the settlement window by itself when a
 * gift is waiting. Answers go into _session or _last, which the getters read. Opening, closing and
 * collecting work together: closing the window notes the settlement as read, and collecting
 * changes its state, so either one stops it from opening again.
 */
#include "kite/manager/war/capital_war_manager.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/event/city/city.h"
#include "kite/event/event_name.h"
#include "kite/event/war/capital_war.h"
#include "kite/event/world/map.h"
#include "kite/game/unread.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/war/event_state.h"

namespace kite {

void CapitalWarManager::registerAll() {
  on<CityCapitalInfoRsp>(keep(_last->info));
  on<CityCapitalRankInfoRsp>([this](auto& answer) { _session->ranks[answer.type] = answer; });
  on<CityCapitalTaskInfoRsp>([this](auto& answer) {
    // The answer is the full list, so tasks that it no longer names must go.
    _session->tasks.clear();
    for (const auto& task : answer.list) _session->tasks[task.id] = task;
  });
  on<CityCapitalTaskCollectRsp>(
      [this](auto& answer) { _session->tasks[answer.index] = answer.info; }, received());
  on<CityCapitalRewardsNotify>(set(_session->rewards, &CityCapitalRewardsNotify::amount));
  on<CityCapitalDefendCorpsNotify>(keep(_session->defender));
  on<CityCapitalActOpenRsp>(&CapitalWarManager::changeOpen);
  // What a siege has brought is shown once without being asked for.
  on<CityCapitalSettlementRsp>([this](auto& answer) {
    _last->settlement = answer;
    const auto window = typeName<CapitalWarSettlementMod>();
    // The conditions are tested when the window can open, not when the answer arrives, because the
    // gift may have been collected in between.
    openWhenFree(window, [=, this] {
      if (isGiftWaiting() && !LastRead(window).is(*_last->settlement))
        open(CapitalWarSettlementMod{});
    });
  });
  on<EventName::Modulable_Unloaded>([this](auto& closed) {
    if (closed.moduleName == typeName<CapitalWarSettlementMod>() && _last->settlement)
      LastRead(closed.moduleName).note(*_last->settlement);
  });
  on<CityCapitalGiftCollectRsp>([this](auto& answer) {
    if (answer.result != 1) return;
    // Marks the gift as collected at once, so isGiftWaiting() turns false without a new settlement
    // from the server.
    if (_last->settlement) _last->settlement->state = 2;
    showReceived();
  });
  // The asker passes the facts by reference, and they are filled in here.
  on<EventName::CAPITAL_WAR_FACTS>(
      [this](auto& facts) { facts = {getWarIsOpen(), getCapitalDefendInfo().corpsId}; });
  askAt(When::Entry, CityCapitalDefendCorpsReq{}, CityCapitalSettlementReq{});
  askAt(When::Midnight, CityCapitalActOpenReq{});
}

void CapitalWarManager::changeOpen(CityCapitalActOpenRsp& answer) {
  // The new state is stored in any case, but the map is told only of a change, so a repeated
  // answer costs nothing.
  if (std::exchange(_last->open, answer.state) == answer.state) return;
  dispatchEvent(EventName::MAP_OBJECTS_CHANGE{});
}

std::vector<RankData> CapitalWarManager::getRankList(std::int32_t type) const {
  const auto found = _session->ranks.find(type);
  if (found == _session->ranks.end()) return {};
  auto rows = found->second.list;
  // Sorts a copy; the stored answer keeps the server's order. Equal ranks stay as they came.
  std::ranges::stable_sort(rows, {}, &RankData::rank);
  return rows;
}

// Null until ranks of this type have arrived. The pointer leads into the stored answer, so a later
// answer of that type changes what it shows.
const RankData* CapitalWarManager::getMyRankInfo(std::int32_t type) const {
  const auto found = _session->ranks.find(type);
  return found == _session->ranks.end() ? nullptr : &found->second.selfRank;
}

const CityCapitalTask* CapitalWarManager::getWarTaskInfo(std::int32_t index) const {
  return findIn(_session->tasks, index);
}

bool CapitalWarManager::checkWarOpenDay() {
  return OpenDays{"BWSD_open", "BWSD_openand", "warCenter_1042", OpenDays::Tip::Day}.check();
}

const ManagerRow<CapitalWarManager> capitalWarManagerRow;

}  // namespace kite
