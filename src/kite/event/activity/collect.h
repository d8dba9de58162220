#pragma once
#include "kite/event/activity/activity.h"
#include "kite/message/activity/activity.h"
#include "kite/message/role/looks.h"

// The windows in which players choose each other and send something.
namespace kite {

// Sends a gift of an activity. Whoever has asked for it is chosen at once.
struct Act12169GiftMod {
  std::int32_t actId = 0;
  std::int32_t giftId = 0, giftIndex = 0;  // a card and its place on the board
  ActRequester roleInfo = {};
};

// Chooses a corps member or a friend, and tells the choice by REPLY_TO_ACT_CARDS.
struct ActCardsManListMod {
  static constexpr int corps = 1, friends = 2;
  std::int32_t index = corps;
};

struct ActSendRecordMod {
  std::int32_t actId = 0;
};

// A greeting card to read.
struct ActReadCardsMod {
  ActDetailRow info = {};
};

struct Act12184Mod {};         // the collection on the world map
struct FengyCollectionMod {};  // the weapon collection

namespace EventName {

struct REPLY_TO_ACT_CARDS {
  std::int64_t roleId;
  std::string roleName;
  Looks looks;
};

}  // namespace EventName
}  // namespace kite
