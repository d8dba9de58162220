#pragma once
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/picture.h"
#include "look/shapes.h"

namespace look {

constexpr Color rgb(std::uint32_t code, double opacity = 1) { return Color::hex(code, opacity); }

// A place in a scene: x runs right and down the screen, y left and down, z up.
struct Place {
  float x = 0, y = 0, z = 0;
};

// An upright solid: its back corner, and how far it reaches along x, along y and up.
struct Block {
  float x, y, z, width, depth, height;
  float right() const { return x + width; }  // the x of the face that looks right
  float left() const { return y + depth; }   // the y of the face that looks left
  float top() const { return z + height; }
};

struct Bands {
  std::vector<float> at;  // parts of the height
  Color color;
  float width = 2;
};

enum class Glass { Warm, Cold };

// A point of a drawing where a scene may put a moving part.
struct Mark {
  enum class Kind { Flag, Lamp, Smoke, Hook } kind;
  Point at;  // from the bottom left corner of the picture
  Color color;
};

// Draws in slanted parallel view. The place 0, 0, 0 is the origin of the sheet. Things cover what
// was drawn before them, so the far ones come first. Without a canvas it only measures.
class Iso {
 public:
  explicit Iso(Canvas* canvas = nullptr) : _canvas(canvas) {}

  static Point at(float x, float y, float z = 0) { return {(x - y) * 0.9f, (x + y) * 0.45f - z}; }
  static Point at(Place p) { return at(p.x, p.y, p.z); }

  // Flat shapes, in points of the sheet.
  void polygon(std::span<const Point> points, const Paint& fill, const Stroke& edge = {});
  void polygon(std::initializer_list<Point> points, const Paint& fill, const Stroke& edge = {}) {
    polygon(std::span(points.begin(), points.size()), fill, edge);
  }
  void line(std::span<const Point> points, const Stroke& stroke);
  void line(std::initializer_list<Point> points, const Stroke& stroke) {
    line(std::span(points.begin(), points.size()), stroke);
  }
  void ellipse(Point centre, float rx, float ry, const Paint& fill, const Stroke& edge = {},
               float rotation = 0);
  void glow(Point centre, float radius, Color color, double strength);

  // Shapes that stand or lie in the scene.
  void face(std::initializer_list<Place> corners, Color top, Color bottom);
  void face(std::initializer_list<Place> corners, Color color) { face(corners, color, color); }
  void edge(std::initializer_list<Place> points, Color color, float width = 1,
            std::vector<double> dash = {});
  void wallLeft(float y, float x0, float x1, float z0, float z1, Color top, Color bottom);
  void wallRight(float x, float y0, float y1, float z0, float z1, Color top, Color bottom);
  void box(const Block& block, Color color);
  void windows(const Block& block, int columns, int rows, Glass glass = Glass::Warm);
  void windowsLeft(const Block& block, int columns, int rows, Glass glass = Glass::Warm);
  void windowsRight(const Block& block, int columns, int rows, Glass glass = Glass::Warm);
  void cylinder(Place foot, float radius, float height, Color color, const Bands& bands = {});
  void dome(Place foot, float radius, Color color);
  // Roofs lie on the block, with their ridge along x.
  void barrelRoof(const Block& block, float rise, Color color);
  void gableRoof(const Block& block, float rise, Color color);
  void flatRoof(const Block& block, Color color);           // a slab with a sunken middle
  void shadow(const Block& block, double strength = 0.35);  // on the ground below the block

  void mark(Mark::Kind kind, Place place, Color color = {});

  Rect area() const;                                         // that was drawn on
  const std::vector<Mark>& marks() const { return _marks; }  // in points of the sheet

 private:
  void reach(Point p, float margin);

  Canvas* _canvas;
  float _left = 0, _top = 0, _right = 0, _bottom = 0;
  std::vector<Mark> _marks;
};

// A picture that knows where it stands: `anchor`, 0 to 1 of its size from the bottom left corner,
// lies on the thing's place.
struct Art {
  engine::PictureRef picture;
  Point anchor;
  std::vector<Mark> marks;
};

// Size, anchor and marks follow from the drawing itself.
Art art(std::string name, std::function<void(Iso&)> draw, float scale = 1);

// A closed curve through the points.
std::vector<Point> smooth(std::span<const Point> points, int steps = 6);
inline std::vector<Point> smooth(std::initializer_list<Point> points) {
  return smooth(std::span(points.begin(), points.size()));
}

// Numbers from 0 to 1 that are the same at every start.
class Dice {
 public:
  explicit Dice(std::uint32_t seed) : _state(seed % 2147483646 + 1) {}
  float operator()() {
    _state = std::uint32_t(_state * 16807ull % 2147483647);
    return float(_state) / 2147483647.0f;
  }
  float operator()(float from, float to) { return from + (*this)() * (to - from); }

 private:
  std::uint32_t _state;
};

}  // namespace look
