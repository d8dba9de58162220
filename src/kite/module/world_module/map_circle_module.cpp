/*
 * Shows a ring of action buttons and a title around a convoy, an object on a tile, or an empty
 * tile. doLoad takes the target, getBtnIds chooses the buttons for it and doRefresh builds the
 * ring; a press closes the ring and hands a copy of the target to runMapAction. While the ring is
 * open, messages from the map update _target and redraw the ring or just its title, or close it
 * when the tile holds something else by now.
 */
#include "kite/config/build/build.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/ring_module.h"
#include "kite/module/world_module/map_kinds.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The ring of actions around a tile or a convoy.
class MapCircleModule final : public RingModule {
  void registerAll() override {
    on<MapPlayerDetailRsp>([this](auto& answer) {
      // An answer may come late and concern another base, so the player id has to match. It
      // changes the title alone; the buttons stay as they are.
      if (!isBase() || answer.mapViewData.playerId != _target.info->id) return;
      if (answer.mapViewData.pos != _target.pos) return close();  // it has moved
      _target.info->view = answer.mapViewData;
      _showsProsperity = true;
      showTitle();
    });
    on<EventName::CHANGE_SCENE>([this] { close(); });
    on<MapViewPlayerNotify>([this](auto& change) { followTile(change); });
    refreshOn<MapViewMineNotify>();  // somebody may have come to the mine, or left it
  }

  // Another player may move a base away, or to this very tile, or change corps.
  void followTile(const MapViewPlayerNotify& change) {
    const int sceneId = the<SceneManager>().getSceneId();
    if (_target.pt || toClientSceneId(change.mapId) != sceneId) return;
    const auto now = the<WorldManager>().view.objectAt(_target.pos, sceneId);
    // An empty tile counts as id 0, so a base arriving on one (its id against 0) closes the ring
    // just as a base leaving does.
    if ((now ? now->id : 0) != (_target.info ? _target.info->id : 0)) return close();
    if (!now || now->view.junTuanID == _target.info->view.junTuanID) return;
    _target.info = now;  // a friend may have become an enemy
    refresh();
  }

  void doLoad() override {
    constexpr int openSound = 20001;
    const int sceneId = the<SceneManager>().getSceneId();
    if (sceneId == BASE_SCENE) return close();
    _target = loadData<MapCircleMod>();
    // On KUAF_SCENE no detail is requested below, so the bar is drawn from the view already in
    // _target, and left out while the war is open. Elsewhere it waits for MapPlayerDetailRsp.
    _showsProsperity =
        isBase() && sceneId == KUAF_SCENE && !answerTo<EventName::WARLORD_FACTS>().isOpen();
    if (isBase() && sceneId != KUAF_SCENE)
      the<WorldManager>().view.reqPlayerDetail(_target.info->id, sceneId);
    RingModule::doLoad();
    if (const auto& thing = _target.info)
      dispatchEvent(EventName::MAP_RING_OPENED{thing->type, thing->id});
    the<AudioManager>().playAudio(openSound);
  }

  Point centre() const override { return _target.pt.value_or(WorldUtil::numToPix(_target.pos)); }
  const MapMineData* holderOfMine() const {
    return the<WorldManager>().view.getHostileMine(_target.pos, the<SceneManager>().getSceneId());
  }
  bool isBase() const { return _target.info && _target.info->type == GameDef::TROOP_PLAYER; }

  std::vector<MapButton> getBtnIds() const {
    constexpr std::int64_t chief = 1, deputy = 2;
    // The order matters: pt marks a convoy, info an object, and a target with neither is an empty
    // tile, where relocating is what remains.
    if (_target.pt) return {{OperateAttack, 270}, {OperateScout, 0}, {OperateConvoyInfo, 180}};
    if (_target.info) {
      const auto& buttons = mapKind(_target.info->type).buttons;
      return buttons ? buttons(*_target.info) : std::vector<MapButton>{};
    }
    if (the<SceneManager>().getSceneId() != WORLD_SCENE) return {{OperateCrossRelocate, 270}};
    if (role().junTuanPos != chief && role().junTuanPos != deputy) return {{OperateRelocate, 270}};
    return {{OperateRelocate, 270}, {OperateCorpsRelocate, 90}};
  }

  void doRefresh() override {
    clearRing();
    // Dropped along with the ring, so that showTitle adds a new title without first removing the
    // old one.
    _title = nullptr;
    for (const auto& [operate, angle] : getBtnIds()) {
      const auto* row = config<JianZhuOperateCfg>().find(operate);
      if (!row) continue;
      // An attack on a mine where getHostileMine finds nobody is shown as gathering, in yellow and
      // with its own icon and text. The id stays OperateAttack, so the same action runs.
      const bool gathers =
          operate == OperateAttack && _target.info->type == GameDef::TROOP_RES && !holderOfMine();
      const auto kind = gathers                    ? look::ButtonKind::Yellow
                        : operate == OperateAttack ? look::ButtonKind::Red
                                                   : look::ButtonKind::Blue;
      addToRing({operate, gathers ? "mining" : row->pic,
                 getLang(gathers ? "world_gather" : row->btnnum), kind, angle},
                [this, operate = operate] {
                  // Copied before close(), so the action takes nothing from a module that is going
                  // away.
                  const auto target = _target;
                  close();
                  runMapAction(operate, target);
                });
    }
    showTitle();
  }

  void showTitle() {
    const auto& info = _target.info;
    const auto* holder = holderOfMine();
    const auto what = !info    ? getLang("world_empty")
                      : holder ? getLang("world_mine_of", holder->playerName, info->name)
                               : info->name;
    auto name = row({.gap = 8}, {make<Label>(what, look::bodyText(18)),
                                 make<Label>(tileText(_target.pos), look::bodyText(16, COLOR_5))});
    NodeRef prosperity;
    if (_showsProsperity) {
      const auto& base = info->view;
      prosperity =
          look::bar({.width = 240, .height = 20}, double(base.fanRong), double(base.fanRongMax),
                    getLang("world_fanRong", base.fanRong, base.fanRongMax));
    }
    if (_title) _title->remove();
    addTitle(_title = look::inset({.gap = 4, .padding = {14, 6}}, {name, prosperity}));
  }

  MapCircleMod _target;
  bool _showsProsperity = false;
  NodeRef _title;
};
const ModuleRow<MapCircleModule, MapCircleMod> table;

}  // namespace
}  // namespace kite
