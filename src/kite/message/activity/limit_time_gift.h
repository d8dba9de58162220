#pragma once
#include <cstdint>
#include <vector>

// Series of packs that are on offer for a limited time, one pack after the other.
namespace kite {

struct GiftInfo {
  std::int32_t id = 0;     // the series
  std::int32_t danCi = 0;  // the place of the offered pack in it, from 1
  std::int64_t time = 0;   // end, in server seconds
  std::int32_t num = 0;
};

struct ActGiftListReq {};

struct ActGiftListRsp {
  std::vector<GiftInfo> giftInfoList;
};

struct ActGiftListUpdate {
  enum Type : std::int32_t { Add, Remove, Replace };
  std::int32_t type = Add;
  GiftInfo giftInfo;
};

// Buys a pack that costs gold.
struct ActGetGiftReq {
  std::int32_t actId = 0;  // 0: the series `id` of the server
  std::int32_t id = 0;
  std::int32_t danCi = 0;
  std::vector<std::int32_t> selected;  // places among the pack's choices, from 1
};

struct ActGetGiftRsp {};

}  // namespace kite
