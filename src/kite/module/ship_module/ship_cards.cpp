/*
 * Builds the cards, icons and names by which carriers and warships are shown. Carriers come in two
 * forms: owned ones as ShipData, whose table row is looked up by id, and mere kinds, for which
 * finestCarrier and offeredShip start from the row alone. shipCards passes the player's carriers
 * to shipChoice, which makes a shipCard for each and adds a last card that leads to the shop.
 * Nothing is stored here; taps go to the callbacks that the caller gives.
 */
#include "kite/module/ship_module/ship_cards.h"

#include "engine/box.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/rule/ship/battle_ship.h"
#include "look/scenery/units.h"

namespace kite {

using namespace engine;

Ref<look::ItemFrame> shipCard(const ShipData& ship, float side) {
  const auto* row = ShipManager::getShipCfgById(ship.id);
  // A carrier without a table row is still drawn, with quality 1.
  const int quality = row ? row->color : 1;
  auto card = make<look::ItemFrame>(side);
  card->setQuality(quality);
  card->setPicture(look::shipPicture(look::UnitKind::Carrier, quality, side - 10));
  card->setLevel(getLang("codeWord_132", ship.level));
  return card;
}

// The row is read without a check, so the carrier must have one.
std::string shipName(const Carrier& ship) {
  return ShipManager::getShipName(*ship.row, ship.data.name, ship.data.grade);
}

NodeRef shipChoice(const std::vector<ShipData>& ships, std::int32_t chosen, ChooseShip choose,
                   const std::function<NodeRef(float side)>& last) {
  constexpr float gap = 8, width = 572, widest = 84;
  // The cards shrink to fit the line. One place more than there are carriers is reckoned, for
  // `last`, which also keeps an empty list from dividing by zero. 5 carriers would get 572 / 6 - 8
  // = 87.3 and are held to 84; 7 get 572 / 8 - 8 = 63.5.
  const float side = std::min(widest, width / float(ships.size() + 1) - gap);
  std::vector<NodeRef> cards;
  for (const auto& ship : ships) {
    auto card = shipCard(ship, side);
    card->setName("carrier" + std::to_string(ship.index));
    // `chosen` is compared with the carrier's own index, not with its position in the list.
    card->setSelected(ship.index == chosen);
    // The tap holds copies of the carrier and of the callback, so it does not depend on the list
    // that was passed in.
    onTap(*card, [=] { choose(ship); });
    cards.push_back(card);
  }
  if (last) cards.push_back(last(side));
  return row({.gap = gap, .padding = {0, 10}}, std::move(cards));
}

NodeRef equipmentSlots(const Carrier& carrier, float side) {
  const auto& pieces = carrier.data.weaponList;
  auto slots = row({.gap = 8}, {});
  // The larger number wins, so no piece is left out: 2 pieces in 4 slots give two icons and two
  // empty frames, and 4 pieces with 3 slots in the table still give four icons.
  for (int slot = 0; slot < std::max(carrier.row->jinengshangxian, int(pieces.size())); ++slot)
    slots->add(slot < std::ssize(pieces) ? NodeRef(itemIcon({pieces[std::size_t(slot)]}, side))
                                         : make<look::ItemFrame>(side));
  return slots;
}

bool canBuyBetterShip() {
  auto& ships = the<ShipManager>();
  // Stays 0 when the player has no carrier with a table row, so the shop is then asked for what is
  // better than color 0.
  std::int32_t finest = 0;
  for (const auto& ship : ships.getShipDatas())
    if (const auto* row = ShipManager::getShipCfgById(ship.id))
      finest = std::max(finest, row->color);
  return std::int64_t(ships.getShipDatas().size()) < ships.getBerths() &&
         ships.getBetterShipCount(finest) > 0;
}

NodeRef shipCards(std::int32_t chosen, ChooseShip choose) {
  const auto more = [](float side) {
    auto card = look::freePlace(side);
    card->setName("more");
    onTap(*card, [] { open(ShipBuildMod{}); });
    return withDot(card, canBuyBetterShip());
  };
  return shipChoice(the<ShipManager>().getShipDatasInOrder(ShipManager::Order::Power), chosen,
                    std::move(choose), more);
}

std::optional<Carrier> finestCarrier(std::int32_t id) {
  const auto* row = ShipManager::getShipCfgById(id);
  if (!row) return {};
  // Level and equipment are overwritten on a new carrier; its other values stay as newShip sets
  // them. An unknown id gives an empty result.
  ShipData ship = newShip(*row);
  ship.level = row->gaijin_max;
  ship.weaponList = row->bianduijineng;
  return carrierOf(std::move(ship));
}

NodeRef offeredShip(const OfferedShip& ship, std::function<void()> choose) {
  constexpr float side = 92, width = 120;
  const auto* row = ShipManager::getShipCfgById(ship.id);
  // Callers must expect null for an unknown id.
  if (!row) return nullptr;
  auto card = make<look::ItemFrame>(side);
  card->setQuality(row->color);
  card->setPicture(look::shipPicture(look::UnitKind::Carrier, row->color, side - 10));
  card->setSelected(ship.isChosen);
  if (ship.isNew) card->setRibbon(getLang("kit_new"));
  // This is the name of the kind, without a player's own name and with mark 0.
  const auto name = ShipManager::getShipName(*row, {}, 0, ShipManager::Tag::No);
  const auto style = look::bodyText(15, getQualityColor3b(row->color));
  auto entry = column({.gap = 4, .width = width},
                      {card, make<Label>(name, look::fitted(name, style, width - 8))});
  entry->setName("ship" + std::to_string(ship.id));
  onTap(*entry, std::move(choose), {.through = true});
  return entry;
}

PictureRef warshipPicture(const ZhanjianCfg& row, float width) {
  return look::shipPicture(look::UnitKind::Warship, row.pinzhi, width);
}

Ref<look::ItemFrame> warshipIcon(const ZhanjianCfg* row, std::int32_t level, float side) {
  if (!row) return look::freePlace(side);
  auto icon = make<look::ItemFrame>(side);
  icon->setQuality(row->pinzhi);
  icon->setPicture(warshipPicture(*row, side - 12));
  icon->setLevel(level > 0 ? getLang("codeWord_132", level) : "");
  return icon;
}

std::string warshipName(const ZhanjianCfg& row) {
  return colored(getLang(row.name), getQualityColor3b(row.pinzhi));
}

std::string warshipEffect(const ZhanjianCfg& row, std::int32_t level) {
  return propertyText(getParsePropArr(row, level));
}

}  // namespace kite
