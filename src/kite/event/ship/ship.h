#pragma once
#include <functional>
#include <map>

#include "kite/message/ship/battle_ship.h"
#include "kite/message/ship/ship.h"

namespace kite {

// The player's carriers.
struct ShipMod {
  std::int32_t index = 1;   // place in the list, the best first
  std::int32_t param1 = 1;  // tab
  std::int32_t itemId = 0;  // what the player came from in the bag
};
struct ShipBuildMod {};  // carriers on sale
// Trades a carrier for one of another kind, which an activity gives.
struct ShipExchangeMod {
  ShipData shipData;
  std::int32_t toId = 0;
  std::int32_t actId = 0;
};
// What is done to the carrier with this index.
struct ShipNameChangeMod {
  std::int32_t index = 0;
};
struct ShipTransferMod {
  std::int32_t index = 0;
};
struct ShipDismantleMod {
  std::int32_t index = 0;
};
// What its reroll offers, and the change to its next generation.
struct ShipQualityResultMod {
  std::int32_t index = 0;
};
// Composes this piece of equipment.
struct ShipEquipComposeMod {
  std::int32_t itemId = 0;
};
// A carrier has reached its next generation.
struct ShipHuanDaiSuccessMod {
  ShipData shipData;
  std::int32_t lastGrade = 0;
};

struct BattleShipDetailMod {
  std::int32_t index = 1;  // tab
  std::int32_t ship = 0;   // carrier that is shown first; 0: the best
};
// One warship. The squadrons that it belongs to are complete or not.
struct BattleShipCheckMod {
  WarShipInfo info;
  std::map<std::int32_t, bool> combinateList = {};
  bool isShareChat = false;  // another player has shared it
};
struct BattleShipDecomposeMod {};  // takes apart what lies in the depot
struct BattleShipLogMod {};        // what was built lately
// After a production, and after an upgrade.
struct BattleShipCreateSuccessMod {
  std::int32_t battleShipId = 0;
};
struct BattleShipUpgradeSuccessMod {
  WarShipInfo battleShipInfo;
};

namespace EventName {

struct UPDATE_SHIP_BUILDING {};  // the player has another carrier
// The player has got another carrier that is good enough to march.
struct NEW_SHIP_MOVE {
  std::int32_t newOrder;
  ShipData shipData;
};
// A change of generation was tried. The window that shows it calls `ended`, which tells the
// outcome.
struct SHIP_HUANDAI_EFFECT {
  std::int32_t index;
  std::function<void()> ended;
};

}  // namespace EventName
}  // namespace kite
