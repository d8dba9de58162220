/*
 * Turns scenes given in places x, y, z into flat polygons, lines and ellipses. Solids such as
 * boxes, cylinders and roofs are broken down into these flat shapes, which paint on the canvas or,
 * when there is none, widen the bounds that area returns. The function art relies on this: it runs
 * the same drawing twice, first to measure it and collect the marks, then to paint it into a
 * picture of that size. Within a solid the far parts come first, since later shapes cover earlier
 * ones.
 */
#include "look/scenery/iso.h"

#include <algorithm>
#include <cmath>

namespace look {

namespace {

constexpr float pi = 3.14159265f;
constexpr Color pale = rgb(0xEAF5FF, 0.35);  // edges that catch the light
constexpr Color shade = rgb(0x06101C);
// These follow from the factors in Iso::at: the square root of 2 times 0.9 is about 1.27, and
// times 0.45 about 0.636. If the view changes, they must change with it.
constexpr float wide = 1.27f, high = 0.636f;  // half axes of a lying circle of radius 1

// The part of an ellipse between two angles; 0 looks right, half a turn later left, by the front.
void bend(std::vector<Point>& points, Point centre, float rx, float ry, float from, float to) {
  constexpr int steps = 20;
  for (int i = 0; i <= steps; ++i) {
    float t = from + (to - from) * i / steps;
    points.push_back({centre.x + std::cos(t) * rx, centre.y + std::sin(t) * ry});
  }
}

}  // namespace

// The bounds start at 0, so the area contains the origin even if nothing is drawn near it; art
// needs that to place the anchor inside the picture.
void Iso::reach(Point p, float margin) {
  _left = std::min(_left, p.x - margin);
  _right = std::max(_right, p.x + margin);
  _top = std::min(_top, p.y - margin);
  _bottom = std::max(_bottom, p.y + margin);
}

engine::Rect Iso::area() const { return {_left, _top, _right - _left, _bottom - _top}; }

// Marks are kept with or without a canvas, but art reads those of its measuring pass, so a drawing
// must set them there too.
void Iso::mark(Mark::Kind kind, Place place, Color color) {
  _marks.push_back({kind, at(place), color});
}

void Iso::polygon(std::span<const Point> points, const Paint& fill, const Stroke& edge) {
  if (_canvas) return _canvas->polygon(points, fill, edge);
  for (Point p : points) reach(p, edge.paint.none() ? 0 : edge.width);
}

void Iso::line(std::span<const Point> points, const Stroke& stroke) {
  if (_canvas) return _canvas->line(points, stroke);
  for (Point p : points) reach(p, stroke.width / 2);
}

void Iso::ellipse(Point centre, float rx, float ry, const Paint& fill, const Stroke& edge,
                  float rotation) {
  if (_canvas) return _canvas->ellipse(centre, rx, ry, fill, edge, rotation);
  float rim = edge.paint.none() ? 0 : edge.width / 2;
  float c = std::cos(rotation), s = std::sin(rotation);
  // Half the extent of a turned ellipse along the sheet's axes: without rotation rx and ry, after
  // a quarter turn ry and rx.
  float halfWidth = std::hypot(rx * c, ry * s) + rim, halfHeight = std::hypot(rx * s, ry * c) + rim;
  reach({centre.x - halfWidth, centre.y - halfHeight}, 0);
  reach({centre.x + halfWidth, centre.y + halfHeight}, 0);
}

void Iso::glow(Point centre, float radius, Color color, double strength) {
  if (!_canvas) return reach(centre, radius);
  look::glow(*_canvas, centre, radius, color, strength);
}

void Iso::face(std::initializer_list<Place> corners, Color top, Color bottom) {
  std::vector<Point> points;
  for (Place corner : corners) points.push_back(at(corner));
  // Needs at least one corner, as both iterators are read below. The top colour goes to the corner
  // highest on the sheet, not the one with the greatest z: on level ground that is the far corner.
  auto [highest, lowest] =
      std::minmax_element(points.begin(), points.end(), [](Point a, Point b) { return a.y < b.y; });
  polygon(points, top == bottom ? Paint(top) : vertical(highest->y, lowest->y, {top, bottom}));
}

void Iso::edge(std::initializer_list<Place> points, Color color, float width,
               std::vector<double> dash) {
  std::vector<Point> flat;
  for (Place place : points) flat.push_back(at(place));
  line(flat, {color, width, false, std::move(dash)});
}

void Iso::wallLeft(float y, float x0, float x1, float z0, float z1, Color top, Color bottom) {
  face({{x0, y, z0}, {x1, y, z0}, {x1, y, z1}, {x0, y, z1}}, top, bottom);
}

void Iso::wallRight(float x, float y0, float y1, float z0, float z1, Color top, Color bottom) {
  face({{x, y0, z0}, {x, y1, z0}, {x, y1, z1}, {x, y0, z1}}, top, bottom);
}

void Iso::box(const Block& b, Color color) {
  Color dark = darker(color, 0.38), light = lighter(color, 0.26);
  wallLeft(b.left(), b.x, b.right(), b.z, b.top(), lighter(color, 0.06), darker(color, 0.2));
  wallRight(b.right(), b.y, b.left(), b.z, b.top(), dark, darker(dark, 0.3));
  face({{b.x, b.y, b.top()},
        {b.right(), b.y, b.top()},
        {b.right(), b.left(), b.top()},
        {b.x, b.left(), b.top()}},
       lighter(light, 0.08), light);
  edge({{b.x, b.left(), b.top()}, {b.right(), b.left(), b.top()}, {b.right(), b.y, b.top()}}, pale);
}

namespace {

// The panes of one wall: calls pane(from, to, bottom, top, lit) with places along the wall.
template <class Pane>
void panes(float length, const Block& b, int columns, int rows, Pane pane) {
  // Panes fill half a storey and 0.6 of a column, capped at 9 high and 8 wide. A wall 66 long and
  // 17 high with 6 columns and one row has steps of 11, so its first pane spans 2.2 to 8.8 and is
  // 8.5 high.
  float storey = b.height / rows, high = std::min(storey * 0.5f, 9.0f);
  float step = length / columns, half = std::min(step * 0.3f, 4.0f);
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column) {
      float middle = (column + 0.5f) * step, z = b.z + (row + 0.55f) * storey - high / 2;
      // The last argument decides which panes are lit, by a fixed rule, so a building looks the
      // same each time. Seven and 5 share no factor, so of five neighbouring columns exactly one
      // is dark; at length 66 these are columns 0 and 5 of the lowest row.
      pane(middle - half, middle + half, z, z + high,
           (column * 7 + row * 3 + int(length)) % 5 != 1);
    }
}

}  // namespace

