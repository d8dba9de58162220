#pragma once
#include <cstdint>

namespace kite {

// Names one formation editor to the windows that choose for it and to whoever answers its
// questions.
enum class EditorNumber : std::int32_t { None };

}  // namespace kite
