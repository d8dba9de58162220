/*
 * Gives lists of map places their common parts: a fitted picture, a text with the distance from
 * home, and the way to a tile. goButton leads through visitOwnTile, which is plain visitTile
 * except for a Peak War battle that is not the one being watched.
 */
#include "kite/module/world_module/map_rows.h"

#include <algorithm>

#include "engine/sprite.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/war/top_war_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_kinds.h"

namespace kite {

engine::NodeRef placePicture(const MapObject& place, engine::Size room) {
  auto picture = engine::make<engine::Sprite>(mapKind(place.type).look(place).art().picture);
  const auto size = picture->size();
  // The smallest factor wins, so the picture fits both ways, keeps its shape and grows at most 1.4
  // times: 100 by 50 in a room of 120 by 120 gives 1.2, hence 120 by 60.
  const float scale = std::min({1.4f, room.width / size.width, room.height / size.height});
  picture->setSize({size.width * scale, size.height * scale});
  return picture;
}

std::string whereText(std::int32_t pos, int sceneId) {
  const auto& world = the<WorldManager>();
  if (!world.hasBaseOn(sceneId)) return tileText(pos);
  return getLang("world_where", tileText(pos),
                 WorldUtil::getTileDistance(world.getSelfPos(sceneId), pos));
}

void visitTile(std::int32_t pos, int sceneId) {
  const auto [x, y] = WorldUtil::numToTile(pos);
  goToTile(sceneId, x, y);
  // Nothing flashes on an empty tile, or on one whose object is not known yet.
  if (auto* object = the<SceneManager>().getObj(pos)) showFlashEffect(*object);
}

void visitOwnTile(std::int32_t pos, int sceneId) {
  const auto own = topWar().getMyBtlId();
  if (sceneId != DFDJ_SCENE || own == topWar().getBattleId()) return visitTile(pos, sceneId);
  topWar().visit(own, WorldUtil::numToTile(pos));
}

engine::NodeRef goButton(std::int32_t pos, int sceneId) {
  return look::button(getLang("kit_go"), [=] { visitOwnTile(pos, sceneId); },
                      {.kind = look::ButtonKind::Blue, .width = 110});
}

}  // namespace kite
