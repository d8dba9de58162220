#pragma once
#include <cstdint>

namespace kite {

namespace Code {
constexpr std::int32_t VipAlready = 22301;  // a trial would bring nothing
}

struct OpenDaysReq {};

struct OpenDaysRsp {
  std::int32_t days = 0;
  std::int32_t weeks = 0;
};

}  // namespace kite
