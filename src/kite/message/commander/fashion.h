#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct FashionInfoReq {};

struct FashionInfoRsp {
  std::vector<KeyInt64> fashionList;  // fashion id, seconds left
  std::int32_t usingId = 0;
};

struct ChatBox {
  std::int32_t id = 0;
  std::int32_t amount = 0;  // 2: in use
};

struct PlayerChatBoxInfoReq {};

struct PlayerChatBoxInfoRsp {
  std::vector<ChatBox> boxList;
};

}  // namespace kite
