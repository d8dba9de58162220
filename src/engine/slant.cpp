#include "engine/slant.h"

#include <SDL.h>

namespace engine {
namespace {

// From a node's points to the pixels of a texture, along one axis.
class Axis {
 public:
  explicit Axis(const Edges& edges) : _edges(edges), _last(std::size_t(edges.cells) - 1) {
    _way = edges.at[_last + 1] < edges.at[0] ? -1 : 1;
    for (std::size_t i = 0; i <= _last; ++i)
      _scale[i] = (edges.texture[i + 1] - edges.texture[i]) / (edges.at[i + 1] - edges.at[i]);
  }
  float operator()(float point) const {
    std::size_t cell = 0;
    while (cell < _last && (point - _edges.at[cell + 1]) * _way > 0) ++cell;
    return _edges.texture[cell] + (point - _edges.at[cell]) * _scale[cell];
  }

 private:
  const Edges& _edges;
  std::size_t _last;
  float _way;
  std::array<float, 3> _scale{};
};

using Channels = std::array<float, 4>;  // blue, green, red, opacity

// Between the four nearest pixels; outside everything is clear, which smooths the edges.
Channels sample(const Pixels& picture, float u, float v) {
  u -= 0.5f, v -= 0.5f;
  int left = int(std::floor(u)), top = int(std::floor(v));
  float right = u - float(left), below = v - float(top);
  Channels sum{};
  for (int i = 0; i < 4; ++i) {
    int x = left + (i & 1), y = top + (i >> 1);
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) continue;
    float share = (i & 1 ? right : 1 - right) * (i >> 1 ? below : 1 - below);
    std::uint32_t pixel = picture.data[std::size_t(y * picture.width + x)];
    for (std::size_t c = 0; c < 4; ++c) sum[c] += share * float(pixel >> (8 * c) & 255);
  }
  return sum;
}

}  // namespace

void drawSlanted(SDL_Surface& target, const PixelBox& clip, const Pixels& picture,
                 const Edges& columns, const Edges& rows, const Affine& place, Color color,
                 Blend blend) {
  float x0 = columns.at[0], x1 = columns.at[std::size_t(columns.cells)];
  float y0 = rows.at[0], y1 = rows.at[std::size_t(rows.cells)];
  Point low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (Point corner : {Point{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}}) {
    Point p = place.apply(corner);
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  PixelBox area{std::max(clip.left, int(low.x) - 1), std::max(clip.top, int(low.y) - 1),
                std::min(clip.right, int(high.x) + 2), std::min(clip.bottom, int(high.y) + 2)};
  if (area.empty() || place.a * place.d == place.b * place.c) return;

  Affine back = place.inverse();
  Axis across(columns), down(rows);
  float opacity = float(color.a) / 255;
  Channels tint{float(color.b) / 255 * opacity, float(color.g) / 255 * opacity,
                float(color.r) / 255 * opacity, opacity};
  for (int y = area.top; y < area.bottom; ++y) {
    auto* line =
        reinterpret_cast<std::uint32_t*>(static_cast<char*>(target.pixels) + y * target.pitch);
    for (int x = area.left; x < area.right; ++x) {
      Point own = back.apply({float(x) + 0.5f, float(y) + 0.5f});
      Channels over = sample(picture, across(own.x), down(own.y));
      if (over[3] == 0) continue;
      float kept = blend == Blend::Additive ? 1 : 1 - over[3] * opacity / 255;
      std::uint32_t result = 0xFF000000;
      for (std::size_t c = 0; c < 3; ++c) {
        float value = over[c] * tint[c] + float(line[x] >> (8 * c) & 255) * kept;
        result |= std::uint32_t(std::min(value + 0.5f, 255.f)) << (8 * c);
      }
      line[x] = result;
    }
  }
}

}  // namespace engine
