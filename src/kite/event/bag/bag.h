#pragma once
#include <cstdint>

#include "kite/core/item_count.h"
#include "kite/message/build/timer.h"
#include "kite/message/records.h"

// The bag and the windows through which its items are used.
namespace kite {

struct BagMod {
  std::int32_t index = 1;  // tab
};
// How many of one place to use.
struct BatchUsrItemsMod {
  ItemData entry;
  std::int32_t index = 0;  // what was chosen in the box, from 1
};
// One of the things in a box.
struct ChooseItemMod {
  ItemData entry;
  bool isGift = false;  // only tells the choice, by ACTIVITY_TAG_GIFT
};
// One of the choices that are open at a level, or after some days.
struct ItemBoxMod {
  ItemData itemData;
};
// What a box holds.
struct ShowItemListMod {
  std::int32_t itemId = 0;
};

// Offers everything that shortens a running timer.
struct ItemSpeedUpMod {
  Timer info;
};
// How many of a speed-up item to use on it.
struct SpeedUpBatchUseMod {
  ItemCount itemInfo;
  Timer buildInfo;
};

namespace EventName {

struct EQUIP_BAG_UPDATE {};
struct EQUIP_REFREH_EQUIPED {};   // parts came, went or changed
struct TO_REMOVE_BAG_TIPSNUM {};  // the player has seen what is new in the bag
struct BAG_REMOVE_BAGCELL {       // a place of the base bag was emptied
  std::int32_t pos;
};
struct OPEN_GLORYBOX_ALERT {
  ItemData entry;
};
struct ACTIVITY_TAG_GIFT {
  std::int32_t index;
  std::int32_t itemId;
};

}  // namespace EventName
}  // namespace kite
