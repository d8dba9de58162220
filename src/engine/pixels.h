#pragma once
#include <cstdint>
#include <vector>

#include "engine/picture.h"

namespace engine {

// A painted picture in memory: 0xAARRGGBB, colors multiplied by their opacity, top row first.
struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint32_t> data;
};

// Paints a picture at so many pixels a point. The painting fills the last row and column whole,
// so that neighbors leave no seam at uneven densities.
Pixels paintPixels(const Picture& picture, double density);

bool savePixels(const Pixels& pixels, const std::string& pngPath);

}  // namespace engine
