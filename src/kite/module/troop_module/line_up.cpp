/*
 * Turns troop data into the picture blocks that pages show: unit tiles, officer heads and a
 * carrier. Each function builds its nodes anew from its arguments and keeps no state, so a caller
 * that wants fresh data has to call again. Ids are resolved against the game's tables on the way.
 */
#include "kite/module/troop_module/line_up.h"

#include "engine/sprite.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/rule/officer/officer.h"
#include "look/scenery/units.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

NodeRef unitTile(std::int32_t unitId, const std::string& count, float side) {
  auto tile = itemIcon({unitId, 0}, side);
  tile->setCount(count);
  return tile;
}

NodeRef unitTiles(const std::vector<WeaponUnit>& units) {
  constexpr float side = 76, height = 92;
  Nodes places;
  // Places count from 1 and are matched by index, so the order of the units does not matter and a
  // gap keeps its numbered frame. A unit with an amount of 0 or less counts as a gap.
  for (int place = 1; place <= troopPlaces; ++place) {
    const auto unit = std::ranges::find(units, place, &WeaponUnit::index);
    if (unit == units.end() || unit->amount <= 0) {
      places.push_back(look::inset(
          {.height = height},
          {make<Label>(std::to_string(place), look::bodyText(24, look::palette::navy6))}));
      continue;
    }
    const Thing thing = the<Things>().find(NeedKind::Weapon, unit->id);
    auto name = look::quietText(15, getQualityColor3b(thing.quality));
    name.lines = 2;
    auto words = column({.gap = 2, .across = Align::Start},
                        {make<Label>(formatNumber(double(unit->amount)), look::bodyText(20)),
                         make<Label>(thing.name, name)});
    places.push_back(
        look::inset({.across = Align::Fill, .height = height},
                    {row({.gap = 8, .padding = 8}, {unitTile(unit->id, "", side), grow(words)})}));
  }
  return inColumns(std::move(places), rowPlaces);
}

NodeRef officerHeads(const std::vector<ReportOfficer>& officers, const char* noneKey,
                     const std::function<void(std::int32_t)>& tapped) {
  Nodes heads;
  for (const auto& each : officers) {
    const auto officer = officerView({.id = each.id, .lv = each.lv, .qual = each.qual});
    // Unknown officers are skipped before they count, so the limit applies to heads that are
    // really shown.
    if (!officer || std::ssize(heads) >= troopPlaces) continue;
    heads.push_back(officerIcon(officer));
    // The callback and id are copied, since a tap comes after the report may be gone.
    if (tapped) onTap(*heads.back(), [tapped, id = each.id] { tapped(id); });
  }
  return heads.empty() ? note(getLang(noneKey)) : row({.gap = 6}, std::move(heads));
}

NodeRef carrierPicture(const HangMuCfg& row, float width) {
  return make<Sprite>(look::shipPicture(look::UnitKind::Carrier, row.color, width));
}

}  // namespace kite
