/*
 * Draws the window for treasure maps, and sets how hunters and guards look on the world map. The
 * window reads TreasureMapManager for the current target and the hunts left, and the config tables
 * for maps and monsters. Using, composing or giving up a map sends a request, and the server's
 * notices then redraw the page. A map is in use as long as getTreasureMapTime is above 0, which
 * decides between the two forms of the target row and closes the use buttons.
 */
#include "kite/game/answers.h"
#include "kite/manager/world/treasure_map_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "look/scenery/world.h"
#include "look/scenery/world_sights.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

TreasureMapManager& maps() { return the<TreasureMapManager>(); }

// Starts from a pirate camp, which stays for monsters that aren't in HunterCfg or are of another
// type there. Hunters and guards get the dig, with a chest for guards only.
MapLook monsterLook(const MapObject& monster) {
  const auto* cfg = config<HunterCfg>().find(std::int32_t(monster.id));
  MapLook shown{
      .art = look::pirateCamp, .name = monster.name, .color = look::qualityColors(6).light};
  if (!cfg || (cfg->monstertype != cfg->Hunter && cfg->monstertype != cfg->TreasureGuard))
    return shown;
  // Copies the answer and not the config pointer, as the picture is made later.
  shown.art = [hasChest = cfg->monstertype == cfg->TreasureGuard] {
    return look::treasureDig(hasChest);
  };
  shown.color = look::qualityColors(cfg->isHighLevel == 1 ? 5 : 3).light;
  // The comparison turns into a number: 1 for the monster at the target's position and 0 for the
  // others.
  shown.tiles = monster.pos == maps().getTarget().pos;
  return shown;
}

Nodes monsterFacts(const MapObject& monster) {
  const auto* cfg = config<HunterCfg>().find(std::int32_t(monster.id));
  // Without rewards there are no facts at all, so the heading never stands alone.
  if (!cfg || cfg->reward.empty()) return {};
  return {look::sectionHead(getLang("map_event_rewards")), rewards(cfg->reward, {.names = true})};
}

const MapKindRow onMap{{.type = GameDef::TROOP_MONSTER,
                        .look = monsterLook,
                        .buttons =
                            [](auto&) {
                              return std::vector<MapButton>{
                                  {OperateAttack, 270}, {OperateScout, 0}, {OperateTileInfo, 180}};
                            },
                        .facts = monsterFacts}};

NodeRef targetRow() {
  const auto& target = maps().getTarget();
  // No map is in use here, but the target still holds the result of the last one, and the text is
  // chosen by it. Any result but found or lost gets the general text.
  if (maps().getTreasureMapTime() <= 0) {
    const char* text = target.result == target.Found  ? "treasure_found"
                       : target.result == target.Lost ? "treasure_lost"
                                                      : "treasure_none_text";
    return infoRow(
        {.left = emblemIcon("compass"), .title = getLang("treasure_none"), .text = getLang(text)});
  }
  // Giving up goes through a question, and the request is sent only on yes.
  const auto quit = [] {
    ask({.name = "Treasure:quit", .text = getLang("treasure_quit_ask"), .yes = [] {
           maps().reqTreasureMapQuitReq();
         }});
  };
  return infoRow({.left = emblemIcon("open-treasure-chest"),
                  .title = getLang("treasure_located"),
                  .text = whereText(target.pos),
                  .under = countdownTo(double(target.expireTime)),
                  .right = row({.gap = 6}, {rowButton("manor_give_up", quit, ButtonKind::Blue),
                                            goButton(target.pos)})});
}

NodeRef mapRow(const TreasureMapCfg& map) {
  const auto owned = itemThing(map.map).owned, pieces = itemThing(map.pieces.id).owned;
  auto compose = rowButton(
      "treasure_compose", [id = map.id] { maps().reqTreasureMapCompose(id); }, ButtonKind::Blue);
  // The guard may be missing from HunterCfg. The map then counts as an ordinary one and its row
  // shows no rewards.
  const auto* guard = config<HunterCfg>().find(map.guard);
  const bool isElite = guard && guard->isHighLevel == 1;
  // An elite guard with no hunts left makes the press ask first, and the question names the map's
  // duration: 7200 seconds give 2 hours. In all other cases the request goes out at once.
  auto use = rowButton("treasure_use", [isElite, id = map.id, hours = map.seconds / 3600] {
    const auto send = [id] { maps().reqTreasureMapUse(id); };
    if (!isElite || maps().getRemainCounts().countGuardTop > 0) return send();
    ask({.name = "Treasure:use", .text = getLang("treasure_use_ask", hours), .yes = send});
  });
  use->setName("useMap" + std::to_string(map.id));
  // Composing needs the full number of pieces, so 9 of 10 keep the button grey. Using needs a map
  // in the bag and none in use, as there is one target at a time.
  compose->setGray(pieces < map.pieces.count);
  use->setGray(owned == 0 || maps().getTreasureMapTime() > 0);
  auto shown = itemRow({map.map, owned});
  shown.text = getLang("treasure_pieces", costText(pieces, map.pieces.count));
  if (isElite)
    shown.text =
        getLang("treasure_hunts_left", maps().getRemainCounts().countGuardTop) + "\n" + shown.text;
  shown.under = guard ? smallRewards(guard->reward) : nullptr;
  shown.right = column({.gap = 6}, {compose, use});
  return infoRow(shown);
}

// Gives null when no such hunter is found on the map. The page passes that on, so pageOfRows must
// go on accepting null rows.
NodeRef hunterRow(const HunterCfg& hunter) {
  const auto nearest = nearestOnWorldMap([&](auto& object) { return object.id == hunter.id; });
  if (!nearest) return nullptr;
  // Two separate counts: countTop for high-level hunters and count for the rest. Elite guards have
  // a third, countGuardTop, which the map rows use.
  const auto& left = maps().getRemainCounts();
  return infoRow(
      {.left = emblemIcon("spade"),
       .title = getLang(hunter.name) + "  " + getLang("codeWord_132", hunter.lvl),
       .text = getLang("treasure_hunts_left", hunter.isHighLevel == 1 ? left.countTop : left.count),
       .right = goButton(*nearest)});
}

NodeRef treasurePage() {
  Nodes parts{targetRow(), look::sectionHead(getLang("treasure_maps"))};
  for (const auto& map : config<TreasureMapCfg>()) parts.push_back(mapRow(map));
  parts.push_back(look::sectionHead(getLang("treasure_sources")));
  // Guards are in the same table but are left out, as only hunters are listed as sources.
  for (const auto& hunter : config<HunterCfg>())
    if (hunter.monstertype == hunter.Hunter) parts.push_back(hunterRow(hunter));
  return pageOfRows(std::move(parts));
}

class TreasureModule final : public EventWindow {
 public:
  TreasureModule()
      : EventWindow("treasure_title", {{"treasure_title", scrollPage(treasurePage)}}) {}

 private:
  void registerAll() override {
    // The bag is included because the rows show how many maps and pieces the player owns.
    refreshOn<TreasureMapInfoNotify, TreasureMapHunterNotify, TreasureMapComposeRsp,
              BagChangeNotify>();
  }
  void askServer() override {
    // The answer to this request comes as a notice, so Answers is told which message to expect
    // before the request is sent.
    the<Answers>().expect({opcodeOf<TreasureMapInfoNotify>()});
    maps().reqTreasureMapInfo();
  }
  NodeRef header() override {
    return featureBanner("gold peaks treasure-map", "treasure_title", "treasure_text",
                         "treasure_rules");
  }
};

const ModuleRow<TreasureModule, TreasureMod> table{{.number = 1213}};

}  // namespace
}  // namespace kite
