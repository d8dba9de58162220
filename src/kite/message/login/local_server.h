#pragma once
#include <cstdint>

namespace kite {

namespace Code {
constexpr std::int32_t NotSaved = 20005;  // a warning: the request was carried out
constexpr std::int32_t AccountUnfit = 20006;
}  // namespace Code

}  // namespace kite
