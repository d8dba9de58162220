/*
 * Draws turned pictures and plain areas straight into the memory of a surface. Both drawing
 * functions hand their area to eachPixel(), which inverts the transform, finds the run of pixels
 * on each row that the area may touch, and gives a callback each pixel with its point in the node.
 * The callback works out a color already multiplied with its opacity, from the four nearest
 * texture pixels or from the share of the pixel that is covered, and paint() blends it in. Pixels
 * are taken as 32 bits with blue in the lowest byte.
 */
#include "engine/slant.h"

#include <SDL.h>

namespace engine {
namespace {

// From a node's points to the pixels of a texture, along one axis.
class Axis {
 public:
  // Keeps a reference to `edges`, which must outlive the axis, and needs at least one cell.
  explicit Axis(const Edges& edges) : _edges(edges), _last(std::size_t(edges.cells) - 1) {
    _way = edges.at[_last + 1] < edges.at[0] ? -1 : 1;
    for (std::size_t i = 0; i <= _last; ++i)
      _scale[i] = (edges.texture[i + 1] - edges.texture[i]) / (edges.at[i + 1] - edges.at[i]);
  }
  // `_way` turns the comparison round for mirrored edges. Points outside continue the slope of the
  // first or last cell, so sample() sees places beyond the picture and fades there. With 10..30
  // points on pixels 0..40, point 15 gives pixel 10.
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
  // Pixel centers lie at halves; after this shift a whole number means one pixel alone, so 2.5
  // reads just pixel 2.
  u -= 0.5f, v -= 0.5f;
  // floor(), because a plain cast would round -0.3 up to 0 and lose the fade at the left and top
  // edges.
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

// A color, multiplied with its opacity, over a pixel.
void paint(std::uint32_t& pixel, const Channels& over, float opacity, Blend blend) {
  // The color is already multiplied, so only the pixel below is weighted. Additive keeps all of
  // it, and the sum is capped: 200 over 100 gives 255.
  const float kept = blend == Blend::Additive ? 1 : 1 - opacity;
  std::uint32_t result = 0xFF000000;
  for (std::size_t c = 0; c < 3; ++c) {
    const float value = over[c] + float(pixel >> (8 * c) & 255) * kept;
    result |= std::uint32_t(std::min(value + 0.5f, 255.f)) << (8 * c);
  }
  pixel = result;
}

// Calls paint(pixel, point) for the pixels whose points lie in an area, or just beside it.
template <class Paint>
void eachPixel(SDL_Surface& target, const PixelBox& clip, Rect area, const Affine& place,
               Paint paint) {
  // A transform that flattens the area to a line has no inverse; nothing is drawn.
  if (place.a * place.d == place.b * place.c) return;
  const Affine back = place.inverse();
  // The size of a pixel in points, 0.5 at double scale. The area grows by it on each side, or the
  // soft edge would be cut off.
  const float aside = std::max(std::hypot(back.a, back.c), std::hypot(back.b, back.d));
  area = {area.x - aside, area.y - aside, area.width + 2 * aside, area.height + 2 * aside};
  const Rect bounds = boundsOf(place, area);
  const int bottom = std::min(clip.bottom, int(bounds.y + bounds.height) + 1);
  // Rows and columns are held to `clip` alone, so the clip must lie within the surface.
  for (int y = std::max(clip.top, int(bounds.y)); y < bottom; ++y) {
    auto* line =
        reinterpret_cast<std::uint32_t*>(static_cast<char*>(target.pixels) + y * target.pitch);
    // The center of the first pixel in the clip; from there `x` counts single pixels to the right.
    const Point start = back.apply({float(clip.left) + 0.5f, float(y) + 0.5f});
    const Point step{back.a, back.b};
    const auto [first, last] = stretchWithin(area, start, step, float(clip.right - clip.left - 1));
    // If the row misses the area, `first` is greater than `last` and the loop does not run.
    for (int x = int(std::ceil(first)); x <= int(std::floor(last)); ++x)
      paint(line[clip.left + x], start + step * float(x));
  }
}

}  // namespace

Rect boundsOf(const Affine& place, Rect area) {
  Point low = place.apply({area.x, area.y}), high = low;
  // After a turn any corner can be the outermost, so all four are moved.
  for (Point corner : {Point{area.x + area.width, area.y},
                       {area.x, area.y + area.height},
                       {area.x + area.width, area.y + area.height}}) {
    Point p = place.apply(corner);
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

std::pair<float, float> stretchWithin(Rect area, Point from, Point direction, float length) {
  float first = 0, last = length;
  const auto cut = [&](float start, float step, float low, float high) {
    // A line along this axis would divide by nearly 0. It is either between the edges all the way
    // or misses them, and -1 then makes the result empty.
    if (std::abs(step) < 1e-6f) {
      if (start < low || start > high) last = -1;
      return;
    }
    const float enters = (low - start) / step, leaves = (high - start) / step;
    // The step may be negative, so the smaller number is the entry. From 0 in steps of 2, an area
    // from 10 to 20 gives 5 to 10.
    first = std::max(first, std::min(enters, leaves));
    last = std::min(last, std::max(enters, leaves));
  };
  cut(from.x, direction.x, area.x, area.x + area.width);
  cut(from.y, direction.y, area.y, area.y + area.height);
  return {first, last};
}

void drawSlanted(SDL_Surface& target, const PixelBox& clip, const Pixels& picture,
                 const Edges& columns, const Edges& rows, const Affine& place, Color color,
                 Blend blend) {
  const float left = columns.at[0], right = columns.at[std::size_t(columns.cells)];
  const float top = rows.at[0], bottom = rows.at[std::size_t(rows.cells)];
  // Edges of a mirrored picture run backward, but the area needs a positive size.
  const Rect area{std::min(left, right), std::min(top, bottom), std::abs(right - left),
                  std::abs(bottom - top)};
  const Axis across(columns), down(rows);
  const float opacity = float(color.a) / 255;
  const Channels tint{float(color.b) / 255 * opacity, float(color.g) / 255 * opacity,
                      float(color.r) / 255 * opacity, opacity};
  eachPixel(target, clip, area, place, [&](std::uint32_t& pixel, Point at) {
    Channels over = sample(picture, across(at.x), down(at.y));
    if (over[3] == 0) return;
    for (std::size_t c = 0; c < 3; ++c) over[c] *= tint[c];
    // The sampled opacity goes up to 255, while paint() expects 0 to 1.
    paint(pixel, over, over[3] * opacity / 255, blend);
  });
}

void fillSlanted(SDL_Surface& target, const PixelBox& clip, Rect area, const Affine& place,
                 Color color, Blend blend) {
  // Pixels per point along each side of the area, so that the soft edge is one pixel wide at any
  // scale.
  const float wide = std::hypot(place.a, place.b), high = std::hypot(place.c, place.d);
  // How much of a pixel lies between two edges.
  const auto share = [](float at, float from, float length, float pixels) {
    // Rises from 0 to 1 over the pixel around the edge. At the middle of a line half a pixel wide
    // this gives 0.75 - 0.25 = 0.5, so thin lines grow faint instead of breaking up.
    const auto behind = [=](float edge) {
      return std::clamp((at - edge) * pixels + 0.5f, 0.f, 1.f);
    };
    return behind(from) - behind(from + length);
  };
  eachPixel(target, clip, area, place, [&](std::uint32_t& pixel, Point at) {
    const float opacity = float(color.a) / 255 * share(at.x, area.x, area.width, wide) *
                          share(at.y, area.y, area.height, high);
    if (opacity > 0)
      paint(pixel,
            {float(color.b) * opacity, float(color.g) * opacity, float(color.r) * opacity, 0},
            opacity, blend);
  });
}

}  // namespace engine
