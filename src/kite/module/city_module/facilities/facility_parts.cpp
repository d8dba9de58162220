/*
 * Holds the pieces that the facility windows share: the test of who may give orders in a city, and
 * two ways to draw a facility. The larger drawing reads the city's current level and builds on the
 * smaller one, which takes its level from the caller and so can also show a level not yet reached.
 */
#include "kite/module/city_module/facilities/facility_parts.h"

#include "kite/manager/role/role_manager.h"
#include "kite/rule/corps/corps.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

bool commandsCity(const CityView& city) {
  return city.isOurs() && isCorpsOfficial(role().junTuanPos);
}

NodeRef facilityFigure(std::int32_t facility, std::int32_t level) {
  const auto* row = config<CityEpFcltyCfg>().find(facility);
  // A facility without a row, such as a slot still unused, is drawn as a padlock and its level is
  // ignored.
  if (!row)
    return column({.gap = 6}, {look::item(1, "padlock"), richText(getLang("commanderList_1021"))});
  return column({.gap = 6}, {look::item(level + 1, row->icon),
                             make<Label>(getLang(row->name), look::bodyText(18)),
                             richText(getLang("common_role_level", level))});
}

NodeRef facilityHead(std::int32_t cityId, std::int32_t facility) {
  const auto level = cityExpand().getEpBuildLevel(cityId, facility);
  const auto effect =
      CityExpandManager::getBuildPropertyDesc(CityView(cityId).cfg, facility, level);
  return row(
      {.gap = 24, .padding = {12, 0}},
      {facilityFigure(facility, level), grow(richText(effect, look::quietText(19, COLOR_1)))});
}

}  // namespace kite
