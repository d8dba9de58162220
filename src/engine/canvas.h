#pragma once
#include <initializer_list>
#include <span>
#include <string_view>
#include <vector>

#include "engine/geometry.h"

struct _cairo;

namespace engine {

struct Pixels;

// What a shape is filled or stroked with: one color, or a run of colors along a line or circle.
struct Paint {
  struct Stop {
    double at;
    Color color;
  };
  enum class Kind { Plain, Linear, Radial } kind = Kind::Plain;
  Color color{0, 0, 0, 0};
  float x0 = 0, y0 = 0, x1 = 0, y1 = 0, radius = 0;
  std::vector<Stop> stops;

  Paint() = default;  // nothing
  Paint(Color plain) : color(plain) {}
  bool none() const { return kind == Kind::Plain && color.a == 0; }
};

// Colors evenly spread from y0 down to y1.
Paint vertical(float y0, float y1, std::initializer_list<Color> colors);
Paint vertical(float y0, float y1, std::span<const Color> colors);
Paint linear(Point from, Point to, std::vector<Paint::Stop> stops);
Paint radial(Point centre, float radius, std::vector<Paint::Stop> stops);

struct Stroke {
  Paint paint;
  float width = 1;
  bool round = false;  // joins and ends
  std::vector<double> dash = {};
};

// A sheet on which pictures are painted once and kept as textures. Here y grows downward from
// the top edge, as on paper; sizes are points, whatever the density of the display.
class Canvas {
 public:
  Canvas(_cairo* context, Size size);

  Size size() const { return _size; }

  // Shapes. Each is filled and then stroked; either can be left out.
  void polygon(std::span<const Point> points, const Paint& fill, const Stroke& edge = {});
  void polygon(std::initializer_list<Point> points, const Paint& fill, const Stroke& edge = {});
  void line(std::initializer_list<Point> points, const Stroke& stroke);
  void line(std::span<const Point> points, const Stroke& stroke);
  void rect(Rect area, const Paint& fill, const Stroke& edge = {});
  void roundRect(Rect area, float radius, const Paint& fill, const Stroke& edge = {});
  void ellipse(Point centre, float rx, float ry, const Paint& fill, const Stroke& edge = {},
               float rotation = 0);
  void circle(Point centre, float radius, const Paint& fill, const Stroke& edge = {}) {
    ellipse(centre, radius, radius, fill, edge);
  }
  void arc(Point centre, float radius, float from, float to, const Stroke& stroke);
  // An outline in the path language of SVG ("M10 10L20 20z"), placed by the current transform.
  void path(std::string_view outline, const Paint& fill, const Stroke& edge = {});

  // Paths that are drawn point by point, also with curves.
  void moveTo(Point p);
  void lineTo(Point p);
  void curveTo(Point control1, Point control2, Point end);
  void quadTo(Point control, Point end);
  void close();
  void finish(const Paint& fill, const Stroke& edge = {});

  // Stretched over the area.
  void image(const Pixels& pixels, Rect area);
  double density() const;  // pixels a point

  // The nearest corner between pixels, where text and thin lines are sharp.
  Point sharp(Point p) const;

  // State; every save() has its restore().
  void save();
  void restore();
  void translate(float x, float y);
  void scale(float x, float y);
  void clip(std::span<const Point> points);
  void clip(std::initializer_list<Point> points);
  void clip(Rect area);
  void additive(bool on);
  void opacity(double value);  // of everything painted until restore()

 private:
  void shape(const Paint& fill, const Stroke& edge);
  void use(const Paint& paint);

  _cairo* _context;
  Size _size;
  double _opacity = 1;
  std::vector<double> _opacities;
};

}  // namespace engine
