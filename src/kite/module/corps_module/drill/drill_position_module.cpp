// The drill boss on the world map.
#include "kite/core/clock.h"
#include "kite/event/troop/army.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/city_module/map/city_actions.h"
#include "kite/module/corps_module/drill/drill_parts.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/tile_sheet.h"
#include "kite/rule/common.h"
#include "look/scenery/world.h"

namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

// Two cards to a row; the list scrolls once it is higher than 290.
NodeRef defenderRows(const std::vector<CityDefender>& defenders) {
  Nodes cards;
  for (const auto& defender : defenders)
    cards.push_back(defenderCard(defender, "battle-tank", "team_yanxi_defender"));
  return scrollBeyond(290, inColumns(std::move(cards), 2));
}

// The sheet for a drill boss tapped on the map. The boss comes with the load data, but its defense
// must be asked for: askServer sends the request, the answer is stored in _defense, and the
// refresh draws it. The player's energy is kept by drill() and has its own request and message.
class TeamYanxiCityInfoModule final : public TileSheet {
  MapObject object() const override { return loadData<TeamYanxiCityInfoMod>().info; }

  void registerAll() override {
    // Clears the numbers of a boss shown earlier, so that they don't stand here until the new
    // answer comes.
    _defense = {};
    on<YanxiDefensiveInfoRsp>(ifAskedHere([this](auto& answer) {
      _defense = answer;
      refresh();
    }));
    // The push can list several bosses, so it is matched by map position. It serves only as a
    // signal: at 0 hp the sheet closes, otherwise the whole defense is asked for again, troops and
    // buffs included.
    on<YanxiBossJDNotify>([this](auto& push) {
      for (const auto& boss : push.list)
        if (boss.pos == object().pos)
          boss.hp == 0 ? close() : drill().reqYanxiDefensiveInfoReq(boss.pos);
    });
    on<MapViewPlayerNotify>([this] {  // the drill may have run out of time
      if (!the<WorldManager>().view.objectAt(object().pos, object().sceneId)) close();
    });
    refreshOn<CorpsBossNengLiangNotify>();
  }

  void askServer() override {
    drill().reqYanxiDefensiveInfoReq(object().pos);
    drill().reqCorpsBossNengLiangReq();
  }

  Nodes facts() override {
    // The buff list may lack this property, as it does before the first answer; the line is then
    // left out by a null node.
    const auto buff = std::ranges::find(_defense.buffList, piercingProperty, &KeyInt64::key);
    return {drillDefenseBar(_defense.hpCur, _defense.hpMax),
            buff == _defense.buffList.end()
                ? nullptr
                : centred(getLang("team_yanxi_43", buff->value), look::bodyText(18, COLOR_6)),
            look::sectionHead(getLang("cityBattle_1004")), defenderRows(_defense.troopList),
            row({.gap = 12}, {make<Label>(getLang("team_yanxi_energy", drill().getYanxiNengLiang()),
                                          look::bodyText(18)),
                              helpButton("TeamYanxiCityInfoModule:onClickTips",
                                         getLang("yanxigongjitips", commonCfg("drillEnergy")))})};
  }

  Nodes buttons() override {
    // The closure keeps its own copy of the boss.
    return {wideButton(
                "team_yanxi_details", [boss = object()] { open(WildInfoMod{boss.pos, boss}); },
                look::ButtonKind::Blue),
            pressUnless([this] { return whyNot(); },
                        wideButton("team_yanxi_attack", {}, look::ButtonKind::Red),
                        [this] { attack(); })};
  }

  std::string whyNot() const {
    const auto corps = object().view.junTuanID;
    // Zero is tested on its own, because otherwise a boss without a corps would match a player
    // whose corps id is 0.
    if (corps == 0 || corps != role().junTuanId) return "error_22482";
    const auto* running = the<ActivityManager>().getActIconInfo(ACT_YANXI_ID);
    // A missing activity and one whose time3 is still ahead give the same reason. After that, a
    // march already attacking the boss blocks a second one.
    if (!running || double(running->time3) > getServerTime()) return "team_1339";
    return the<WorldManager>().marches.isAttackingJTYanxiBoss() ? "team_yanxi_38" : "";
  }

  void attack() {
    // The copy is made before close(), since object() reads the load data of the window being
    // closed.
    const auto boss = object();
    close();
    open(ArmyMod{.enemyType = City,
                 .mapId = toServerSceneId(boss.sceneId),
                 .type = TROOP_YANXI,
                 .targetXY = boss.pos,
                 .name = boss.name,
                 .lv = boss.lv});
  }

  YanxiDefensiveInfoRsp _defense;
};
const ModuleRow<TeamYanxiCityInfoModule, TeamYanxiCityInfoMod> table;

// Progress is found by map position. Until it is known, the status is just the name of the corps;
// with 300 of 1000 hp left, two spaces and outOf(300, 1000) follow.
MapLook bossLook(const MapObject& boss) {
  const auto& progress = the<WorldManager>().view.getTeamBossInfoList();
  const auto known = progress.find(boss.pos);
  return {.art = [] { return look::worldBase(look::palette::red, 2); },
          .name = nameOf(boss.id, boss.name),
          .color = look::qualityColors(6).light,
          .tiles = 1,
          .status =
              boss.view.junTuan +
              (known == progress.end() ? "" : "  " + outOf(known->second.hp, known->second.hpMax))};
}

// The name is filled in here on a copy, so the sheet passes it on to ArmyMod when the player
// attacks.
void showBoss(MapObject boss) {
  boss.name = nameOf(boss.id, boss.name);
  open(TeamYanxiCityInfoMod{boss});
}

const MapKindRow bosses{{.type = TROOP_YANXI, .look = bossLook, .tapped = showBoss}};

// Tells the formation editor of the drill's own energy and pace.
class DrillMarches final : public BaseManager {
  // Whoever raises these events passes a question by reference, and the handlers write the answer
  // into it. Both test the target's type, so other marches keep their values.
  void registerAll() override {
    on<EventName::MARCH_PACE>([](auto& asked) {
      if (asked.target.type == TROOP_YANXI) asked.march.to = MarchTo::Drill;
    });
    on<EventName::MARCH_ENERGY>([](auto& asked) {
      if (asked.target.type != TROOP_YANXI) return;
      asked.left = drill().getYanxiNengLiang();
      asked.text = "team_yanxi_energy";
    });
  }
};
const ManagerRow<DrillMarches> drillMarchesRow;

}  // namespace
}  // namespace kite
