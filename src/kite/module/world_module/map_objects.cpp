/*
 * Describes players' bases and resource mines to the maps by registering a row for each. A row
 * hands over functions that take a MapObject: one for its picture and plate, one for the ring's
 * buttons, one for the lines of the tile sheet. They work out their results at each call from the
 * object, the configuration, the world manager and relationTo, and store nothing themselves.
 */
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/world/raid.h"
#include "look/scenery/world.h"
#include "look/widgets/panel.h"
#include "sdk/sdk_manager.h"

// Bases and mines on the maps.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using Buttons = std::vector<MapButton>;

const Buttons attackButtons{{OperateAttack, 270}, {OperateScout, 0}, {OperateTileInfo, 180}};

NodeRef fact(const char* key, std::string value, const char* icon) {
  return attributeLine(getLang(key), std::move(value), "", "", icon);
}

MapLook baseLook(const MapObject& base) {
  const auto relation = relationTo(base.id, base.view.junTuanID);
  // Strangers get a steel roof, though their name has the colour of the relation. art is not
  // compared when the map decides whether to redraw, but a new relation also changes color, and a
  // new size changes variant.
  const auto roof = relation == Relation::Other ? look::palette::steel4 : colorOf(relation);
  const int size = baseSizeOf(base.view.fanRongLv);
  return {.art = [=] { return look::worldBase(roof, size); },
          .variant = size,
          .name = base.name,
          .color = colorOf(relation),
          .tiles = relation == Relation::Other ? 0 : 1,
          .isShielded = base.view.isProtected == 1,
          .status = base.view.outState == 1 ? getLang("kf_warlord_24") : "",
          .titleId = base.view.titleId};
}

Buttons warlordBaseButtons(Relation relation) {
  if (relation != Relation::Own && relation != Relation::Ally) return attackButtons;
  Buttons buttons =
      relation == Relation::Own
          ? Buttons{{OperateOwnTroops, 0}, {OperateDefense, 270}, {OperateTileInfo, 180}}
          : Buttons{{OperateGuard, 270}, {OperateScout, 0}, {OperateTileInfo, 180}};
  // Both lists leave 90 degrees free for the rescue. The ring places buttons by angle, so
  // inserting it second moves no other button.
  if (answerTo<EventName::WARLORD_FACTS>().isOpen())
    buttons.insert(buttons.begin() + 1, {OperateRescue, 90});
  return buttons;
}

Buttons baseButtons(const MapObject& base) {
  const auto relation = relationTo(base.id, base.view.junTuanID);
  if (base.sceneId == KUAF_SCENE) return warlordBaseButtons(relation);
  // The branches below write to places 0 and 1, so attack and scout have to stay first.
  Buttons buttons{
      {OperateAttack, 270}, {OperateScout, 0}, {OperateTileInfo, 180}, {OperatePortTrade, 90}};
  if (relation == Relation::Own) {
    buttons[0] = {OperateOwnTroops, 0};
    buttons[1] = {OperateDefense, 270};
  } else if (relation == Relation::Ally) {
    buttons[0].operate = OperateGuard;
  } else if (base.sceneId == WORLD_SCENE) {
    // Five buttons share the ring in steps of 72 degrees: 270, 342, 54 (414 - 360), 126 and 198.
    // Strangers and hostile players on other scenes keep the four above.
    buttons = {{OperateAttack, 270},
               {OperateScout, 342},
               {OperateSuperWeapon, 54},
               {OperateTileInfo, 198},
               {OperatePortTrade, 126}};
  }
  if (the<sdk::SDKManager>().isIosReviewServer())
    std::erase_if(buttons, [](auto& button) { return button.operate == OperateTileInfo; });
  return buttons;
}

Nodes baseFacts(const MapObject& base) {
  const auto& view = base.view;
  // The id and map are captured by value, as the button can be pressed long after this call.
  auto profile = look::button(
      getLang("world_profile"),
      [id = base.id, mapId = toServerSceneId(base.sceneId)] { lookAtPlayer(id, mapId); },
      {.kind = look::ButtonKind::Blue, .width = 240});
  return {fact("world_fact_power", grouped(view.power), "power-lightning"),
          fact("world_fact_corps", view.junTuan.empty() ? getLang("common_none") : view.junTuan,
               "allied-star"),
          fact("world_fact_prosperity", grouped(view.fanRong) + "/" + grouped(view.fanRongMax),
               "capitol"),
          view.isProtected == 1 ? note(getLang("error_22205")) : nullptr, row({profile})};
}

