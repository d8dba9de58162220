#pragma once
#include <cstdint>
#include <string>

// Windows of the special activities.
namespace kite {

struct ActWorldClassMod {};  // the world level

// The picture guide to verifying an account, and the box that waits for the check.
struct RealIdGraphicMod {};
struct RealIdWaitCheckMod {
  std::int32_t id = 0;  // the activity that asked
};

namespace EventName {

// The phone's answer to whether an account is bound.
struct REAL_BIND_STATUS {
  std::string userId;
  bool isBound = false;
};

}  // namespace EventName
}  // namespace kite
