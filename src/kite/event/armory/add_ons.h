#pragma once
#include "kite/message/records.h"

// What strengthens units: weapon parts, energy cards and war-industry technology.
namespace kite {

struct EquipMod {
  std::int32_t index = 0;  // tab
};
// The windows of one part or chip name it by position and item, and close when it has gone.
struct PartRef {
  std::int32_t pos = 0, itemId = 0;
};
struct EquipDetailMod {
  PartRef part;
};
struct EquipSlotMod {
  std::int32_t kind = 0, slot = 0;
};
struct EquipStrengthMod {
  PartRef part;
};
struct EquipDiyMod {
  PartRef part;
};
struct EquipAdvanceMod {
  PartRef part;
};
struct EquipRecastMod {
  PartRef part;
};
struct EquipShiftMod {
  PartRef part;
};

struct XiKaOverviewMod {
  std::int32_t index = 0;  // tab
};
struct XiKaSlotMod {
  std::int32_t weaponId = 0, slot = 0;
};
// One of the player's own cards, or a piece by its item id.
struct XiKaDetailMod {
  std::int32_t pos = 0;
};
struct XiKaLevelMod {
  std::int32_t pos = 0;
};
struct XiKaFosterMod {
  std::int32_t pos = 0;
};
// Any card, only to look at: one from the handbook, or one that another player shared.
struct XiKaInfoShareMod {
  ItemData itemData;
};

struct ArmyTechMod {
  std::int32_t index = 1;  // 1 technology, 2 reform
};

namespace EventName {

struct EQUIP_MAIN_ICON_NUM_CHANGE {};

}  // namespace EventName
}  // namespace kite
