#pragma once
#include <cstdint>
#include <string>

namespace kite {

struct SafeLockInfoReq {};

struct SafeLockInfoRsp {
  std::int32_t isSetSafeLock = 0;
  std::int64_t funUnlockTimeStamp = 0;  // server time until which no password is taken
  std::int32_t wrongNum = 0;
};

struct SetSafeLockReq {
  std::string password;
};

struct SetSafeLockRsp {
  std::int32_t isSucc = 0;
};

struct UnlockSafeLockReq {
  std::string password;
};

struct UnlockSafeLockRsp {
  std::int32_t isCorrect = 0;
  std::int32_t wrongNum = 0;
  std::int64_t funUnlockTimeStamp = 0;
};

namespace Code {
constexpr std::int32_t SafeLocked = 21103;
}

}  // namespace kite
