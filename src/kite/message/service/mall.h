#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t OfferSoldOut = 22360;
constexpr std::int32_t OfferGone = 22361;
constexpr std::int32_t OfferOwned = 22362;  // a second one would be of no use
}  // namespace Code

struct MallBuyItemReq {
  static constexpr std::int32_t regular = 0, weekly = 1;

  std::int32_t id = 0;  // row of ShopCfg, or of ShopWeekLimitCfg for a weekly offer
  std::int32_t count = 1;
  std::int32_t buyAndUse = 0;  // 1: the goods are used at once
  std::int32_t type = regular;
};

struct MallBuyItemRsp {};

// How often each weekly offer was bought.
struct MallItemListReq {};

struct MallItemListRsp {
  std::vector<KeyInt32> shopList;
};

// The black market. Keys are rows of HSshangpinCfg; values say how often they were bought.
struct HeishiInfoReq {};

struct HeishiInfoRsp {
  Countdown leftTime;  // to the next goods
  std::vector<KeyInt32> itemList;
};

struct HeishiBuyReq {
  std::int32_t itemId = 0;  // the key
};

struct HeishiBuyRsp {
  KeyInt32 item;
};

}  // namespace kite
