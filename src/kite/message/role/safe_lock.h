#pragma once
#include <cstdint>
#include <string>

namespace kite {

struct SafeLockInfoReq {};

struct SafeLockInfoRsp {
  std::int32_t isSetSafeLock = 0;
  std::int64_t funUnlockTimeStamp = 0;  // server time until which no password is taken
  std::int32_t wrongNum = 0;
  std::int32_t verifyIssuesId = 0;  // the security question; 0: none was chosen
};

struct SetSafeLockReq {
  enum Type : std::int32_t { First, Reset };
  std::string password;
  std::int32_t verifyIssuesId = 0;
  std::string answer = {};
  std::int32_t type = First;
};

struct SetSafeLockRsp {
  std::int32_t isSucc = 0;
  std::int32_t type = 0;
};

struct UnlockSafeLockReq {
  std::string password;
};

struct UnlockSafeLockRsp {
  std::int32_t isCorrect = 0;
  std::int32_t wrongNum = 0;
  std::int64_t funUnlockTimeStamp = 0;
};

// A right answer allows a new password to be set.
struct VerifySafeLockIssuesReq {
  std::int32_t verifyIssuesId = 0;
  std::string answer;
};

struct VerifySafeLockIssuesRsp {
  std::int32_t isCorrect = 0;
  std::int32_t wrongNum = 0;
  std::int64_t funUnlockTimeStamp = 0;
};

namespace Code {
constexpr std::int32_t SafeLocked = 21103;
}

}  // namespace kite
