/*
 * Keeps the player's place in the guides, as guide id and step, and tells the server when it
 * moves. The login record fills the session, reqSaveGuide moves the place on, and checkDiaoXian
 * turns an interrupted place into the guide to resume. Beside it stands the highest saved step of
 * each guide, which decides whether a guide is complete and whether a lesson is still due. Whether
 * a guide is forced or a lesson is read from its first step in the tables, and a building
 * announced during a forced guide is held back.
 */
#include "kite/manager/main/guide_manager.h"

#include "engine/log.h"
#include "kite/config/build/build.h"
#include "kite/config/main/guide.h"
#include "kite/config/table.h"
#include "kite/event/build/build.h"
#include "kite/event/event_name.h"
#include "kite/event/main/guide.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/main/guide_map.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/login/login.h"
#include "kite/message/main/guide.h"

namespace kite {

static constexpr int gatheringGuide = 2000, attackGuide = 2100;

void GuideManager::registerAll() {
  on<PlayerLoginRes>([this](auto& record) {
    // A record with guide 0 starts the player at guide 1, step 1. Otherwise the step is raised to
    // at least 1, because getStepCfg counts from 1.
    _session->guideId = record.guideId == 0 ? 1 : record.guideId;
    _session->step = record.guideId == 0 ? 1 : std::max(record.guideIndex, 1);
    _session->firstAnswer = record.isOutSea;
    _session->isOut = record.isOut == 1;
    _session->isCreateRole = record.isCreateRole == 0;
    // complete() can only raise a number, so without this a higher step from before would outlive
    // the new record.
    _session->completed.clear();
    for (const auto& [guideId, step] : record.guidList) complete(guideId, step);
    // Runs after guideId is set, so that a record with guide 0 counts as guide 1 here and sends no
    // base.
    if (getCurGuideId() != 1) changePosToSelf();
  });
  on<GuideRewardRsp>(received());
  on<EventName::BUILD_CONTROL_LEVEL_UP>([this](auto& center) {
    // The first row that opens at this level wins; later rows with the same level are not
    // announced.
    for (const auto& place : config<JianZhuCfg>())
      if (place.lv_1 == center.level) return toOpenNewBuilding(place.type);
  });
  // Whoever has done it needs no lesson about it.
  on<TaskTroopNotify>([this](auto& push) {
    for (const auto& troop : push.troopList) {
      const auto lesson = troop.type == GameDef::TROOP_RES      ? gatheringGuide
                          : troop.type == GameDef::TROOP_PLAYER ? attackGuide
                                                                : none;
      // The guide's own marches arrive through this same message with isFake set, and must not
      // count as the player's deed.
      if (lesson == none || troop.isFake != 0 || getGuideCompleteIndex(lesson) > 0) continue;
      complete(lesson, 1);
      // Two saves in this order: for a player at guide 5, step 3, first {2000, 1} and then {5, 3},
      // so that the last place reported is not the lesson.
      request(SaveGuideStepReq{lesson, 1});
      request(SaveGuideStepReq{getCurGuideId(), getCurIndex()});  // where the player really is
    }
  });
  on<EventName::BACK_KEY>([this](auto& key) {
    // A lesson ends, and the key does what it always does.
    if (isLesson(getCurGuideId())) return dispatchEvent(EventName::CLEAR_GUIDE{});
    // Or-ing keeps a true that is already in the event.
    key.toPhone |= isPointing();
  });
}

// A guide not seen before starts at 0. Saving step 2 after step 3 leaves 3, so replaying a guide
// loses nothing.
void GuideManager::complete(std::int32_t guideId, std::int32_t step) {
  auto& last = _session->completed[guideId];
  last = std::max(last, step);
}

// Moves the place at once, without waiting for an answer. Guide 0 is refused before anything
// changes, since a login record uses it for "no guide yet".
void GuideManager::reqSaveGuide(std::int32_t guideId, std::int32_t step, std::int32_t operateId) {
  if (guideId == 0) return engine::logLine("There is no guide 0");
  _session->guideId = guideId;
  _session->step = step;
  request(SaveGuideStepReq{guideId, step, operateId});
  complete(guideId, step);
}

// Gives 0 for a guide that was never saved. Steps count from 1, so anything above 0 means it was
// begun.
std::int32_t GuideManager::getGuideCompleteIndex(std::int32_t guideId) const {
  const auto found = _session->completed.find(guideId);
  return found == _session->completed.end() ? 0 : found->second;
}

// With three operations, a highest step of 3 completes the guide and 2 does not. A guide with a
// nonzero loop is never complete, nor is one without a row.
bool GuideManager::isGuideComplete(std::int32_t guideId) const {
  const auto* row = config<YinDaozongCfg>().find(guideId);
  return row && row->loop == 0 && std::ssize(row->operate_ids) <= getGuideCompleteIndex(guideId);
}

// The first step alone decides: renwu 0 means forced, anything else a lesson. Without a row for
// that step, both this and isLesson are false.
bool GuideManager::isInStrengthGuide() const {
  const auto* first = getStepCfg(getCurGuideId(), 1);
  return first && first->renwu == 0;
}

bool GuideManager::isLesson(std::int32_t guideId) {
  const auto* first = getStepCfg(guideId, 1);
  return first && first->renwu != 0;
}

const YinDaoxiCfg* GuideManager::getStepCfg(std::int32_t guideId, std::int32_t step) {
  const auto* row = config<YinDaozongCfg>().find(guideId);
  // The range check guards the index below: with three operations, steps 1 to 3 map to 0 to 2,
  // while 0 and 4 give null.
  if (!row || step < 1 || step > std::ssize(row->operate_ids)) return nullptr;
  return config<YinDaoxiCfg>().find(row->operate_ids[std::size_t(step - 1)]);
}

void GuideManager::checkDiaoXian() {
  if (config<YinDaozongCfg>().find(getCurGuideId())) {
    const auto* operation = getStepCfg(getCurGuideId(), getCurIndex());
    // A step without an operation ends the guide. Otherwise diaoxian2 is taken if its condition
    // holds, and diaoxian if not.
    const auto resumed = !operation ? none
                         : checkSpecialId(operation->diaoxian2, operation->diaoxian2_param)
                             ? operation->diaoxian2
                             : operation->diaoxian;
    // A 0 in the table means the same guide again. saveCurGuideId also resets the step, so the
    // resumed guide begins at step 1, and the server isn't told here.
    saveCurGuideId(resumed != 0 ? resumed : getCurGuideId());
  } else if (getCurGuideId() != none) {
    engine::logLine("no guide cfg when id is " + std::to_string(getCurGuideId()));
  }
}

// Whether the player has already done what the resumed guide would follow on.
bool GuideManager::checkSpecialId(std::int32_t id, std::int32_t battle) const {
  constexpr std::int32_t firstChapter = 1, tankFactory = 102;
  // The id is the guide in diaoxian2, and battle matters just to the cases that ask about chapter
  // 1. An id without a case gives false, which sends checkDiaoXian to diaoxian.
  switch (id) {
    case GameDef::MANDATORY_GUIDE_ID:
      return !the<ArmoryManager>().getProduceUnitsByBuildId(tankFactory).empty();
    case 8:
    case 11:
    case 16:
    case 18:
    case 22:
    case 50:
      return the<ChapterManager>().isBattlePass(firstChapter, battle);
    case 20:
      return the<ChapterManager>().getBattleStar(firstChapter, battle) == 3;
    case 101003:
      return isCreateRole();
    case 751:
      return the<ShipManager>().hasShip();
    default:
      return false;
  }
}

void GuideManager::toOpenNewBuilding(std::optional<std::int32_t> jiesuoType) {
  // Stored before the check below, so that a type arriving during a forced guide is kept. There is
  // room for one: a later type replaces it.
  if (jiesuoType) _session->heldBuilding = jiesuoType;
  if (isInStrengthGuide()) return;
  // The exchange empties the slot, so a second call without a type announces nothing.
  if (const auto type = std::exchange(_session->heldBuilding, {})) open(NewBuildingMod{*type});
}

void GuideManager::toAddFirstResourceGuide() {
  auto& world = the<WorldManager>();
  // The lesson starts only while no troop is listed; otherwise the map is turned to the player's
  // own base.
  if (world.marches.getTaskTroopList().empty())
    return dispatchEvent(EventName::ADD_GUIDE{gatheringGuide});
  world.setLastPos(world.getSelfPos());
  world.showTile(WORLD_SCENE, world.getSelfPos());
}

void GuideManager::toAddAtkPlayerGuide() { dispatchEvent(EventName::ADD_GUIDE{attackGuide}); }

std::optional<std::int32_t> GuideManager::getYinDaoFuncCfg(std::int32_t function,
                                                           std::int32_t key) {
  if (const auto* row = config<YinDaogongnengCfg>().find(function))
    for (const auto& pair : row->gongneng)
      if (pair.key == key) return pair.guide;
  // An unknown function and an unknown key look the same to the caller.
  return {};
}

// Type 1 reports leaving the area, type 2 the first answer. Both set the session at once, without
// waiting for a reply.
void GuideManager::reqOut() {
  request(GuideOutVillageReq{.type = 1, .value = 1});
  _session->isOut = true;
}

void GuideManager::reqAnswerFirst(std::int32_t value) {
  request(GuideOutVillageReq{.type = 2, .value = value});
  _session->firstAnswer = value;
}

void GuideManager::reqGuideReward() { request(GuideRewardReq{}); }

void GuideManager::reqGuideStuckDeathReq(std::int32_t guideId) {
  request(GuideStuckDeathReq{Game::current().roleId(), guideId});
}

const ManagerRow<GuideManager> guideManagerRow{Hears::Late};

}  // namespace kite
