#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct EneCardInfoReq {};

struct EneCardInfoRsp {
  std::vector<ItemData> eneCardList;
  std::vector<ItemData> pieceList;
  std::vector<ItemData> materialList;
};

}  // namespace kite
