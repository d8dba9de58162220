#pragma once
#include <cstdint>
#include <string>

namespace kite {

namespace Code {
constexpr std::int32_t NameUnfit = 21101;  // too short or long, or with signs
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
  std::int32_t cardType = 0;  // 1: no name; the card of a newcomer is outgrown, and is traded in
};

struct RandomNameReq {
  std::int32_t gender = 0;
};

struct RandomNameRsp {
  std::string name;
};

}  // namespace kite
