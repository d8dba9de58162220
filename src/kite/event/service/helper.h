#pragma once
#include <cstdint>

namespace kite {

// How to get what is short.
struct HelperMod {
  std::int32_t funType = 0;  // the topic
  std::int64_t roleId = 0;   // for whom a red packet is
  std::int32_t itemId = 0;   // what is short, if that is why it opens
  std::int64_t needed = 0;   // 0: not known
};
// Shows an item that was won.
struct SpecialItemMod {
  std::int32_t index = 0;  // the item
  std::int64_t num = 1;
  std::int32_t act_id = 0;  // the activity it comes from
};
struct VipTipsMod {};  // a VIP trial card has come

struct PowerUpMod {};      // how to gain power
struct DevelopPaceMod {};  // how to develop faster
struct AssistantMod {};    // chores at one tap

namespace EventName {

struct DEVELOP_STATE_CHANGE {
  int state;  // 1: nothing is going on, up to 6: the best pace
};
struct TASK_UPDATE_STACK {};  // the development milestones were counted

}  // namespace EventName
}  // namespace kite
