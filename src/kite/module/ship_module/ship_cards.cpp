#include "kite/module/ship_module/ship_cards.h"

#include "engine/box.h"
#include "kite/event/ship.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/manager/ship_manager.h"
#include "look/scenery/units.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

NodeRef shipCards(std::int32_t chosen, std::function<void(const ShipData&)> choose) {
  constexpr float gap = 8, width = 612, widest = 84;
  const auto ships = the<ShipManager>().getShipDatasInOrder(ShipManager::Order::Power);
  const float side = std::min(widest, width / float(ships.size() + 1) - gap);
  std::vector<NodeRef> cards;
  for (const auto& ship : ships) {
    const auto* row = config<HangMuCfg>().find(ship.id);
    if (!row) continue;
    auto card = make<look::ItemFrame>(side);
    card->setQuality(row->color);
    card->setPicture(look::shipPicture(look::UnitKind::Carrier, row->color, side - 10));
    card->setLevel(getLang("codeWord_132", ship.level));
    card->setSelected(ship.index == chosen);
    onTap(*card, [=] { choose(ship); });
    cards.push_back(card);
  }
  auto more = look::item(1, "health-normal", {}, side);
  more->setName("more");
  onTap(*more, [] { open(ShipBuildMod{}); });
  cards.push_back(more);
  return row({.gap = gap, .padding = {14, 10}, .along = Lie::Start}, std::move(cards));
}

}  // namespace kite
