/*
 * Shows the commander between two columns of equipment places, with the sum of all bonuses below.
 * Each refresh empties _room and builds picture, places and totals again from the manager, so no
 * node may be kept from one refresh to the next. Tapping a place opens the module for that part.
 */
#include "kite/module/commander_module/equip_panel.h"

#include "engine/sprite.h"
#include "kite/event/commander.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_equip_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/message/bag.h"
#include "kite/module/commander_module/piece_view.h"
#include "look/scenery/officer.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/badge.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

NodeRef slot(std::int32_t part) {
  const auto& manager = the<CommanderEquipManager>();
  auto dot = make<look::Badge>();
  // The dot tells that the bag holds something better for this part than what is worn.
  dot->setDot(manager.isBetterEquipOfBagByPart(part));
  auto place =
      column({.gap = 2}, {stack({.along = Lie::Start, .across = Lie::End},
                                {pieceIcon(manager.getBodyEquipInfo(part), part, 96), dot}),
                          make<Label>(manager.getPartName(part), look::outlinedText(15))});
  onTap(*place, [part] { open(CommanderEquipPartMod{part}); });
  return place;
}

// Three parts in a row from the first: 1 gives 1, 2 and 3 on the left, 4 gives 4, 5 and 6 on the
// right.
NodeRef slots(std::int32_t first) {
  return column({.gap = 12}, {slot(first), slot(first + 1), slot(first + 2)});
}

// Each property once, however many pieces add to it.
NodeRef totals() {
  // Pieces giving 50 and 30 of one property end up as a single line of 80. The map also keeps the
  // lines in order of property id.
  std::map<std::int32_t, std::int64_t> sum;
  for (const auto& [property, value] : the<CommanderEquipManager>().getBonuses())
    sum[property] += value;
  std::vector<NodeRef> lines{look::sectionHead(getLang("equip_totals"))};
  for (const auto& [property, value] : sum) lines.push_back(propertyLine(property, double(value)));
  if (sum.empty()) lines.push_back(make<Label>(getLang("equip_nothing"), look::quietText()));
  return column({.gap = 6, .padding = {14, 0}, .across = Lie::Fill}, std::move(lines));
}

}  // namespace

void CommanderEquipPanel::registerAll() {
  refreshOn<CmderEquipBagRsp, CmderEquipBagNotify, BagChangeNotify>();
}

void CommanderEquipPanel::doRefresh() {
  auto bust = make<Sprite>(look::officerBust(int(role().touXiang), 360));
  _room->removeChildren();
  // Later children lie on top: the light, then the bust, then the places.
  _room->add(stack(
      {.height = 460},
      {make<Sprite>(look::spotlight(3, {640, 460})), grow(column({.along = Lie::End}, {bust})),
       grow(row({.padding = {20, 18}, .across = Lie::Start}, {slots(1), space(), slots(4)}))}));
  _room->add(totals());
}

}  // namespace kite
