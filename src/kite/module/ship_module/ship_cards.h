#pragma once
#include <functional>

#include "kite/config/ship/battle_ship.h"
#include "kite/rule/ship/ship.h"
#include "look/widgets/item.h"

// How carriers and warships look in every window.
namespace kite {

engine::Ref<look::ItemFrame> shipCard(const ShipData& ship, float side);
std::string shipName(const Carrier& ship);
// Carriers side by side, to choose one; `last` stands behind them.
using ChooseShip = std::function<void(const ShipData&)>;
engine::NodeRef shipChoice(const std::vector<ShipData>& ships, std::int32_t chosen,
                           ChooseShip choose,
                           const std::function<engine::NodeRef(float side)>& last = {});
// A carrier's equipment in a line, with its empty slots.
engine::NodeRef equipmentSlots(const Carrier& carrier, float side = look::measure::itemInRow);
// The choice between all the player's carriers, the best first, and a way to more.
engine::NodeRef shipCards(std::int32_t chosen, ChooseShip choose);

// Whether the shop sells a carrier that is better than all the player's, and there is a berth for
// it.
bool canBuyBetterShip();

// A kind of carrier as it could be: at its highest level, with the equipment that suits it.
std::optional<Carrier> finestCarrier(std::int32_t id);

// A kind of carrier that is on offer, with its name below.
struct OfferedShip {
  std::int32_t id = 0;
  bool isNew = false, isChosen = false;
};
engine::NodeRef offeredShip(const OfferedShip& ship, std::function<void()> choose);

engine::PictureRef warshipPicture(const ZhanjianCfg& row, float width);
// Without a row, the icon is that of an empty slot. Level 0 is not shown.
engine::Ref<look::ItemFrame> warshipIcon(const ZhanjianCfg* row, std::int32_t level = 0,
                                         float side = look::measure::itemInRow);
std::string warshipName(const ZhanjianCfg& row);  // in its color
std::string warshipEffect(const ZhanjianCfg& row, std::int32_t level);

}  // namespace kite