void Iso::windowsLeft(const Block& b, int columns, int rows, Glass glass) {
  Color light = rgb(glass == Glass::Warm ? 0xFFD98A : 0x8DEBFF);
  panes(b.width, b, columns, rows, [&](float from, float to, float z0, float z1, bool lit) {
    Color color = lit ? light : rgb(0x3D5F80);
    wallLeft(b.left(), b.x + from, b.x + to, z0, z1, lighter(color, 0.25), color);
  });
}

void Iso::windowsRight(const Block& b, int columns, int rows, Glass glass) {
  Color light = rgb(glass == Glass::Warm ? 0xE8A94E : 0x4FC6E0);
  panes(b.depth, b, columns, rows, [&](float from, float to, float z0, float z1, bool lit) {
    Color color = lit ? light : rgb(0x1F3852);
    wallRight(b.right(), b.y + from, b.y + to, z0, z1, lighter(color, 0.15), color);
  });
}

void Iso::windows(const Block& b, int columns, int rows, Glass glass) {
  windowsLeft(b, columns, rows, glass);
  // The count given is for the left wall; the right one gets its share by length, so 6 columns on
  // a block of 66 by 28 make 3. Width must not be 0.
  windowsRight(b, std::max(1, int(std::lround(columns * b.depth / b.width))), rows, glass);
}

