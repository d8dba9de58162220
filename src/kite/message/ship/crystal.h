#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct CrystalInfoReq {};

struct CrystalInfoRsp {
  std::vector<std::int32_t> CrystalHoleList;  // places of the part bag
};

}  // namespace kite
