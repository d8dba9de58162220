#pragma once
#include <algorithm>
#include <string>

#include "kite/kit/text/lang.h"

namespace kite {

// The word for the color of a thing: not everybody can tell one color from another.
inline std::string qualityName(std::int32_t quality) {
  return getLang("fragment_quality_" + std::to_string(std::clamp(quality, 1, 6)));
}

}  // namespace kite
