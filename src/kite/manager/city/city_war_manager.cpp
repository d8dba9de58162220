/*
 * Holds what the server last said about the cities and wars of both maps, and answers queries from
 * it. Records about cities are stored by city id, and pushes about map tiles are compared with
 * them in followTiles, which asks for fresh lists where they differ. Unit bonuses flow on into the
 * shared unit properties. The session lasts for one login, while the number of repairs left is
 * kept per role.
 */
#include "kite/manager/city/city_war_manager.h"

#include <algorithm>

#include "engine/storage.h"
#include "kite/core/find.h"
#include "kite/game/role_key.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/message/commander/commander.h"
#include "kite/message/login/login.h"
#include "kite/rule/war/capital_war.h"

namespace kite {
namespace {

const ManagerRow<CityWarManager> cityWarManagerRow;
const KuaFuChatRow chatRow{CrossServerMap,
                           [] { return cityWar().checkIsInCityWar(CrossServerMap); }};

}  // namespace

void CityWarManager::registerAll() {
  on<CityWarStateNotify>([this](auto& war) {
    // Slot 0 is the world map and slot 1 takes any other map id. The new record is stored before
    // the comparison, so changed times are kept even when isRunning stays the same and no request
    // follows.
    const auto before = std::exchange(_session->wars[war.mapId != WorldMap], war);
    if (before.isRunning == war.isRunning) return;
    // The lists of cities say which of them can be attacked.
    if (!_session->states.empty()) reqCityStateListReq(war.mapId);
    results.askAgain(war.mapId);  // each war has merit ranks of its own
  });
  on<HkfActInfoNotity>(keep(_session->edition));
  on<PlayerBuyEnergyRsp>([](auto& bought) {
    if (bought.type != 0) showTip(bought.result == 0 ? "store_buy_fal" : "store_buy_suc");
  });
  on<CityStateListRsp>([this](auto& answer) {
    // Entries are merged, not replaced: a request names one map, and clearing here would drop the
    // cities of the other.
    for (const auto& state : answer.infoList) _session->states[state.cityId] = state;
  });
  on<CityBattleInfoRsp>([this](auto& answer) {
    for (const auto& battle : answer.infoList) _session->battles[battle.cityId] = battle;
  });
  on<MapCityInfoNotify>(&CityWarManager::followTiles);
  on<CityUnitBonusNotify>(set(_session->unitBonuses, &CityUnitBonusNotify::list));
  on<CityCnInfoRsp>([this](auto& answer) {
    // Unlike the lists of states and battles, this answer replaces everything, so a city missing
    // from it falls back to level 1 in getFactoryCapLv.
    _session->capacities.clear();
    for (const auto& [cityId, level] : answer.infoList) _session->capacities[cityId] = level;
  });
  on<CityCnInfoNotify>([this](auto& push) { _session->capacities[push.cityId] = push.lv; });
  on<ZlCityAtkInfoRsp>([this](auto& answer) { _session->attacks[answer.cityId] = answer; });
  on<CityAbandonRsp>([](auto& answer) {
    if (const auto* city = config<ChengShiCfg>().find(answer.cityId))
      showTip("cityBattle_1125", getLang(city->name));
  });
  registerTax();
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& [property, value] : _session->unitBonuses) sum.add(property, value);
  });
  askAt(When::Entry, HkfActInfoReq{});
}

void CityWarManager::registerTax() {
  on<CityBonusRsp>(set(_session->taxes, &CityBonusRsp::cityBonusList));
  on<CityOwnBonusRsp>(keep(_session->ownBonus));
  on<CityTaxRsp>([this](auto& answer) {
    if (answer.result == 0) return;
    showReceived();
    // The row is updated locally, with state 2 and zero amounts, so the stored list reflects the
    // claim without another CityBonusReq.
    const auto row = std::ranges::find(_session->taxes, answer.cityId, &CityBonusRow::cityId);
    if (row == _session->taxes.end()) return;
    row->state = 2;
    for (auto& item : row->itemList) item.value = 0;
  });
  on<CityRecoveryRsp>(
      [this](auto& answer) {
        // The check comes first because operator[] would create a blank record for an unknown
        // city, and getWarCityInfo would then return it as if the server had sent it.
        if (_session->states.contains(answer.id)) _session->states[answer.id].frCur = answer.frCur;
        setRepairCityNum(answer.remainNum);
      },
      tip("city_repaired"));
  on<PlayerLoginRes>([this](auto& record) { setRepairCityNum(record.cityRec); });
  on<TimeTriggerNotify>([this](auto& moment) {
    // The refill is local; the next login record or repair answer overwrites it with the server's
    // count.
    if (moment.hours == 0) setRepairCityNum(cityRepairsPerDay);
  });
}

