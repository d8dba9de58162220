/*
 * Draws a piece of equipment in parts that other windows put together: icon, coloured name,
 * bonuses and holes. The icon and the name share qualityOf, so their colours agree. The holes also
 * take taps and open the window for stones with the piece and the number of the hole.
 */
#include "kite/module/commander_module/piece_view.h"

#include "kite/event/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander_equip_manager.h"
#include "look/widgets/badge.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

namespace {

// One icon for each part of the body, in order from part 1. bodyParts must not exceed the six
// entries, as pieceIcon clamps to it and not to the length of this array.
constexpr const char* partIcons[] = {"captain-hat-profile", "kevlar-vest",    "gloves",
                                     "belt-armor",          "steeltoe-boots", "pocket-watch"};

// The higher of the raised quality and the one in the table: 3 and 4 give 4. An item without a row
// counts as 1 there.
int qualityOf(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  return std::max(raisedQuality(piece), row ? row->pinzhi : 1);
}

NodeRef hole(const ItemData& piece, std::int32_t number, float side) {
  const auto set = holeOf(piece, number);
  // Only a value above Empty is the id of a stone and gets looked up. Empty and Closed are states
  // with icons of their own.
  const Thing stone = set > Empty ? itemThing(set) : Thing{};
  auto icon = look::item(stone.quality,
                         set == Closed  ? "padlock"
                         : set == Empty ? "plain-circle"
                                        : stone.icon,
                         {}, side);
  if (set <= Empty) setGray(*icon, true);
  auto dot = make<look::Badge>();
  dot->setDot(the<CommanderEquipManager>().isCanMosaic(piece, number));
  auto place = stack({.along = Lie::Start, .across = Lie::End}, {icon, dot});
  place->setName("hole" + std::to_string(number));
  // The piece is copied into the handler, so a tap still works when the caller's record is gone.
  onTap(*place, [piece, number] { open(CommanderEquipMosaicMod{number, piece}); });
  return place;
}

}  // namespace

NodeRef pieceIcon(const ItemData* piece, std::int32_t part, float side) {
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  // Covers both no piece at all and a piece whose item has no row in the table.
  if (!row) {
    // Part numbers start at 1 and the array at 0. Clamping first keeps a wrong number inside the
    // array: 0 is treated as part 1.
    auto empty = look::item(1, partIcons[std::clamp(part, 1, bodyParts) - 1], {}, side);
    setGray(*empty, true);
    return empty;
  }
  auto icon = look::item(qualityOf(*piece), itemThing(piece->itemId).icon, {}, side);
  if (piece->diy > 0) icon->setLevel("+" + std::to_string(piece->diy));
  return column({.gap = 4}, {icon, look::stars(piece->level, row->qianghua_max, side / 6)});
}

std::string pieceName(const ItemData& piece) {
  return colored(itemThing(piece.itemId).name, getQualityColor3b(qualityOf(piece)));
}

NodeRef pieceLines(const ItemData& piece) {
  std::vector<NodeRef> lines;
  for (const auto& [property, value] : pieceBonuses(piece))
    lines.push_back(propertyLine(property, double(value)));
  return column({.gap = 4, .across = Lie::Fill}, std::move(lines));
}

NodeRef holes(const ItemData& piece, float side) {
  std::vector<NodeRef> all;
  // Holes are counted from 1, both here and in the message that a tap sends.
  for (std::int32_t number = 1; number <= equipHoles; ++number)
    all.push_back(hole(piece, number, side));
  return row({.gap = 10}, std::move(all));
}

}  // namespace kite
