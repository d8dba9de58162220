/*
 * Draws the territory towers on the map and opens a sheet for the one that is tapped. The tap
 * passes on only the tile, and the sheet looks up the tower, its territory and its holder from
 * that position whenever it needs them. The scout answer for the tile is kept in _report and
 * supplies the garrisons and guards. The attack button goes through whyNot and then march, which
 * hands over to the army window.
 */
#include "kite/event/role/role.h"
#include "kite/event/troop/army.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/manor_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/module/world_module/tile_sheet.h"
#include "kite/rule/corps/corps.h"
#include "look/scenery/world_sights.h"

// The towers of the territories on the map.
namespace kite {

struct ManorTowerMod {
  std::int32_t pos = 0;
};

namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

ManorManager& manors() { return the<ManorManager>(); }

MapLook towerLook(const MapObject& tower) {
  const bool isHeld = manors().getTeamInfoByManorPos(tower.pos);
  // Own towers are tested first, because they count as held too and would otherwise turn red.
  // Brass is left for towers that nobody holds.
  const auto color = manors().isOurs(tower.pos) ? colorOf(Relation::Ally)
                     : isHeld                   ? look::palette::red
                                                : look::palette::brass3;
  return {.art = [color] { return look::territoryTower(color); },
          .name = tower.name,
          .color = color,
          .tiles = 1,
          .status = manors().getHolderName(tower.pos)};
}

const MapKindRow onMap{{.type = TROOP_MANOR, .look = towerLook, .tapped = [](auto& tower) {
                          open(ManorTowerMod{tower.pos});
                        }}};

class ManorTowerModule final : public TileSheet {
  std::int32_t pos() const { return loadData<ManorTowerMod>().pos; }
  // Null when the map object on this tile has no row in the territory table. askServer and facts
  // check for that before they use it.
  const JunTuanLingDiCfg* territory() const {
    return config<JunTuanLingDiCfg>().find(tileMap().objectAt(pos()));
  }
  // If the view has no object here, a bare one with the position is returned, so march still has
  // its target tile.
  MapObject object() const override {
    return the<WorldManager>().view.objectAt(pos()).value_or(MapObject{pos(), WORLD_SCENE});
  }
  void registerAll() override {
    onOwnTile(&ManorScoutRsp::pos, _report);
    refreshOn<ManorInfoNotify, EventName::TEAM_CHANGE>();
    on<XingJunNotify>([this](auto& push) {  // its garrison changes when troops come or go
      // Both ends count, since troops that leave start here and troops that arrive have this tile
      // as their target. One match in the push is enough for a single new request.
      const auto isHere = [this](auto& march) {
        return march.startPos == pos() || march.targetPos == pos();
      };
      if (std::ranges::any_of(push.xingJunList, isHere)) askServer();
    });
  }
  void askServer() override {
    if (territory()) manors().reqManorScout(pos());
  }
  Nodes facts() override {
    if (!territory()) return {};
    // The sheet can be drawn before the scout answer comes, from an empty report. The holder comes
    // from the manager and doesn't wait for it.
    const auto report = _report.value_or(ManorScoutRsp());
    return {attributeLine(getLang("manor_holder"), manors().getHolderName(pos()), "", "",
                          "allied-star"),
            attributeLine(getLang("world_garrisons"), grouped(report.garrisons), "", "",
                          "checked-shield"),
            look::sectionHead(getLang("manor_guards", report.power)),
            smallRewards(report.units),
            look::sectionHead(getLang("manor_output")),
            smallRewards(territory()->reward)};
  }
  Nodes buttons() override {
    const bool isOwn = manors().isOurs(pos());
    // The tile is copied, so the answer to the question doesn't depend on this sheet still being
    // open.
    const auto giveUp = [pos = pos()] {
      ask({.name = "Manor:giveUp", .text = getLang("manor_give_up_ask"), .yes = [pos] {
             manors().reqManorGiveUp(pos);
           }});
    };
    auto go = pressUnless([this] { return whyNot(); },
                          wideButton(isOwn ? "main_1015" : "property_gongji", {},
                                     isOwn ? ButtonKind::Yellow : ButtonKind::Red, 230),
                          [this] { march(); });
    go->setName("takeTower");
    // The first entry is null unless the tower is the corps' own and the player is one of its
    // officials.
    return {isOwn && isCorpsOfficial(role().junTuanPos)
                ? wideButton("manor_give_up", giveUp, ButtonKind::Blue, 230)
                : nullptr,
            go};
  }
  // An empty result allows the march. The limit holds only for towers of others: with a limit of 2
  // and 2 held, troops may still go to an own tower, while a third tower gives error_22226.
  std::string whyNot() const {
    if (!isEventRunning(YYHD_ACT_12145_ID)) return "error_22220";
    if (role().junTuanId == 0) return "error_22223";
    const auto most = settingsOf<LingDiCommonCfg>().mostHeld;
    return !manors().isOurs(pos()) && std::ssize(manors().getMyManor()) >= most ? "error_22226"
                                                                                : "";
  }
  void march() {
    // Tower and holder are read before close(), because pos() depends on the load data of the open
    // sheet.
    const auto tower = object();
    const auto* holder = manors().getTeamInfoByManorPos(tower.pos);
    close();
    open(ArmyMod{.enemyType = MapTarget,
                 .type = TROOP_MANOR,
                 .targetXY = tower.pos,
                 .name = tower.name,
                 .lv = tower.lv,
                 .seenId = holder ? holder->corpsId : 0,
                 .isFriendly = manors().isOurs(tower.pos)});
  }

  std::optional<ManorScoutRsp> _report;
};

const ModuleRow<ManorTowerModule, ManorTowerMod> towerSheet{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
