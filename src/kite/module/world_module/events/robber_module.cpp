#include "kite/event/troop/army.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/tile_sheet.h"
#include "look/scenery/world_sights.h"

// The robbers who camp near bases.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

const JLShuXingCfg* rowOf(const MapObject& camp) {
  return config<JLShuXingCfg>().find(std::int32_t(camp.id));
}
bool hasBox(const MapObject& camp) { return rowOf(camp) && rowOf(camp)->box == 1; }

const MapKindRow onMap{{.type = TROOP_ROBBER,
                        .look =
                            [](const MapObject& camp) {
                              return MapLook{
                                  .art = [box = hasBox(camp)] { return look::robberCamp(box); },
                                  .variant = hasBox(camp),
                                  .name = camp.name,
                                  .color = look::qualityColors(hasBox(camp) ? 5 : 6).light};
                            },
                        .tapped = [](const MapObject& camp) { open(RobberOperateMod{camp.pos}); },
                        .isScouted = false}};

// What the robbers have, and the way to take it back.
class RobberOperateModule final : public TileSheet {
  MapObject object() const override {
    const auto pos = loadData<RobberOperateMod>().pos;
    return the<WorldManager>().view.objectAt(pos).value_or(MapObject{pos, WORLD_SCENE});
  }
  void registerAll() override { refreshOn<MapViewPlayerNotify>(); }
  NodeRef head() override { return rowOf(object()) ? TileSheet::head() : nullptr; }
  Nodes facts() override {
    const auto camp = object();
    const auto* row = rowOf(camp);
    if (!row) return {note(getLang("raiders_gone"))};
    return {note(getLang(hasBox(camp) ? "raiders_box_text" : "raiders_text")),
            attributeLine(getLang("world_fact_power"), grouped(camp.view.power), "", "",
                          "power-lightning"),
            look::sectionHead(getLang("map_event_rewards")), rewards(row->reward, {.names = true})};
  }
  Nodes buttons() override {
    const auto camp = object();
    if (!rowOf(camp)) return {};
    auto go = wideButton(
        "property_gongji",
        [this, camp] {
          close();
          open(ArmyMod{.enemyType = Pirate,
                       .type = TROOP_ROBBER,
                       .targetXY = camp.pos,
                       .name = camp.name,
                       .lv = camp.lv,
                       .seenId = camp.id,
                       .id = std::int32_t(camp.id),
                       .isBox = hasBox(camp)});
        },
        look::ButtonKind::Red);
    go->setName("attackRobbers");
    return {go};
  }
};
const ModuleRow<RobberOperateModule, RobberOperateMod> sheet{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
