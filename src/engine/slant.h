#pragma once
#include <array>

#include "engine/pen.h"
#include "engine/pixels.h"

struct SDL_Surface;

namespace engine {

// Where a texture's columns or rows go. A picture with borders falls into three cells, any other
// is one.
struct Edges {
  std::array<float, 4> texture;  // pixels
  std::array<float, 4> at;       // points of the node, downward for rows
  int cells;

  float end() const { return at[std::size_t(cells)]; }
  void move(float by) {
    for (int i = 0; i <= cells; ++i) at[std::size_t(i)] += by;
  }
  friend bool operator==(const Edges&, const Edges&) = default;
};

// Whole pixels of the target.
struct PixelBox {
  int left = 0, top = 0, right = 0, bottom = 0;
  bool empty() const { return left >= right || top >= bottom; }
  friend bool operator==(const PixelBox&, const PixelBox&) = default;
};

// Draws a turned, skewed or mirrored picture in memory, with smooth edges; SDL draws triangles
// there without any smoothing. `place` leads from the node's points to pixels.
void drawSlanted(SDL_Surface& target, const PixelBox& clip, const Pixels& picture,
                 const Edges& columns, const Edges& rows, const Affine& place, Color color,
                 Blend blend);

// Draws a turned area of a plain color, such as a thin line.
void fillSlanted(SDL_Surface& target, const PixelBox& clip, Rect area, const Affine& place,
                 Color color, Blend blend);

// The smallest upright rectangle around an area that is moved, turned or stretched.
Rect boundsOf(const Affine& place, Rect area);

// The part of a straight line that lies within an area, in multiples of `direction` from its start.
// The two numbers are in reverse order if the line misses the area.
std::pair<float, float> stretchWithin(Rect area, Point from, Point direction, float length);

}  // namespace engine
