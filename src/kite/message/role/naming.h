#pragma once
#include <cstdint>
#include <string>

namespace kite {

namespace Code {
constexpr std::int32_t NameUnfit = 21101;  // too short or too long, or with forbidden characters
constexpr std::int32_t NameTaken = 21102;
}  // namespace Code

struct NamingReq {
  std::string name;
  std::int32_t gender = 0;
  std::int32_t head = 0;
  std::int32_t guajian = 0;
  std::int32_t cap = 0;
  std::int32_t glass = 0;
};

struct NamingRsp {
  std::string name;
};

// A later name, which costs a card. Its answer is NamingRsp.
struct RenameReq {
  std::string newName;
  std::int32_t cardType = 0;  // 1: trades in a newcomer's card that is outgrown, without a new name
};

struct RandomNameReq {
  std::int32_t gender = 0;
};

struct RandomNameRsp {
  std::string name;
};

}  // namespace kite
