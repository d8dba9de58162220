/*
 * Paints the pictures of the board game, from strips of island ground to stones, signs, pieces and
 * dice. Each public function builds a name from what varies and hands it, with a painting lambda,
 * to `painted` or `art`. The ground takes the most steps: terrain first, then the road, then the
 * woods, with `distanceToRoad` deciding both where land rises and where trees may stand.
 * Everything that stands on a stone is placed from the shared `centre`, so the pictures line up
 * when laid over each other.
 */
#include "look/scenery/board_game.h"

#include <algorithm>
#include <cmath>

#include "look/festive/shapes.h"
#include "look/scenery/props.h"
#include "look/scenery/terrain.h"
#include "look/scenery/unit_models.h"
#include "look/theme.h"

namespace look::board {
namespace {

using engine::painted;
using namespace palette;

constexpr float bridgeFrom = 200;
// The header counts from the bottom while the canvas counts from the top: 110 - 32 gives {48, 78}.
constexpr Point centre{stoneCentre.x, stoneSize.height - stoneCentre.y};  // on the canvas

// Measures to the nearest stone, not to the line between stones, so the middle of a long gap
// counts as far away. An empty road gives a million.
float distanceToRoad(const std::vector<Point>& road, Point p) {
  float nearest = 1e12f;
  for (const Point& stone : road) {
    // Vertical distance counts 1.2 times, which flattens the islands: a limit of 120 sideways is
    // reached after 100 up or down.
    const Point away{p.x - stone.x, (p.y - stone.y) * 1.2f};
    nearest = std::min(nearest, away.x * away.x + away.y * away.y);
  }
  return std::sqrt(nearest);
}

// Without the waves the height is 0 at 104 from a stone and about 0.45 on it. The waves add at
// most 0.06 either way, which moves a shore by up to 14.
float heightAt(const std::vector<Point>& road, Point p) {
  const float waves = std::sin(p.x * 0.045f + p.y * 0.02f) + std::cos(p.y * 0.06f - p.x * 0.03f);
  return (104 - distanceToRoad(road, p)) / 230 + waves * 0.03f;
}

void paintRoad(Canvas& canvas, const std::vector<Point>& road) {
  canvas.line(road, {rgb(0x3C2C14, 0.35), 34, true});
  canvas.line(road, {rgb(0xE2CE9B), 26, true});
  for (std::size_t at = 1; at < road.size(); ++at) {
    const Point from = road[at - 1], way = road[at] - from;
    // Two islands reach about 104 each, so gaps shorter than this are mostly land and need no
    // bridge.
    if (std::hypot(way.x, way.y) < bridgeFrom) continue;
    // The bridge covers the middle three fifths: in a gap of 300 it runs from 60 to 240.
    const std::array span{from + way * 0.2f, from + way * 0.8f};
    canvas.line(span, {rgb(0x4A2E14), 42});
    canvas.line(span, {rgb(0xB9854A), 34, false, {9, 2}});
  }
}

void paintWoods(Canvas& canvas, const std::vector<Point>& road, Rect strip) {
  constexpr float cell = 30;
  Iso iso(&canvas);
  // Rows go from top to bottom, so nearer trees cover the ones behind them.
  for (int row = 0; float(row) * cell < strip.height; ++row) {
    // The grid belongs to the whole board, and three spare columns on either side catch what leans
    // in from outside. A strip at 600 that is 300 wide visits columns 17 to 32.
    for (int column = int(strip.x / cell) - 3; float(column - 3) * cell < strip.x + strip.width;
         ++column) {
      // Seeded by the cell, so two neighbouring strips grow the same tree at their seam.
      Dice dice = diceAt(7, column, row);
      const Point foot{(float(column) + dice()) * cell, (float(row) + dice()) * cell};
      const float clear = distanceToRoad(road, foot - Point{0, 12});
      // Keeps the road free and the beach bare. Without the waves, height 0.09 lies about 83 from
      // a stone, so woods fill a ring between 54 and there.
      if (clear < 54 || heightAt(road, foot) < 0.09f) continue;
      // The first roll happens only beyond 80. There 16% of the cells get a mountain, 63% a tree
      // and 21% nothing; closer in, 75% get a tree.
      if (clear > 80 && dice() < 0.16f)
        mountain(iso, foot, dice(0.5f, 0.7f));
      else if (dice() < 0.75f)
        tree(iso, foot, dice(0.55f, 0.85f), 0);
    }
  }
}

// The face that lies between two edges of the cube, which start at its front corner.
void dieFace(Canvas& canvas, Point across, Point down, Color color, int pips) {
  // Turns face units, 0 to 50 along each edge, into the slanted face.
  const auto at = [&](float u, float v) { return across * u + down * v; };
  canvas.polygon({at(3, 3), at(47, 3), at(47, 47), at(3, 47)}, color, {color, 4, true});
  // Two opposite corners show from 2 up, the other two from 4 up, two edge middles only for 6, and
  // the centre for odd numbers. For 5 that makes four corners and the centre.
  const bool shown[3][3] = {{pips > 1, pips > 5, pips > 3},
                            {false, pips % 2 == 1, false},
                            {pips > 3, pips > 5, pips > 1}};
  const float radius = pips == 1 ? 8.5f : 5;
  for (int u = 0; u < 3; ++u) {
    for (int v = 0; v < 3; ++v) {
      if (!shown[u][v]) continue;
      std::vector<Point> pip;
      // The circle is built from points that pass through `at`, so that it slants with its face.
      for (int corner = 0; corner < 16; ++corner) {
        const Point on = festive::polar({12.5f * float(u + 1), 12.5f * float(v + 1)}, radius,
                                        float(corner) * festive::fullTurn / 16);
        pip.push_back(at(on.x, on.y));
      }
      canvas.polygon(pip, pips == 1 || pips == 4 ? rgb(0xDB3F39) : navy8);
    }
  }
}

}  // namespace

PictureRef ground(const std::vector<Point>& road, Size whole, Rect strip) {
  float fingerprint = whole.width;  // another road is another picture
  // Multiplying before each stone makes their order count, and the remainder stays below a
  // million, which fits an int.
  for (const Point& stone : road)
    fingerprint = std::fmod(fingerprint * 3 + stone.x + 7 * stone.y, 1e6f);
  const auto name =
      "board/ground/" + std::to_string(int(fingerprint)) + "/" + std::to_string(int(strip.x));
  // The capture copies the road, so the painting doesn't depend on the caller's vector.
  return painted(name, {strip.width, strip.height}, [=](Canvas& canvas) {
    constexpr Contour land[] = {
        {0, rgb(0xE2CE9B)}, {0.05f, rgb(0x8FB06C)}, {0.11f, rgb(0x6C9E62)}, {0.3f, rgb(0x63975E)}};
    paintTerrain(canvas, strip, 7, [&](Point p) { return heightAt(road, p); }, land);
    // Road and woods use board coordinates, so the strip's corner must move to the origin before
    // them. The terrain gets the strip itself and comes before the shift.
    canvas.translate(-strip.x, -strip.y);
    paintRoad(canvas, road);
    paintWoods(canvas, road, strip);
  });
}

PictureRef stone(int quality) {
  return painted("board/stone/" + std::to_string(quality), stoneSize, [=](Canvas& canvas) {
    constexpr float rx = 33, ry = 18;
    const auto colors = quality > 1 ? qualityColors(quality)
                                    : QualityColors{white, rgb(0xD5DFE8), rgb(0x7E93A6), abyss};
    canvas.ellipse(centre + Point{0, 10}, rx + 2, ry + 1, shadow.fade(0.3));
    canvas.ellipse(centre + Point{0, 8}, rx, ry, colors.dark, {abyss, 2});
    // Fills the sides between the lower and the upper ellipse and hides the back half of the lower
    // outline.
    canvas.rect({centre.x - rx, centre.y, 2 * rx, 8}, colors.dark);
    canvas.ellipse(centre, rx, ry,
                   vertical(centre.y - ry, centre.y + ry, {colors.light, colors.mid}),
                   {abyss.fade(0.7), 1.5f});
    canvas.ellipse(centre, rx - 7, ry - 4, {}, {white.fade(0.55), 1.2f});
  });
}

PictureRef startFlag() {
  return painted("board/flag", stoneSize, [](Canvas& canvas) {
    const Point top = centre + Point{-22, -64};
    canvas.line({centre + Point{-22, 0}, top}, {rgb(0xF2F8FC), 3.5f, true});
    canvas.polygon(
        {top, top + Point{38, 4}, top + Point{30, 14}, top + Point{38, 25}, top + Point{0, 22}},
        rgb(0x35A857), {abyss, 1.5f});
  });
}

PictureRef stoneSign(const std::string& icon, int quality) {
  return painted(
      "board/sign/" + icon + "/" + std::to_string(quality), stoneSize, [=](Canvas& canvas) {
        constexpr QualityColors gunmetal{rgb(0x8798A8), rgb(0x3A4756), navy9, abyss};
        // A gift is a drawing of its own and ignores the quality; other names are icons in relief,
        // whose colours depend on it.
        if (icon == "gift")
          return festive::gift(canvas, centre + Point{0, 6}, 46, festive::colorsOf("crimson"));
        festive::relief(
            canvas, icon, centre - Point{0, 16}, 46,
            quality == 6 ? gunmetal : festive::colorsOf(quality == 3 ? "jade" : "gold"));
      });
}

PictureRef targetMarker() {
  return painted("board/target", stoneSize, [](Canvas& canvas) {
    canvas.ellipse(centre, 38, 22, {}, {rgb(0xFFC93F, 0.45), 9});
    canvas.ellipse(centre, 37, 21, {}, {rgb(0xFFF8D8), 3});
    // The arrow's tip floats 8 above the centre and its top ends 50 above, where the gradient
    // starts.
    const auto at = [](float x, float y) { return centre + Point{x, y - 8}; };
    canvas.polygon(
        {at(0, 0), at(-19, -22), at(-9, -22), at(-9, -42), at(9, -42), at(9, -22), at(19, -22)},
        vertical(centre.y - 50, centre.y, {brass1, gold, brass5}), {abyss, 2.5f, true});
  });
}

PictureRef finishChest() {
  return painted("board/finish", {200, 200}, [](Canvas& canvas) {
    festive::rays(canvas, {100, 100}, 100, 12, rgb(0xFFF0B0), 0.8);
    festive::chest(canvas, {100, 136}, 88, festive::colorsOf("royal"), 9);
    festive::spark(canvas, {138, 76}, 9);
  });
}

Art piece(UnitModel model, bool isOwn, bool headsUp) {
  const auto name = "board/piece/" + std::to_string(int(model.kind)) + "/" +
                    std::to_string(model.grade) + (isOwn ? "/own" : "/other") +
                    (headsUp ? "/up" : "/down");
  const auto draw = [=](Iso& iso) {
    iso.ellipse({0, 4}, 40, 18, shadow.fade(0.3));
    drawUnit(iso, model, isOwn ? rgb(0xD9A22C) : rgb(0x3F86D0), headsUp ? Bow::Far : Bow::Near,
             model.kind == UnitKind::Helicopter ? 22 : 0);
  };
  return art(name, draw, 0.86f);
}

PictureRef namePlate(bool isOwn) {
  const auto paint = [=](Canvas& canvas) {
    const Paint fill = isOwn ? vertical(0, 26, {rgb(0xFFE08A), rgb(0xC98B2A)})
                             : vertical(0, 26, {rgb(0x1B3A5B), rgb(0x0C1D33)});
    plate(canvas, {1, 1, 38, 24}, 5, fill, {abyss, 2});
  };
  return painted(isOwn ? "board/plate/own" : "board/plate/other", {40, 26}, paint, {10, 0, 10, 0});
}

PictureRef die(int top, float side) {
  // Keeps `top - 1` inside the table of neighbours: 0 is drawn as 1, and 9 as 6.
  top = std::clamp(top, 1, 6);
  return painted("board/die/" + std::to_string(top), {side, side}, [=](Canvas& canvas) {
    // The left and right faces for each top. No two of the three visible numbers add up to 7,
    // since those lie on opposite sides.
    constexpr int neighbors[6][2] = {{2, 3}, {6, 3}, {1, 2}, {2, 1}, {3, 6}, {5, 3}};
    // The three edges that leave the front corner, which sits at the origin in the middle of the
    // picture. Y points down, so -0.5 goes up.
    constexpr Point left{-0.866f, -0.5f}, right{0.866f, -0.5f}, down{0, 1};
    canvas.translate(side / 2, side / 2);
    // The drawing is 112 units wide; the dark outline reaches 47 + 7 = 54 from the middle and so
    // fits.
    canvas.scale(side / 112, side / 112);
    std::vector<Point> outline;
    for (int corner = 0; corner < 6; ++corner)
      outline.push_back(festive::polar({}, 47, (float(corner) + 0.5f) * festive::fullTurn / 6));
    canvas.polygon(outline, abyss, {abyss, 14, true});
    // Half as wide as the stroke beneath, it leaves a dark rim of 3.5 and fills the seams between
    // the faces.
    canvas.polygon(outline, rgb(0xAEBFD2), {rgb(0xAEBFD2), 7, true});
    dieFace(canvas, right, left, white, top);
    dieFace(canvas, left, down, rgb(0xE4ECF5), neighbors[top - 1][0]);
    dieFace(canvas, right, down, rgb(0xBCCBDD), neighbors[top - 1][1]);
  });
}

PictureRef burst(float side) {
  return painted("board/burst", {side, side}, [=](Canvas& canvas) {
    const Point middle{side / 2, side / 2};
    festive::rays(canvas, middle, side / 2, 14, rgb(0xFFF0B0), 0.7);
    haze(canvas, middle, side * 0.4f, rgb(0xFFC93F), 0.5);
  });
}

}  // namespace look::board