const MapKindRow bases{
    {.type = TROOP_PLAYER, .look = baseLook, .buttons = baseButtons, .facts = baseFacts}};

// Mine data can be there with nobody gathering, so an empty idList counts the same as no data.
const MapMineData* gatherersAt(const MapObject& mine) {
  const auto* held = the<WorldManager>().view.getViewMine(mine.pos, mine.sceneId);
  return held && !held->idList.empty() ? held : nullptr;
}

MapLook mineLook(const MapObject& mine) {
  const auto* row = config<KuangDianCfg>().find(std::int32_t(mine.id));
  // A mine without a configuration row takes the look of kind 0, which is the unknown one unless a
  // row registers type 0.
  if (!row) return mapKind(0).look(mine);
  const auto resource = itemThing(resourceOf(*row));
  MapLook shown{.art = [ore = look::Ore(row->leixing)] { return look::resourceField(ore); },
                .sign = resource.icon,
                .signColor = resource.color.value_or(COLOR_1),
                .status = row->wzzd == ManorZone      ? getLang("world_manor_mine")
                          : row->zudui == row->shared ? getLang("world_shared_mine")
                                                      : ""};
  // Without gatherers the name stays empty, so the plate shows just the level, and no frame is
  // drawn.
  if (const auto* held = gatherersAt(mine)) {
    const auto& world = the<WorldManager>();
    shown.name = world.joint.getTeamMineName(held->playerName, mine.pos).first;
    // isMyMine is asked first, because the first id of several gatherers may be another player's.
    shown.color = colorOf(world.view.isMyMine(mine.pos, mine.sceneId)
                              ? Relation::Own
                              : relationTo(held->idList.front(), held->junTuanId));
    shown.tiles = 1;
  }
  return shown;
}

Nodes mineFacts(const MapObject& mine) {
  const auto* cfg = config<KuangDianCfg>().find(std::int32_t(mine.id));
  if (!cfg) return {};
  const auto* held = gatherersAt(mine);
  const auto& world = the<WorldManager>();
  // Taken apart from held, as a mine with nobody in it may still have a known remainder. Without
  // data the full reserve is shown, so 5000 reads as 5000 of 5000; a reserve of 0 gets no such
  // line.
  const auto* seen = world.view.getViewMine(mine.pos, mine.sceneId);
  const auto resource = itemThing(resourceOf(*cfg));
  Nodes facts{
      fact("world_fact_yield", getLang("world_per_minute", formatNumber(double(cfg->speed))),
           resource.icon.c_str()),
      cfg->reserve > 0
          ? fact("world_fact_left",
                 grouped(seen ? seen->left : cfg->reserve) + "/" + grouped(cfg->reserve),
                 "cargo-crate")
          : nullptr,
      fact("world_fact_holder", held ? held->playerName : getLang("world_nobody"), "mining"),
      cfg->wzzd == ManorZone ? note(getLang("world_manor_mine_hint")) : nullptr,
      cfg->zudui == cfg->shared ? note(getLang("world_shared_mine_hint")) : nullptr,
      look::sectionHead(getLang("world_guard_rewards")),
      rewards(cfg->item, {.names = true})};
  if (world.view.isMyMine(mine.pos, mine.sceneId) && world.joint.getOccupiedInfo(mine.pos)) {
    facts.push_back(row({look::button(getLang("world_rename_mine"),
                                      [pos = mine.pos] { open(CorpsMineNameMod{pos}); },
                                      {.kind = look::ButtonKind::Blue, .width = 240})}));
  }
  return facts;
}

Buttons mineButtons(const MapObject& mine) {
  const auto& view = the<WorldManager>().view;
  // No allied holder means that the mine is free or hostile, and both get attackButtons;
  // MapCircleModule turns the attack into gathering when it finds nobody hostile. A mine held by
  // allies alone loses the scouting, and one's own shows the troops instead of the attack.
  if (!view.getAlliedMine(mine.pos, mine.sceneId)) return attackButtons;
  if (!view.isMyMine(mine.pos, mine.sceneId)) return {{OperateAttack, 270}, {OperateTileInfo, 180}};
  return {{OperateOwnTroops, 0}, {OperateTileInfo, 180}};
}

const MapKindRow mines{
    {.type = TROOP_RES, .look = mineLook, .buttons = mineButtons, .facts = mineFacts}};

}  // namespace
}  // namespace kite
