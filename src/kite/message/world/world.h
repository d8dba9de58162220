#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct RefugeeListReq {};

struct RefugeeListRsp {
  std::vector<std::int32_t> refugeeList;
};

}  // namespace kite
