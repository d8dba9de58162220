/*
 * Keeps the session's building records in step with the server and answers what may be built,
 * raised or jumped to. Login, upgrade answers and pushes all pass through store, which filters the
 * records and then has the buildings shown again. Questions about a building read its record first
 * and the tables where there is none. Other features reach it by events and through Things, where
 * it names and counts the needs that are levels.
 */
#include "kite/manager/build/build_manager.h"

#include "kite/event/build/build.h"
#include "kite/event/event_name.h"
#include "kite/event/jump.h"
#include "kite/event/role/role.h"
#include "kite/event/world/scene.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/login/login_reports.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/corps/corps.h"
#include "kite/rule/build/timer.h"

namespace kite {
namespace {

std::optional<std::int32_t> nextProsperityLevel() {
  const auto level = prosperityLevel(role().fanRong, role().fanRongLv);
  // Empty at the highest level, which callers take as nothing left to activate.
  return level < CommanderProsperity::getProsperityMaxLv() ? std::optional(level + 1)
                                                           : std::nullopt;
}

}  // namespace

void BuildManager::registerAll() {
  on<PlayerLoginRes>([this](auto& login) {
    // store only merges, so without this a building of an earlier login that the new one doesn't
    // mention would stay.
    _session->buildings.replace({});
    store(login.buildData);
    if (isFanti()) _session->extraGiveVipState = login.happenState;
  });
  on<BuildUpgrateRes>([this](auto& answer) { store({answer.buildData}); });
  on<BuildUpgrateNotify>(&BuildManager::onBuildUpgrateNotify);
  on<BuildTupoRsp>(patch(_session->buildings, &BuildTupoRsp::id, [this](auto& building, auto&) {
    building.isTuPo = Done;
    showBuildings();
    open(BuildTuPoSuccessMod{building.type});
  }));
  registerRequests();

  // The timer row at the end of the file sends this event. The mark is set at once, so
  // getBuildState no longer answers WantsHelp.
  on<EventName::BUILD_HELPED>(patch(_session->buildings, &EventName::BUILD_HELPED::buildId,
                                    [](auto& building, auto&) { building.isHelped = 1; }));
  on<CorpsHelpNotify>([this](auto& help) {
    // Only help of type 1 is about buildings; other types, and ids without a record, are ignored.
    auto* building = help.type == 1 ? _session->buildings.find(help.buildId) : nullptr;
    if (!building) return;
    building->leftTime = help.time;
    showBuildings();
  });
  on<CorpsHelpRsp>(patch(_session->buildings, &CorpsHelpRsp::buildId,
                         [](auto& building, auto&) { building.isHelped = 1; }));
  on<EventName::JUMP_CHECK>([this](auto& check) {
    const auto type = check.jump.building;
    // Building 0 means that the jump needs none. Otherwise one of that type must stand at level 1
    // or more.
    if (type == 0 || getTaskBuildObjByType(type) != 0) return;
    const auto id = getBuildIdByType(type);
    // A tip has to name a place, so the type is turned into the first place that the table has for
    // it. The jump is refused with or without one.
    id == 0 ? showTip("task_1036") : showNotOpenTip(id);
    check.refused = true;
  });
  on<EventName::SCENE_BUILDING_TAPPED>([this](auto& tapped) {
    if (!getBuildingCfgById(tapped.id)) return;  // a landmark of another feature
    // The place exists in the table but the player has no record of it yet, so a tip says what it
    // waits for.
    if (!getBuildDataById(tapped.id)) return showNotOpenTip(tapped.id);
    open(BuildCircleMod{tapped.id}, Reopen::Yes);
  });
  // What can be raised, and by how many builders, depends on them.
  on<PlayerAttrNotify>([this] { showBuildings(); });
  on<BagChangeNotify>([this] { showBuildings(); });
  on<EventName::FRD_MAX_CHANGE>([this] { tellProsperity(); });
  on<EventName::FRD_ACTIVE_LEVEL>([this] { tellProsperity(); });

  // Needs of this kind share one range of ids: the special ones are tested first, and what remains
  // is taken for the id of a building.
  the<Things>().answer(NeedKind::Level, [this](std::int32_t id) -> Thing {
    if (id == PlayerLevel) return {.name = getLang("build_need_level"), .icon = "rank-3"};
    if (id == PrestigeLevel) return {.name = getLang("build_need_prestige"), .icon = "laurels"};
    const auto* type = getBuildingTypeCfg(getBuildType(id));
    return {.name = getBuildName(id), .icon = type ? type->icon : ""};
  });
  the<Things>().count(NeedKind::Level, [this](std::int32_t id) -> std::int64_t {
    if (id == PlayerLevel) return the<RoleManager>().getLevel();
    if (id == PrestigeLevel) return role().shengWangLv;
    if (id == MilitaryRank) return role().junXian;
    // A building that the player lacks counts as level 0, so the whole level is still missing.
    return getArmoryBuildLevelById(id);
  });
}

// Buildings that no table knows, or the edition lacks, would take places and break lists.
void BuildManager::store(const Records& records) {
  for (const auto& record : records) {
    // Merging one record at a time leaves the buildings that the message doesn't mention as they
    // were.
    if (getBuildingCfgById(record.id) && hasBuilding(languageCode(), record.type))
      _session->buildings.merge({record});
  }
  showBuildings();
}

void BuildManager::onBuildUpgrateNotify(BuildUpgrateNotify& push) {
  using enum BuildUpgrateNotify::Reason;
  constexpr int hammer = 3007, built = 20017, raised = 20018;
  int sound = raised;
  // Must be read before store, which overwrites the old level. With 9 before and 10 in the push,
  // the centre has risen; a record that still says 9 is passed over below.
  const auto centreBefore = getControlCenterLv();
  store(push.buildDatas);
  for (const auto& building : push.buildDatas) {
    // One building of level 1 is enough to change the sound for the whole push.
    if (building.lv == 1) sound = built;
    if (building.type != ControlCentreType) continue;
    if (building.lv <= centreBefore) continue;  // its upgrade only begins, or ends sooner
    checkEvaluateGame();
    // A quiet push holds back the event only; the other two calls around it are made all the same.
    if (push.reason != Quiet) dispatchEvent(EventName::BUILD_CONTROL_LEVEL_UP{building.lv});
    if (isAbroad()) reportControlCentre(building.lv);
  }
  if (push.reason == Finished || push.reason == Bought) {
    the<AudioManager>().playAudio(hammer);
    the<AudioManager>().playAudio(sound);
  }
  // Comes last, when the new records are in place.
  tellProsperity();
}

bool BuildManager::checkProsperityInfo() const {
  const auto next = nextProsperityLevel();
  return next && the<CommanderManager>().prosperity.checkNextCanActivate(*next);
}

void BuildManager::tellProsperity() const {
  // At the highest level no event is sent at all, not even one that says false.
  if (nextProsperityLevel()) dispatchEvent(EventName::FRD_CAN_ACTIVE{checkProsperityInfo()});
}

std::int32_t BuildManager::getArmoryBuildLevelById(std::int32_t id) const {
  const auto* building = getBuildDataById(id);
  return building ? building->lv : 0;
}

std::int32_t BuildManager::getFreeListNum() const {
  const auto& all = getBuildDatas();
  const auto busy = std::count_if(all.begin(), all.end(), isBusy);
  // With two queues and one busy building, one is free. The floor of 0 covers more running timers
  // than queues.
  return std::max(0, std::int32_t(role().jianZaoDL - busy));
}

void BuildManager::showNotOpenTip(std::int32_t id) const {
  const auto* place = getBuildingCfgById(id);
  // Says nothing for an unknown place, for one that is built, or while no records have arrived,
  // when every building would look missing.
  if (!place || getBuildDatas().empty() || isBuilt(id)) return;
  const std::string name = getBuildName(id);
  // A record that isn't built yet means that the place is open and only waits for the player.
  if (getBuildDataById(id)) return showTip("common_10070", name);
  // With lv_1 at 8, a centre of level 5 gets the text that names level 8. Once the centre is at 8,
  // the tip names lv_2.
  const bool tooEarly = getControlCenterLv() < place->lv_1;
  const auto key = tooEarly ? "common_10072" : "common_10071";
  const auto level = tooEarly ? place->lv_1 : place->lv_2;
  showTip(key, level, name);
}

std::int32_t BuildManager::getTaskBuildObjByType(std::int32_t type) const {
  const BuildingRecord* highest = nullptr;
  for (const auto& building : getBuildDatas()) {
    const bool counts = building.type == type && building.lv > 0;
    // On equal levels the first one found stays.
    if (counts && (!highest || building.lv > highest->lv)) highest = &building;
  }
  return highest ? highest->id : 0;
}

std::int32_t BuildManager::getBuildIdByType(std::int32_t type) {
  // Reads the table and not the player's records, so the place may not be built yet.
  for (const auto& place : config<JianZhuCfg>())
    if (place.type == type) return place.id;
  return 0;
}

int BuildManager::getMineBuildingCount(std::int32_t type) const {
  const auto& all = getBuildDatas();
  // Records of level 0 count too, so a mine that is only begun already takes its share.
  return int(std::count_if(all.begin(), all.end(), [=](auto& each) { return each.type == type; }));
}

bool BuildManager::canBuildMineByType(std::int32_t type) const {
  return mineAllowed(getControlCenterLv(), getMineBuildingCount(type));
}

std::int32_t BuildManager::hasEmptyResource() const {
  for (const auto& building : getBuildDatas())
    if (building.type == EmptyLot) return building.id;
  return 0;
}

std::int32_t BuildManager::isUnlockEmptyResource(std::int32_t lv) {
  for (const auto& place : config<JianZhuCfg>())
    if (place.type == EmptyLot && place.lv_1 == lv) return place.id;
  return 0;
}

const JianZhuCfg* BuildManager::getBuildingCfgById(std::int32_t id) {
  return config<JianZhuCfg>().find(id);
}
const JianZhuLeiXingCfg* BuildManager::getBuildingTypeCfg(std::int32_t type) {
  return config<JianZhuLeiXingCfg>().find(type);
}
const JianZhuOperateCfg* BuildManager::getBuildingOperateCfg(std::int32_t id) {
  return config<JianZhuOperateCfg>().find(id);
}

const BuildSpecialLvCfg* BuildManager::getSpecialLvCfg(std::int32_t type, std::int32_t lv) {
  for (const auto& row : config<BuildSpecialLvCfg>())
    if (row.type == type && row.lv == lv) return &row;
  return nullptr;
}

std::optional<BuildStep> BuildManager::getHarborCfg(std::int32_t lv) {
  constexpr std::int32_t lastForTrade = 20;
  // Levels above 20 use the step of 20: 25 gives that of 20, 12 its own.
  return buildStep(Harbour, std::min(lv, lastForTrade));
}

std::int32_t BuildManager::getBuildType(std::int32_t id) const {
  // The record goes first, because the table calls a lot empty whatever the player has put there.
  if (const auto* building = getBuildDataById(id)) return building->type;
  const auto* place = getBuildingCfgById(id);
  return place ? place->type : 0;
}

std::string BuildManager::getBuildName(std::int32_t id) const {
  const auto* type = getBuildingTypeCfg(getBuildType(id));
  return type ? getLang(type->name) : "";
}

std::optional<BuildStep> BuildManager::getNextStep(const BuildingRecord& building) const {
  // Only a break-through that hasn't begun asks for the commander's tasks; once it runs or is
  // done, they no longer matter. getQuickBuildInfo calls nextStep directly, so a building closed
  // here can still be listed there, after the idle ones that can be raised.
  const bool closed = building.isTuPo == None && awaitsBreakThrough(building) &&
                      !the<CommanderTuPoManager>().getTaskStateByType(Chain::Buildings);
  return closed ? std::nullopt : nextStep(building);
}

bool BuildManager::checkCanUpgrade(const BuildingRecord& building) const {
  const auto step = getNextStep(building);
  // Two things must hold: there is a step, and nothing that it needs is missing.
  return step && canBuild(*step).empty();
}

Needs BuildManager::canBuild(const BuildStep& step) const {
  return missing(step.needs, ownedAmount);
}

std::string BuildManager::textOf(const Need& missing) {
  const Thing thing = the<Things>().find(missing.kind, missing.id);
  // A need holds only what is lacking, while the text names the goal: with 7 owned and 3 missing
  // it says 10. The owned part comes from the count that registerAll gives to Things.
  const auto level = thing.owned + missing.count;
  const bool isOwn = missing.id == PlayerLevel || missing.id == PrestigeLevel;
  if (missing.kind == NeedKind::Level && isOwn)  // these names end in "level" themselves
    return getLang("build_first_own", thing.name, level);
  if (missing.kind == NeedKind::Level || missing.kind == NeedKind::Skill)
    return getLang("build_first", thing.name, level);
  // Other kinds name just the thing, without an amount.
  return getLang("kit_notEnough", thing.name);
}

std::int64_t BuildManager::getUpgradeTime(const BuildStep& step) {
  // The table's time is only the start; what the player's attributes change about it is worked out
  // there.
  return getRealNeedTime(step.time, TimerKind::Building, role());
}

std::int64_t BuildManager::getFreeTime(const BuildingRecord& building) const {
  return freeSeconds(building, role().vip);
}

// Lets the common timer code work on buildings by id alone. Finishing and cancelling go to the
// requests of the manager, and help is announced as an event that marks the record.
const TimerRow buildingTimerRow{
    TimerKind::Building,
    {.finishText = "build_buy_time",
     .cancelText = "build_alert_cancel",
     .sale = 5,
     .help = 1,
     // The building may have begun its next step while a question was open; that is another timer.
     .runs =
         [](auto& timer) {
           // A question opened for a timer of 600 seconds in total no longer holds once a step of
           // 900 runs in the same building, though the id is the same.
           const auto* building = the<BuildManager>().getBuildDataById(timer.id);
           return timer.left.left() > 0 && building && building->leftTime.sent > 0 &&
                  building->totalTime == timer.total;
         },
     .finish = [](auto& timer) { the<BuildManager>().reqSpeedUpUpgrade(timer.id); },
     .cancel = [](auto& timer) { the<BuildManager>().reqCancelBuildUpgrade(timer.id); },
     .helped = [](auto& timer) { dispatchEvent(EventName::BUILD_HELPED{timer.id}); }}};
const ManagerRow<BuildManager> buildManagerRow;

}  // namespace kite
