/*
 * Samples a height function on a grid and fills the area above each contour, from the deepest
 * water to the highest land, with every layer covering part of the one below. Field holds the
 * samples and traces a layer as a single path; the waves are strewn in between, after the shallows
 * and before foam and land. Samples and dice depend on positions in the whole world rather than in
 * the picture, which is what lets neighboring pictures meet.
 */
#include "look/scenery/terrain.h"

#include <algorithm>
#include <cmath>

namespace look {

namespace {

constexpr Color deepSea = rgb(0x175A80);
constexpr Contour shallows[] = {
    {-0.17f, rgb(0x1B6C8E)}, {-0.1f, rgb(0x2587A2)}, {-0.045f, rgb(0x43A9B4)}};
constexpr Contour foam{-0.014f, rgb(0xD9F3EF)};

// The heights at the crossings of a grid that covers one ground picture.
class Field {
 public:
  static constexpr float step = 8;

  // Rounding up covers a last, partial cell. There is one more crossing than cells in each
  // direction, so an area 20 wide has 3 columns and 4 heights per row.
  Field(Rect area, const std::function<float(Point)>& height)
      : _rows(int(std::ceil(area.height / step))), _columns(int(std::ceil(area.width / step))) {
    for (int row = 0; row <= _rows; ++row)
      for (int column = 0; column <= _columns; ++column)
        _heights.push_back(height(Point{area.x, area.y} + corner(row, column)));
  }

  // Everything above a height as one path, so that no seams show between the cells.
  void fill(Canvas& canvas, const Contour& layer) const {
    for (int row = 0; row < _rows; ++row)
      for (int column = 0; column < _columns;) {
        // Gathers neighboring full cells into one rectangle to keep the path short. A cell that
        // isn't full ends the run and is traced by itself.
        int end = column;
        while (end < _columns && full(row, end, layer.above)) ++end;
        if (end > column) {
          trace(canvas, {corner(row, column), corner(row, end), corner(row + 1, end),
                         corner(row + 1, column)});
          column = end;
        } else {
          traceCut(canvas, row, column++, layer.above);
        }
      }
    canvas.finish(layer.color);
  }

 private:
  static Point corner(int row, int column) { return {column * step, row * step}; }
  float at(int row, int column) const {
    // Rows are stored one after another, each with _columns + 1 heights.
    return _heights[std::size_t(row * (_columns + 1) + column)];
  }
  bool full(int row, int column, float above) const {
    return std::min({at(row, column), at(row, column + 1), at(row + 1, column),
                     at(row + 1, column + 1)}) >= above;
  }
  static void trace(Canvas& canvas, std::initializer_list<Point> points) {
    canvas.moveTo(*points.begin());
    for (Point p : points) canvas.lineTo(p);
    canvas.close();
  }
  void traceCut(Canvas& canvas, int row, int column, float above) const {
    // The corners in order around the cell, so that the outline doesn't cross itself.
    constexpr int rows[] = {0, 0, 1, 1}, columns[] = {0, 1, 1, 0};
    bool begun = false;
    auto to = [&](Point p) {
      begun ? canvas.lineTo(p) : canvas.moveTo(p);
      begun = true;
    };
    for (int i = 0; i < 4; ++i) {
      int j = (i + 1) % 4;
      float a = at(row + rows[i], column + columns[i]) - above;
      float b = at(row + rows[j], column + columns[j]) - above;
      Point from = corner(row + rows[i], column + columns[i]),
            next = corner(row + rows[j], column + columns[j]);
      if (a >= 0) to(from);
      // The contour crosses this side, and its place follows from the heights at both ends. With a
      // at 0.03 and b at -0.01 it lies three quarters along, 6 of the 8 points. The signs differ
      // here, so a - b is never zero.
      if ((a >= 0) != (b >= 0)) to(from + (next - from) * (a / (a - b)));
    }
    // A cell wholly below the contour adds nothing, and then there is no outline to close.
    if (begun) canvas.close();
  }

  int _rows, _columns;
  std::vector<float> _heights;
};

void paintWaves(Canvas& canvas, std::uint32_t seed, Rect area) {
  constexpr float grid = 44;
  // Starts one cell early, since a wave that begins outside the picture can reach up to 28 points
  // into it.
  for (int row = int(std::floor(area.y / grid)) - 1; row * grid < area.y + area.height; ++row)
    for (int column = int(std::floor(area.x / grid)) - 1; column * grid < area.x + area.width;
         ++column) {
      Dice dice = diceAt(seed, column, row);
      Point p{(column + dice()) * grid - area.x, (row + dice()) * grid - area.y};
      float length = dice(8, 28);
      canvas.moveTo(p);
      canvas.quadTo({p.x + length / 2, p.y - 3.5f}, {p.x + length, p.y});
      canvas.finish(
          {}, {(dice() > 0.5f ? rgb(0x8FE3EE) : rgb(0x062A48)).fade(dice(0.08f, 0.24f)), 1.6f});
    }
}

}  // namespace

Dice diceAt(std::uint32_t seed, int x, int y) {
  // Negative cells wrap around when cast to unsigned, which is well defined, so spots left of or
  // above the origin work too.
  Dice dice(seed + std::uint32_t(x) * 73856093u + std::uint32_t(y) * 19349663u);
  dice();
  return dice;
}

void paintTerrain(Canvas& canvas, Rect area, std::uint32_t seed,
                  const std::function<float(Point)>& height, std::span<const Contour> land) {
  // The heights are sampled once and serve all layers. The contours of land should rise, because a
  // later one paints over those before it.
  const Field field(area, height);
  canvas.rect({0, 0, area.width, area.height}, deepSea);
  for (const Contour& layer : shallows) field.fill(canvas, layer);
  paintWaves(canvas, seed, area);  // the land covers the rest
  field.fill(canvas, foam);
  for (const Contour& layer : land) field.fill(canvas, layer);
}

}  // namespace look
