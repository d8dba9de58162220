#pragma once
#include <cstdint>
#include <string>

// Pairs that many messages carry: options, counts, orders, names.
namespace kite {

struct KeyUInt16 {
  std::uint16_t key = 0;
  std::uint16_t value = 0;
};

struct KeyInt32 {
  std::int32_t key = 0;
  std::int32_t value = 0;
};

struct KeyUInt32 {
  std::uint32_t key = 0;
  std::uint32_t value = 0;
};

struct KeyInt64 {
  std::int64_t key = 0;
  std::int64_t value = 0;
};

struct KeyString {
  std::int32_t key = 0;
  std::string value;
};

struct Key64Int32 {
  std::int64_t key = 0;
  std::int32_t value = 0;
};

}  // namespace kite
