#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t TitleNotEarned = 21710;
constexpr std::int32_t TitleNotForMap = 21711;
}  // namespace Code

struct WornCorpsTitle {
  std::int32_t titleId = 0;  // 0: the corps has none
};

struct ChengHaoInfoReq {};

struct ChengHaoInfoRsp {
  std::vector<std::int32_t> idList;
  std::int32_t jdId = 0;  // shown above the base; 0: none
  std::vector<std::int32_t> newIdList;
  WornCorpsTitle corpsTitle;
};

struct ChengHaoDetailReq {
  std::int32_t id = 0;
};

struct ChengHaoDetailRsp {
  std::int32_t id = 0;
  std::vector<KeyInt64> proList;  // the progress of each condition, in their order
};

struct ChengHaoJdSetReq {
  std::int32_t id = 0;  // 0: show none
};

struct ChengHaoJdSetRsp {
  std::int32_t id = 0;
};

struct ChengHaoRedPointNotify {
  std::int32_t num = 0;  // titles that the player has not looked at yet
};

}  // namespace kite
