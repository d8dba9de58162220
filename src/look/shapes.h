#pragma once
#include <array>

#include "engine/canvas.h"
#include "look/theme.h"

// The shapes that all painted pictures are made of.
namespace look {

using engine::Canvas;
using engine::linear;
using engine::Paint;
using engine::Point;
using engine::radial;
using engine::Rect;
using engine::Size;
using engine::Stroke;
using engine::vertical;

// How much is cut off each corner.
struct Cut {
  float topLeft, topRight, bottomRight, bottomLeft;
  constexpr Cut(float all) : Cut(all, all, all, all) {}
  constexpr Cut(float tl, float tr, float br, float bl)
      : topLeft(tl), topRight(tr), bottomRight(br), bottomLeft(bl) {}
};

constexpr Rect inner(Rect area, float by) {
  return {area.x + by, area.y + by, area.width - 2 * by, area.height - 2 * by};
}

std::array<Point, 8> cutCorners(Rect area, Cut cut);
void plate(Canvas& canvas, Rect area, Cut cut, const Paint& fill, const Stroke& edge = {});

// A light that adds itself to what lies below, and a mist that covers it.
void glow(Canvas& canvas, Point centre, float radius, Color color, double strength = 1);
void haze(Canvas& canvas, Point centre, float radius, Color color, double strength = 1);

// Faint strokes from bottom left to top right across an area.
void hatch(Canvas& canvas, Rect area, double strength);
// Brass corners of a panel whose own corners are cut.
void brackets(Canvas& canvas, Rect area, float cut, float length);
// The brass line under title bars and tabs, 4 high.
Paint brass(float top, float bottom);

}  // namespace look
