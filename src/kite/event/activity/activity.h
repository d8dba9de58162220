#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/node.h"
#include "kite/core/item_count.h"

// The windows of activities, and the pop-ups that they share.
namespace kite {

struct ActivityAllMod {
  std::int32_t index = 1;  // tab: 1 core activities, 2 operating ones
};

struct CoreActivityMod {};

// Whoever asks for a card or a gift by a link in the chat.
struct ActRequester {
  std::int64_t roleId = 0;  // 0: nobody
  std::string roleName = {};
  std::int32_t head = 0, touBianKuang = 0, maoZi = 0, yanJing = 0;
  std::int32_t giftId = 0, giftIndex = 0;  // a card and its place on the board
};

struct CoreOperationsMod {
  std::int32_t index = 0;  // the activity
  ActRequester roleInfo = {};
};

// In these, `index` is the activity that is selected first; 0: the first of the menu.
struct ActivityMod {
  std::int32_t index = 0;
};
struct MergeActivityMod {
  std::int32_t index = 0;
};
struct OpenServerActMod {
  std::int32_t index = 0;
};
struct ActWeaponConverMod {
  std::int32_t index = 0;
};
struct PlayerBackMod {
  std::int32_t index = 0;
};

// A line of recent winners in the window `modName`.
struct ActivityNoticeMod {
  std::int32_t id = 0;  // an activity, or 2 and 3 for the draws of adjutants and officers
  std::string modName = {};
  engine::NodeRef place = {};  // a box of that window, which has a height only while somebody won
};

// Rewards with the claim of a detail row.
struct ActGetRewardMod {
  std::int32_t actId = 0, index = 0;
  std::string titleName = {};
  std::vector<ItemCount> itemList = {};
  // Chests on one of several tracks have no rows: the track is claimed, with `index` within it.
  std::int32_t tab = 0, status = 0;
};

struct ActGiftRewardMod {
  std::int32_t actId = 0;
  std::string titleName = {};
  std::vector<ItemCount> itemList = {};
  bool isBool = false;  // hides the explanation
};

struct ActRewardListMod {
  std::string titleName = {};
  std::vector<ItemCount> itemList = {};
};

// Tells the choice by ACT_SELECT_REWARDS.
struct ActSelectRewardMod {
  std::vector<ItemCount> cfg = {};
  std::int32_t actId = 0, index = 0;                            // the slot that the choice fills
  std::string hint = "activity_2099", title = "activity_2091";  // text keys
};

struct GiftPreviewMod {
  std::vector<ItemCount> itemList = {};
};

struct SpecialRewardMod {
  std::vector<ItemCount> item = {};
  std::string name = {};
};

// How many of a pack to buy.
struct BatchBuyItemsMod {
  std::int32_t actId = 0;
  std::int32_t id = 0;  // the item
  std::int64_t max_number = 1;
  std::int64_t price = 0;  // of one pack
  std::int32_t listIndex = 0;
  std::int64_t count = 1;        // items in a pack
  std::int32_t currency = 0;     // 0: gold
  std::int64_t daiBi = 0;        // vouchers that the player has
  std::int64_t maxDaiBiUse = 0;  // the most of the price that they may pay, in 1/10000
  std::string terms = {};        // what the request tells of price and goods
};

namespace EventName {

struct CHECK_CORE_ACT_RED_POINT {};
struct ACTIVITY_TABLES_REPLACED {};
struct ACTIVITY_BEGUN {
  std::int32_t id;
};
struct ACTIVITY_ENDED {
  std::int32_t id;
};
// Only claims are left, and rankings are final. The client notices this by itself.
struct ACTIVITY_PLAY_OVER {
  std::int32_t id;
};
struct CLOSE_ACT_DRAW_ALERT {};

struct ACT_SELECT_REWARDS {
  std::int32_t selsectIndex;  // the place of the choice, from 1; 0: it was taken back
  std::int32_t index, actId;
};

// Shows another tab of the activity that is on the screen.
struct ACTIVITY_CHOOSE_TAB {
  std::string tab;  // text key
};

}  // namespace EventName
}  // namespace kite
