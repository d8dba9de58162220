#pragma once
#include <cstdint>

namespace kite {

struct CityCapitalActOpenReq {};

struct CityCapitalActOpenRsp {
  std::int32_t state = 0;  // 1: open
};

}  // namespace kite