void Iso::cylinder(Place foot, float radius, float height, Color color, const Bands& bands) {
  Point low = at(foot), top = at(foot.x, foot.y, foot.z + height);
  float rx = radius * wide, ry = radius * high;
  std::vector<Point> body;
  // Both arcs are front halves, the lower one from right to left and the upper one back again,
  // which closes the outline without crossing. The lid drawn last covers the rest of the top.
  bend(body, low, rx, ry, 0, pi);
  bend(body, top, rx, ry, pi, 0);
  polygon(body, linear({low.x - rx, 0}, {low.x + rx, 0},
                       {{0, lighter(color, 0.1)},
                        {0.33, lighter(color, 0.35)},
                        {0.67, color},
                        {1, darker(color, 0.5)}}));
  for (float part : bands.at) {
    Point middle = at(foot.x, foot.y, foot.z + height * part);
    std::vector<Point> ring;
    bend(ring, middle, rx, ry, 0, pi);
    bend(ring, middle - Point{0, bands.width}, rx, ry, pi, 0);
    polygon(ring, linear({low.x - rx, 0}, {low.x + rx, 0},
                         {{0, bands.color},
                          {0.4, lighter(bands.color, 0.25)},
                          {1, darker(bands.color, 0.45)}}));
  }
  ellipse(top, rx, ry, vertical(top.y - ry, top.y + ry, {lighter(color, 0.5), lighter(color, 0.2)}),
          {pale, 1});
}

void Iso::dome(Place foot, float radius, Color color) {
  Point centre = at(foot);
  float r = radius * wide;
  std::vector<Point> shell;
  bend(shell, centre, r, r * 0.5f, 0, pi);
  bend(shell, centre, r, r * 0.95f, pi, 2 * pi);
  Point shine{centre.x - r * 0.35f, centre.y - r * 0.5f};
  polygon(shell, radial(shine, r * 1.45f,
                        {{0, lighter(color, 0.65)}, {0.45, color}, {1, darker(color, 0.6)}}));
  // A negative part mirrors the quarter arc to the left, and 0 turns it into a straight line down
  // the middle.
  for (float part : {-0.5f, 0.0f, 0.5f}) {
    std::vector<Point> rib;
    bend(rib, centre, r * part, r * 0.95f, -pi / 2, 0);
    line(rib, {shade.fade(0.2), 1});
  }
  std::vector<Point> ring;
  bend(ring, {centre.x, centre.y - r * 0.3f}, r * 0.94f, r * 0.42f, 0, pi);
  line(ring, {shade.fade(0.2), 1});
}

void Iso::barrelRoof(const Block& b, float rise, Color color) {
  constexpr int strips = 12;
  auto height = [&](float part) { return b.top() + std::sin(part * pi) * rise; };
  for (int i = 0; i < strips; ++i) {
    float from = float(i) / strips, to = float(i + 1) / strips;
    float slope = std::cos((from + to) / 2 * pi);  // 1 on the far side, -1 on the near one
    // The far side brightens from 0.15 at the eave towards 0.4 at the ridge, and the near side
    // mixes from that same 0.4 tone, so the two branches fit together at the top.
    Color tone = slope > 0 ? lighter(color, 0.15 + 0.25 * (1 - slope))
                           : mix(lighter(color, 0.4), darker(color, 0.15), -slope);
    float y0 = b.y + from * b.depth, y1 = b.y + to * b.depth;
    face({{b.x, y0, height(from)},
          {b.right(), y0, height(from)},
          {b.right(), y1, height(to)},
          {b.x, y1, height(to)}},
         tone);
  }
  auto arch = [&](float x) {
    std::vector<Point> points;
    for (int i = 0; i <= strips; ++i) {
      float part = float(i) / strips;
      points.push_back(at(x, b.y + part * b.depth, height(part)));
    }
    return points;
  };
  for (float part : {0.25f, 0.5f, 0.75f}) line(arch(b.x + b.width * part), {shade.fade(0.22), 1});
  polygon(arch(b.right()), darker(color, 0.42));
  line(arch(b.right()), {rgb(0xEAF5FF, 0.45), 1.2f});
}

void Iso::gableRoof(const Block& b, float rise, Color color) {
  float middle = b.y + b.depth / 2, z = b.top();
  // This far slope faces the viewer only while the rise is below 0.45 of the depth, 18 for a depth
  // of 40. On steeper roofs the faces drawn after it cover it.
  face({{b.x, b.y, z}, {b.right(), b.y, z}, {b.right(), middle, z + rise}, {b.x, middle, z + rise}},
       lighter(color, 0.1));
  face({{b.x, b.left(), z},
        {b.right(), b.left(), z},
        {b.right(), middle, z + rise},
        {b.x, middle, z + rise}},
       lighter(color, 0.3), color);
  for (int i = 1; i < 8; ++i) {
    float x = b.x + b.width * i / 8;
    edge({{x, b.left(), z}, {x, middle, z + rise}}, shade.fade(0.12));
  }
  face({{b.right(), b.y, z}, {b.right(), b.left(), z}, {b.right(), middle, z + rise}},
       darker(color, 0.4));
  edge({{b.x, middle, z + rise}, {b.right(), middle, z + rise}, {b.right(), b.left(), z}}, pale);
}

