#pragma once
#include <cstdint>

// Activities in which players collect things and send them to each other.
namespace kite::GameDef {

enum CollectActivityId : std::int32_t {
  YYHD_DEEP_SEA_GIFT = 12065,
  YYHD_CAMP_FOOD = 12067,
  YYHD_ACT_12121_ID = 12121,  // greeting cards
  YYHD_ACT_12169_ID = 12169,  // nine cards
  YYHD_ACT_12177_ID = 12177,  // the weapon collection
  YYHD_ACT_12182_ID = 12182,  // festive gifts
  YYHD_ACT_12184_ID = 12184,  // the collection on the world map
  YYHD_ACT_12192_ID = 12192,  // paper cranes
  YYHD_ACT_12193_ID = 12193,  // thirty-six cards
};

}  // namespace kite::GameDef