// Open lists follow a city that changes hands.
void CityWarManager::followTiles(MapCityInfoNotify& push) {
  // The flags gather over the whole push, so five changed cities still cause one request per list.
  // A city without a stored record never sets a flag, so a list that has not been received yet is
  // not requested from here.
  bool areStatesOld = false, areBattlesOld = false;
  for (const auto& tile : push.infoList) {
    const auto* city = cityOnTile(push.mapId, tile.pos);
    // While the capital is besieged, its tile names the side inside, and the lists its owner.
    if (!city || tile.corpsId == besiegersId) continue;
    const auto* state = getWarCityInfo(city->id);
    const auto* battle = getCityStatusInfoByCityId(city->id);
    areStatesOld |= state && (state->corpsId != tile.corpsId || state->frCur != tile.frCur ||
                              state->corpsName != tile.corpsName);
    areBattlesOld |=
        battle && (battle->corpsId != tile.corpsId || battle->corpsName != tile.corpsName);
  }
  if (areBattlesOld) reqCityBattleInfoReq(push.mapId);
  if (!areStatesOld) return;
  reqCityStateListReq(push.mapId);
  // The bonus list is asked for again only when the states differ; a difference in the battles
  // alone does not get this far.
  reqCityBonusReq();
}

static std::string guideFlagKey() { return keyOfRole("CityWarGraphic"); }

bool CityWarManager::isGuideSilenced() {
  return !the<engine::Storage>().text(guideFlagKey()).empty();
}

void CityWarManager::silenceGuide(bool silent) {
  the<engine::Storage>().setText(guideFlagKey(), silent ? "1" : "");
}

bool CityWarManager::isGuideDue() {
  // The order matters: && stops at the first false, so isGuideShown is set only once the greetings
  // are enabled and the guide is not silenced. An earlier refusal does not use up the one showing
  // of this login.
  return the<Greetings>().isEnabled() && !isGuideSilenced() &&
         !std::exchange(_session->isGuideShown, true);
}

void CityWarManager::askIfOutdated(std::int32_t mapId) {
  const auto& war = getWarState(mapId);
  // A running war is outdated once its end has passed, a coming one once its start has. With
  // isRunning 1, until 1000 and a server time of 1001, the request goes out; at 1000 it does not.
  if (double(war.isRunning ? war.until : war.from) < getServerTime()) request(HkfActInfoReq{});
}

bool CityWarManager::checkKuaFuCityOpenDay() const {
  constexpr int sunday = 0, noon = 12;
  if (!crossServerWars.check()) return false;
  if (isMoveInOpen()) return true;
  // This only picks the text of the refusal. Sunday at 11:59 still gives cityBattle_1131, Sunday
  // from 12:00 gives cityBattle_1134, and Monday is back to the first.
  const bool isWeekOver =
      getDayOfWeek(getServerTime()) == sunday && getHour(getServerTime()) >= noon;
  showTip(isWeekOver ? "cityBattle_1134" : "cityBattle_1131");
  return false;
}

const CityStateRecord* CityWarManager::getWarCityInfo(std::int32_t cityId) const {
  return findIn(_session->states, cityId);
}

const CityBattleStatus* CityWarManager::getCityStatusInfoByCityId(std::int32_t cityId) const {
  return findIn(_session->battles, cityId);
}

const ZlCityAtkInfoRsp* CityWarManager::getCityAtkInfo(std::int32_t cityId) const {
  return findIn(_session->attacks, cityId);
}

std::int32_t CityWarManager::getFactoryCapLv(std::int32_t cityId) const {
  const auto* level = findIn(_session->capacities, cityId);
  return level ? *level : 1;
}

std::vector<std::int32_t> CityWarManager::getCityList(ZhuChengShuXingCfg::Style style,
                                                      std::int32_t firstGrade) const {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<ZhuChengShuXingCfg>())
    if (row.style == style) ids.push_back(row.id);
  // Each part of the key puts false before true. Within one grade, held cities come first, then
  // unheld ones by rising status, then unheld ones that are ListSettled, then those without a
  // record. The grade outweighs all of this: a city of firstGrade without a record still precedes
  // a held city of another grade. Held cities share one key, so the stable sort leaves them in
  // table order.
  std::ranges::stable_sort(ids, {}, [&](std::int32_t id) {
    const auto* city = config<ChengShiCfg>().find(id);
    const auto* state = getWarCityInfo(id);
    const bool isUnheld = state && state->corpsId == 0;
    return std::tuple(!city || city->jibie != firstGrade, !state, isUnheld,
                      isUnheld && state->status == ListSettled, isUnheld ? state->status : 0);
  });
  return ids;
}

std::vector<std::int32_t> CityWarManager::getMyTeamCityList(std::int32_t mapId) const {
  std::vector<std::int32_t> ids;
  for (const auto& [id, state] : _session->states) {
    const auto* city = config<ChengShiCfg>().find(id);
    // The test against 0 is needed because unheld cities have corpsId 0 and would otherwise match
    // a player whose junTuanId is 0.
    if (city && city->kuafu == mapId && state.corpsId != 0 && state.corpsId == role().junTuanId)
      ids.push_back(id);
  }
  return ids;
}

}  // namespace kite
