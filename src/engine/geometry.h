#pragma once
#include <cmath>
#include <cstdint>

namespace engine {

// Points on the screen; the origin is the bottom left corner, y grows upward.
struct Point {
  float x = 0, y = 0;
  friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
  friend Point operator*(Point a, float k) { return {a.x * k, a.y * k}; }
  friend bool operator==(Point, Point) = default;
};

struct Size {
  float width = 0, height = 0;
  friend bool operator==(Size, Size) = default;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool contains(Point p) const {
    return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
  }
  friend bool operator==(const Rect&, const Rect&) = default;
};

struct Color {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  // 0xRRGGBB, with its own opacity from 0 to 1
  static constexpr Color hex(std::uint32_t rgb, double opacity = 1) {
    return {std::uint8_t(rgb >> 16), std::uint8_t(rgb >> 8), std::uint8_t(rgb),
            std::uint8_t(opacity * 255 + 0.5)};
  }
  constexpr Color fade(double opacity) const {
    return {r, g, b, std::uint8_t(opacity * 255 + 0.5)};
  }
  friend bool operator==(Color, Color) = default;
};

// t = 0 gives a, t = 1 gives b.
constexpr Color mix(Color a, Color b, double t) {
  auto part = [t](int from, int to) { return std::uint8_t(from + (to - from) * t + 0.5); };
  return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

// x' = a x + c y + tx, y' = b x + d y + ty
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // First inner, then this.
  Affine operator*(const Affine& inner) const {
    return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
            a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
            a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
  }
  // A matrix that flattens everything has no inverse; points then map to the origin.
  Affine inverse() const {
    float k = a * d - b * c;
    if (k == 0) return {0, 0, 0, 0, 0, 0};
    return {d / k, -b / k, -c / k, a / k, (c * ty - d * tx) / k, (b * tx - a * ty) / k};
  }
  bool upright() const { return b == 0 && c == 0 && a > 0 && d > 0; }
};

}  // namespace engine
