#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct GiftInfo {
  std::int32_t id = 0;
  std::int32_t danCi = 0;
  std::int64_t time = 0;  // end, in server seconds
  std::int32_t num = 0;
};

struct ActGiftListReq {};

struct ActGiftListRsp {
  std::vector<GiftInfo> giftInfoList;
};

}  // namespace kite
