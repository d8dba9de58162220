#pragma once
#include "kite/message/ship/battle_ship.h"
#include "kite/module/tab_host.h"

// Tabs of the warships' window that are the same whichever carrier is chosen.
namespace kite {

Tab docksTab();
Tab depotTab();

// A warship with what it gives and `button`; before that the merger with its like, if there is one.
engine::NodeRef warshipRow(const WarShipInfo& ship, engine::NodeRef button);

void showWarship(const WarShipInfo& ship);  // one of the player's own, by itself

}  // namespace kite