void Iso::flatRoof(const Block& b, Color color) {
  constexpr float rim = 2.5f;
  // The slab reaches 2 past the walls and is 4 thick, so whatever stands on the roof starts at
  // b.top() + 4. The sunken middle is inset from the block, not the slab, and needs a block more
  // than 5 wide and deep.
  box({b.x - 2, b.y - 2, b.top(), b.width + 4, b.depth + 4, 4}, color);
  float z = b.top() + 4;
  face({{b.x + rim, b.y + rim, z},
        {b.right() - rim, b.y + rim, z},
        {b.right() - rim, b.left() - rim, z},
        {b.x + rim, b.left() - rim, z}},
       darker(color, 0.06), lighter(color, 0.1));
  edge({{b.x + rim, b.left() - rim, z}, {b.x + rim, b.y + rim, z}, {b.right() - rim, b.y + rim, z}},
       shade.fade(0.3));
}

void Iso::shadow(const Block& b, double strength) {
  // The shadow stretches to the right by 0.55 of the height, 16.5 for a block 30 high, and stays
  // at the block's foot. Draw it before the body, which covers the part beneath.
  float s = b.height * 0.55f, z = b.z;
  face({{b.x, b.left(), z},
        {b.right(), b.left(), z},
        {b.right(), b.y, z},
        {b.right() + s, b.y - s * 0.1f, z},
        {b.right() + s, b.left() - s * 0.2f, z},
        {b.x + s * 0.6f, b.left(), z}},
       shade.fade(strength));
}

// The drawing must make the same shapes on both runs, because size, anchor and marks come from the
// first and the pixels from the second.
Art art(std::string name, std::function<void(Iso&)> draw, float scale) {
  Iso measured;
  draw(measured);
  engine::Rect area = measured.area();
  // Rounding outwards plus one leaves a margin on all sides. Bounds from -50.3 to 50.3 at scale 1
  // give left -52 and a width of 104; an empty drawing still gets 2 by 2, so the anchor never
  // divides by 0.
  float left = std::floor(area.x * scale) - 1, top = std::floor(area.y * scale) - 1;
  engine::Size size{std::ceil((area.x + area.width) * scale) + 1 - left,
                    std::ceil((area.y + area.height) * scale) + 1 - top};
  Art result;
  // The sheet's y runs down and the anchor's up, hence the 1 +: with top -90 and a height of 120
  // the origin lies at 0.25 from the bottom. The marks below are flipped the same way.
  result.anchor = {-left / size.width, 1 + top / size.height};
  for (Mark mark : measured.marks()) {
    mark.at = {mark.at.x * scale - left, size.height + top - mark.at.y * scale};
    result.marks.push_back(mark);
  }
  result.picture = engine::painted(std::move(name), size, [=](engine::Canvas& canvas) {
    // Since left and top are already scaled, the shift has to come before the scale.
    canvas.translate(-left, -top);
    canvas.scale(scale, scale);
    Iso iso(&canvas);
    draw(iso);
  });
  return result;
}

std::vector<Point> smooth(std::span<const Point> points, int steps) {
  std::vector<Point> curve;
  std::size_t n = points.size();
  for (std::size_t i = 0; i < n; ++i) {
    // A closed Catmull-Rom curve: b to c is the current stretch, a and d steer its direction, and
    // the indices wrap around. Adding n before subtracting 1 keeps the unsigned index from running
    // below 0.
    Point a = points[(i + n - 1) % n], b = points[i], c = points[(i + 1) % n],
          d = points[(i + 2) % n];
    // Step 0 yields b itself, so the curve passes through the given points. The end of a stretch
    // is left to the next one, which avoids doubles: 5 points with 6 steps give 30.
    for (int step = 0; step < steps; ++step) {
      float t = float(step) / steps, t2 = t * t, t3 = t2 * t;
      curve.push_back(a * (-t3 + 2 * t2 - t) * 0.5f + b * (3 * t3 - 5 * t2 + 2) * 0.5f +
                      c * (-3 * t3 + 4 * t2 + t) * 0.5f + d * (t3 - t2) * 0.5f);
    }
  }
  return curve;
}

}  // namespace look
