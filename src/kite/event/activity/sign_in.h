#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/item_count.h"

namespace kite {

// The rewards of one step of an activity, and the button that claims its row.
struct SignInGiftShowMod {
  std::int32_t id = 0, index = 0;
  std::vector<ItemCount> itemList = {};
  std::int32_t status = 0;
  std::string title = "common_10014";     // text key
  std::string text = {};                  // above the rewards
  std::string unmet = "kit_claim_unmet";  // text key of why it can't be claimed yet
};

struct SevenDaysSignMod {
  std::int32_t index = 1;  // the track
};

struct RecommendPlayMod {
  std::int32_t index = 1;  // 1 city battles, 2 merit, 3 gathering
};

struct HolidayActivityAlertMod {};
struct WeaponTreasureMod {};

}  // namespace kite
