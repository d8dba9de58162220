#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t FashionNotOwned = 21720;
}

struct FashionInfoReq {};

struct FashionInfoRsp {
  std::vector<KeyInt64> fashionList;  // fashion id, seconds left
  std::int32_t usingId = 0;
};

struct FashionExchangeReq {
  std::int32_t id = 0;
};

struct FashionExchangeRsp {
  std::int32_t id = 0;
};

struct FashionUseReq {
  std::int32_t id = 0;  // 0: the standard uniform
};

struct FashionUseRsp {
  std::int32_t id = 0;
};

// A name frame or chat bubble that the player owns.
struct ChatBox {
  enum Amount : std::int32_t { New, Owned, InUse };
  std::int32_t id = 0;
  std::int32_t amount = New;
};

struct PlayerNameBoxInfoReq {};

struct PlayerNameBoxInfoRsp {
  std::vector<ChatBox> boxList;
};

struct PlayerNameBoxSetReq {
  std::int32_t boxId = 0;
};

struct PlayerNameBoxSetRsp {
  std::int32_t result = 0;  // 1: it is in use now
};

// The player has seen a new frame.
struct PlayerNameBoxAffirmReq {
  std::int32_t boxId = 0;
};

struct PlayerNameBoxNotify {
  std::int32_t num = 0;  // new frames
};

struct PlayerChatBoxInfoReq {};

struct PlayerChatBoxInfoRsp {
  std::vector<ChatBox> boxList;
};

struct PlayerChatBoxSetReq {
  std::int32_t boxId = 0;
  std::int32_t type = 0;
};

struct PlayerChatBoxSetRsp {
  std::int32_t result = 0;
};

struct PlayerChatBoxAffirmReq {
  std::int32_t boxId = 0;
};

struct PlayerChatBoxRedNotify {
  std::int32_t num = 0;  // new bubbles
};

}  // namespace kite
