/*
 * Draws a building for windows and lists: the picture follows from type and level, the title from
 * id and level, and the queue row joins both with a timer.
 */
#include "kite/module/build_module/building_views.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/build/build_manager.h"
#include "look/scenery/buildings.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

NodeRef buildingArt(std::int32_t type, std::int32_t lv, Size room) {
  // A type without a config row passes on an empty model name.
  const auto* kind = BuildManager::getBuildingTypeCfg(type);
  return make<Sprite>(look::buildingPicture(kind ? kind->model : "", look::grandeur(lv), room));
}

NodeRef buildingIcon(const BuildingRecord& building) {
  constexpr Size frame{96, look::measure::itemInRow};
  // The picture is 6 smaller than the frame both ways, so a width of 96 leaves 90.
  return look::inset(
      {.width = frame.width, .height = frame.height},
      {buildingArt(building.type, building.lv, {frame.width - 6, frame.height - 6})});
}

std::string buildingTitle(const BuildingRecord& building) {
  const auto name = the<BuildManager>().getBuildName(building.id);
  // Level 0 is not built yet, so no level follows the name.
  if (building.lv == 0) return name;
  return name + " " + colored(getLang("codeWord_132", building.lv), look::palette::brass3);
}

NodeRef buildQueueCell(const BuildingRecord& building) {
  return timedRow({.timer = timerOf(building),
                   .asker = "BuildQueueCell:onBtnClickHandler",
                   .left = buildingIcon(building),
                   .title = buildingTitle(building)});
}

}  // namespace kite
