/*
 * Moves the player between the base and the map scenes, and translates between the server's map
 * ids and the client's scene numbers. Server messages enter through registerAll(), which records
 * base and view positions in `_kept` and refugees in `_session`. Whatever wants to show a tile
 * goes through showTile() to changeScene(), which turns the wish into scene events. Where to look
 * is settled in steps: the player's base, then the tile viewed last, then a fallback for that map.
 */
#include "kite/manager/world/world_manager.h"

#include "kite/core/random.h"
#include "kite/event/bag/bag.h"
#include "kite/event/jump.h"
#include "kite/event/main/guide.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"

namespace kite {

using namespace EventName;
using namespace GameDef;
using WorldUtil::numToTile;

// Relies on the scene numbers following WORLD_SCENE in the same order as the values of mapOf().
int toClientSceneId(std::int32_t mapId) { return WORLD_SCENE + int(mapOf(mapId)); }

// The peak war map has an id for each battle, which listeners fill into the question. A battleId
// of 0 means that none was given, and the general PeakWarMap stands in. Scenes other than the two
// special ones, the base included, count as the world map.
std::int32_t toServerSceneId(int sceneId) {
  if (sceneId != DFDJ_SCENE) return sceneId == KUAF_SCENE ? CrossServerMap : WorldMap;
  const auto battleId = answerTo<PEAK_WAR_FACTS>().battleId;
  return battleId != 0 ? battleId : PeakWarMap;
}

// Uses the fixed PeakWarMap instead of the battle's id, so finding the tiles raises no question
// event.
const TileMap& tilesOf(int sceneId) {
  return tileMap(sceneId == DFDJ_SCENE ? PeakWarMap : toServerSceneId(sceneId));
}

std::string getCrsName(const std::string& srvName, const std::string& name) {
  return srvName.empty() ? name : srvName + " " + name;
}

void WorldManager::registerAll() {
  on<JUMP_TO_SCENE>([this](auto& to) { changeScene(to.id, to.place); });
  on<PlayerLoginRes>([this](auto& record) {
    view.setJumpCount(record.jumpCount1, record.jumpCount2);
    setCrsPos(record.crsPos, record.crsViewPos);
    setLastPos(record.viewPos);
  });
  on<BaseRelocateRsp>(&WorldManager::onRelocated);
  on<BeatFlyNotify>([this](auto& push) {
    showTip("world_beat_fly_" + std::to_string(push.type), push.name);
    // Drops the old view in favour of the base tile, as `zuoBiao` has it at the moment the push
    // arrives.
    if (push.type == 1) setLastPos(getSelfPos());
  });
  on<CrsCityPosNotity>(set(_kept->crsPos, &CrsCityPosNotity::pos));
  on<PeakWarPosNotity>(set(_kept->topWarPos, &PeakWarPosNotity::pos));
  on<CityJoinInterRsp>([this](auto& joined) { onJoinedCrossServerMap(joined.pos); });
  on<WarlordJoinMapRsp>([this](auto& joined) {
    constexpr int warlordGuide = 17001;
    onJoinedCrossServerMap(joined.pos);
    dispatchEvent(ADD_GUIDE{.id = warlordGuide, .checkComplete = true});
  });
  registerRefugees();
}

// Both helpers are locals, so the handlers capture them by value with [=]; a capture by reference
// would dangle once this method returns. The list answer is merged into the set and does not
// replace it, and repeated ids have no effect. An id leaves the set when its reward is answered.
void WorldManager::registerRefugees() {
  const auto redraw = [] { dispatchEvent(MAP_OBJECTS_CHANGE{}); };
  const auto add = [this](const auto& ids) { _session->refugees.insert(ids.begin(), ids.end()); };
  on<RefugeeListRsp>([=](auto& answer) { add(answer.refugeeList); }, redraw);
  on<RefugeeBornNotify>([=](auto& push) { add(push.idList); }, redraw);
  on<RefugeeRewardRsp>(erase(_session->refugees, &RefugeeRewardRsp::id), received(), redraw);
}

void WorldManager::changeScene(int id, std::optional<engine::Point> place, Move move,
                               double moveTime) {
  // A jump takes no time, even if the caller passes a moveTime.
  const double time = move == Move::Glide ? moveTime : 0;
  // Another scene is entered at once: the glide time is not used, and completion is announced
  // right after the change.
  if (the<SceneManager>().getSceneId() != id) {
    dispatchEvent(CHANGE_SCENE{id, place});
    dispatchEvent(SCENE_MOVE_COMPLETE{});
  } else if (id != BASE_SCENE) {
    // On a map that is already shown, a call without a place does nothing.
    if (place) dispatchEvent(TO_VIEW_WILD_POS{*place, time});
  } else if (place && move == Move::Glide) {
    dispatchEvent(SCENE_FOCUS_TO{*place, time});
  } else {
    // Reached for the base when it is already shown and the call is a jump or names no place.
    dispatchEvent(CHANGE_SCENE{id, place});
  }
}

void WorldManager::showTile(int sceneId, std::int32_t pos, Move move) {
  const auto [x, y] = numToTile(pos);
  changeScene(sceneId, engine::Point{float(x), float(y)}, move);
}

// The home tile is stored as the last view before it is shown. Without a base on KUAF_SCENE and
// without an earlier view, 20030 is both stored and shown.
void WorldManager::gotoSelfPos(int sceneId) {
  setLastPos(getHomePos(sceneId), sceneId);
  showTile(sceneId, getHomePos(sceneId));
}

void WorldManager::goToNoMansLand() {
  const auto x = NO_MANS_LAND_X + random(-NO_MANS_LAND_OFFSET_X, NO_MANS_LAND_OFFSET_X);
  const auto y = NO_MANS_LAND_Y + random(-NO_MANS_LAND_OFFSET_Y, NO_MANS_LAND_OFFSET_Y);
  showTile(WORLD_SCENE, WorldUtil::tileToNum(int(x), int(y)));
}

void WorldManager::goToSafeMine() {
  showTile(WORLD_SCENE, WorldUtil::tileToNum(SAFE_MINE_LAND_X, SAFE_MINE_LAND_Y));
}

// The raw value, which may be a marker for "no base"; ask hasBaseOn() before using it as a tile.
// Scenes other than the two special ones give the world base.
std::int32_t WorldManager::getSelfPos(int sceneId) const {
  if (sceneId == KUAF_SCENE) return _kept->crsPos;
  return sceneId == DFDJ_SCENE ? _kept->topWarPos : std::int32_t(role().zuoBiao);
}

// Both markers must be tested, because `crsPos` starts as noTile and `topWarPos` as 0.
bool WorldManager::hasBaseOn(int sceneId) const {
  const auto pos = getSelfPos(sceneId);
  return pos != 0 && pos != WorldUtil::noTile;
}

std::int32_t WorldManager::getHomePos(int sceneId) const {
  return hasBaseOn(sceneId) ? getSelfPos(sceneId) : getLastPos(sceneId);
}

std::int32_t WorldManager::getLastPos(int sceneId) const {
  constexpr std::int32_t crossServerStart = 20030, peakWarStart = 11011;
  // The base has no view of its own and shares that of the world map.
  const auto found = _kept->lastPos.find(sceneId == BASE_SCENE ? WORLD_SCENE : sceneId);
  // A stored 0 or noTile counts as no view at all, so setting one of them brings the fallback
  // below into force.
  if (found != _kept->lastPos.end() && found->second != WorldUtil::noTile && found->second != 0)
    return found->second;
  if (sceneId == KUAF_SCENE) return crossServerStart;
  return sceneId == DFDJ_SCENE ? peakWarStart : getSelfPos();
}

void WorldManager::setLastPos(std::int32_t pos, int sceneId) {
  // Positions for scenes outside this range are dropped silently.
  if (sceneId >= WORLD_SCENE && sceneId <= DFDJ_SCENE) _kept->lastPos[sceneId] = pos;
}

void WorldManager::setCrsPos(std::int32_t pos, std::int32_t viewPos) {
  _kept->crsPos = pos;
  setLastPos(viewPos, KUAF_SCENE);
}

void WorldManager::setTopWarPos(std::int32_t pos, std::int32_t viewPos) {
  _kept->topWarPos = pos;
  setLastPos(viewPos, DFDJ_SCENE);
}

// On false, `attack` has not been called and the caller must go ahead itself. On true, the caller
// must stop, since the question now owns the callback and running it as well could attack twice.
bool WorldManager::checkProtect(std::function<void()> attack,
                                std::optional<std::int32_t> mapId) const {
  const int sceneId = mapId ? toClientSceneId(*mapId) : the<SceneManager>().getSceneId();
  const bool isProtected =
      sceneId == KUAF_SCENE
          ? answerTo<WARLORD_FACTS>().protectedFor > 0
          : sceneId == WORLD_SCENE &&
                the<CommanderManager>().buffs.getBuffInfoByType(CommanderBuffs::baseShield);
  if (!isProtected) return false;
  ask({.name = "WorldManager:checkProtect",
       .text =
           getLang(sceneId == KUAF_SCENE ? "world_protect_attack_warlord" : "world_protect_attack"),
       .yes = std::move(attack)});
  return true;
}

// Takes a client scene and sends the server's map id, which for the peak war may be that of the
// current battle. The answer arrives in onRelocated().
void WorldManager::reqBaseRelocate(std::int32_t pos, std::int32_t useType, int sceneId) {
  requestOnce<BaseRelocateRsp>(BaseRelocateReq{pos, useType, toServerSceneId(sceneId)});
}

// Shows the new place but does not record it as the base: `crsPos` and `topWarPos` are updated by
// their own pushes in registerAll().
void WorldManager::onRelocated(BaseRelocateRsp& moved) {
  constexpr int relocationSound = 3020;
  const auto [x, y] = numToTile(moved.pos);
  showTip("world_migrate_success", x, y);
  showTile(toClientSceneId(moved.mapId), moved.pos);
  closeModule<BagMod>();
  the<AudioManager>().playAudio(relocationSound);
}

void WorldManager::onJoinedCrossServerMap(std::int32_t pos) {
  // Stored before the scene changes, so listeners that ask getSelfPos() during the change already
  // get the new tile.
  _kept->crsPos = pos;
  showTip("cityWarMap_16", numToTile(pos).x, numToTile(pos).y);
  showTile(KUAF_SCENE, pos);
  the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
}

// Draws a line with a chance in proportion to its `gailv`. With weights 2, 3 and 5 and a draw of
// 4, the first line leaves 2 and the second leaves -1, so the second is chosen.
std::string WorldManager::getCommanderContent() {
  const auto lines = config<ZHGshuohuaCfg>();
  if (lines.size() == 0) return {};
  std::int64_t total = 0;
  for (const auto& line : lines) total += line.gailv;
  auto drawn = random(0, std::max<std::int64_t>(total, 0));
  for (const auto& line : lines)
    if ((drawn -= line.gailv) < 0) return getLang(line.neirong);
  // Reached when no line brings the draw below zero, as when all weights are 0. The early return
  // for an empty table makes the first line certain to exist.
  return getLang((*lines.begin()).neirong);
}

// An id without a row gives an empty name; columns other than Name read `exname`.
const NameTable mapObjectNames{
    NameOrder::MapObjects, [](std::int32_t id, NameColumn column) {
      const auto row = getCfgById(id);
      if (!row) return std::string();
      return getLang(column == NameColumn::Name ? row->name : row->exname);
    }};
const NameTable strongholdNames = nameTable<DFDJjudianCfg>(NameOrder::Strongholds);
const ManagerRow<WorldManager> worldManagerRow{Hears::Early};

}  // namespace kite
