/*
 * Result codes for activity tokens and gift codes, with the request that redeems a code.
 */
#pragma once
#include <cstdint>
#include <string>

namespace kite {

namespace Code {
constexpr std::int32_t ActivityTokensShort = 24800;
constexpr std::int32_t GiftCodeUnknown = 24801;
constexpr std::int32_t GiftCodeUsed = 24802;
}  // namespace Code

struct PackageCodeReq {
  std::string codeStr;
};

struct PackageCodeRsp {};

}  // namespace kite
