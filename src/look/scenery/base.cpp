/*
 * Paints the land under a base and works out where things stand on it. The plot grid in lot() is
 * the shared source: roads, woods and building places are all derived from it, while the quays
 * follow constants measured in the same pitch. baseGround() paints the whole scene once per tile,
 * moved so that the tile's part shows, and this fits together only because every tile repeats the
 * same random draws. Painting uses points from the scene's origin with y downward; what the public
 * functions return goes through onLand() or is turned over likewise, to y upward.
 */
#include "look/scenery/base.h"

#include <algorithm>
#include <cmath>

#include "look/scenery/motion.h"
#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

namespace look {

namespace {

constexpr Point origin{960, 420};       // of the scene, from the top left corner of the land
constexpr float pitch = 140;            // from plot to plot
constexpr int rows = 8;                 // of plots, both ways
constexpr float sea = -13;              // its height; the land lies at 0
// Plots are centered on multiples of the pitch, so the last row ends at 7.5 pitches, or 1050. The
// quays end at 1066.8, which leaves a strip of 16.8 in front of it. The basin's edge at 786.8 lies
// just as far beyond row 5.
constexpr float quay = 7.62f * pitch;   // the outer edge of the quays, along x and y
constexpr float basin = 5.62f * pitch;  // where the harbor basin cuts into them
constexpr float quayEnd = 2.3f * pitch;
constexpr Color shipGray = rgb(0x5F7488);

enum class Lot { Sea, Command, Free };
// Besides what lies outside the grid, two corners are cut off where i and j differ by more than 4,
// and the four plots with both above 5 make room for the basin. Of 64 plots that leaves 48: four
// in the middle for the command center and 44 free ones. Indices outside the grid are welcome and
// count as sea.
Lot lot(int i, int j) {
  if (i < 0 || j < 0 || i >= rows || j >= rows || std::abs(i - j) > 4 || (i > 5 && j > 5))
    return Lot::Sea;
  return (i == 3 || i == 4) && (j == 3 || j == 4) ? Lot::Command : Lot::Free;
}

// Turns a place in the scene into a point from the bottom left corner of the land, as the header
// promises, by flipping y against the land's height.
Point onLand(float x, float y, float z = 0) {
  Point p = Iso::at(x, y, z) + origin;
  return {p.x, baseSize.height - p.y};
}

// Counts the outline's edges to the right of the point; an odd number means inside. For an edge
// from 0, 0 to 10, 10 and the point 2, 4, the crossing lies at x 4, to its right, so `in` flips.
// The first test also rules out level edges, which would divide by zero. An empty outline never
// enters the loop and gives false.
bool inside(std::span<const Point> outline, Point p) {
  bool in = false;
  for (std::size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
    Point a = outline[i], b = outline[j];
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) in = !in;
  }
  return in;
}

// The land without the quays: a smooth shape, rough at its natural shores.
std::vector<Point> shore() {
  const Place corners[] = {{-330, -330}, {0, -350},   {260, -330}, {520, -250},
                           {740, 0},     {930, 170},  {1040, 330}, {1030, 740},
                           {760, 760},   {740, 1030}, {330, 1040}, {170, 930},
                           {0, 740},     {-250, 520}, {-330, 260}, {-350, 0}};
  // Made anew in each call, because the outline is built once per tile and once more for the
  // woods, and all of these have to agree.
  Dice dice(77);
  std::vector<Point> points;
  for (std::size_t i = 0; i < std::size(corners); ++i) {
    Place a = corners[i], b = corners[(i + 1) % std::size(corners)];
    // Stops at two thirds, since the next corner begins the next side. Sixteen corners thus give
    // 48 points, each moved by up to 16 along both axes before smoothing.
    for (float part : {0.0f, 0.33f, 0.67f}) {
      float x = a.x + (b.x - a.x) * part, y = a.y + (b.y - a.y) * part;
      x += dice(-16, 16);
      y += dice(-16, 16);
      points.push_back(Iso::at(x, y));
    }
  }
  return smooth(points);
}

const std::vector<Point>& quayOutline() {
  static const std::vector<Point> points = {Iso::at(quay, quayEnd), Iso::at(quay, basin),
                                            Iso::at(basin, basin),  Iso::at(basin, quay),
                                            Iso::at(quayEnd, quay), Iso::at(quayEnd, quayEnd)};
  return points;
}

void paintSea(Canvas& canvas, const std::vector<Point>& coast) {
  canvas.rect(
      {-origin.x, -origin.y, baseSize.width, baseSize.height},
      vertical(-origin.y, baseSize.height - origin.y,
               {rgb(0x2B86A0), rgb(0x1F7495), rgb(0x155A80), rgb(0x0D416A), rgb(0x0A3358)}));
  // The sea lies 13 below the land, so the waterline is the outline moved down the screen by that
  // much.
  Point down{0, -sea};
  auto trace = [&](const std::vector<Point>& points) {
    canvas.moveTo(points[0] + down);
    for (Point p : points) canvas.lineTo(p + down);
    canvas.close();
  };
  // Shore and quays are one path, so that their shallows do not darken where they meet.
  for (auto [width, strength] : {std::pair{190, 0.08}, {140, 0.1}, {96, 0.13}, {60, 0.16}}) {
    trace(coast);
    trace(quayOutline());
    canvas.finish({}, {rgb(0x62DCD6, strength), float(width), true});
  }
  Dice dice(7);
  for (int i = 0; i < 1500; ++i) {
    Point p{dice(-origin.x, baseSize.width - origin.x),
            dice(-origin.y, baseSize.height - origin.y)};
    float length = dice(8, 30);
    Color color = dice() > 0.5f ? rgb(0x8FE3EE) : rgb(0x062A48);
    canvas.moveTo(p);
    canvas.quadTo({p.x + length / 2, p.y - 3.5f}, {p.x + length, p.y});
    canvas.finish({}, {color.fade(dice(0.08f, 0.26f)), 1.6f});
  }
  canvas.polygon(coast, {}, {rgb(0xE6FFFF, 0.35), 44, true});
  canvas.polygon(coast, {}, {rgb(0xF4FFFF, 0.7), 30, true});
  trace(quayOutline());
  canvas.finish({}, {rgb(0xE6FFFF, 0.55), 7, true});
}

void paintLand(Canvas& canvas, const std::vector<Point>& coast) {
  const Paint grass =
      vertical(-170, 860, {rgb(0x6CA56C), rgb(0x5B9A66), rgb(0x4F8C62), rgb(0x4F8864)});
  canvas.polygon(coast, grass, {rgb(0xE4D2A0), 20, true});
  // The clip keeps the beach strokes on the land, where only their inner half shows: 17 points of
  // the one that is 34 wide. It must be lifted again before the walls, which stand outside the
  // coast.
  canvas.save();
  canvas.clip(coast);
  canvas.polygon(coast, {}, {rgb(0xEAD9AA), 34, true});
  canvas.polygon(coast, {}, {rgb(0xC9C58A, 0.6), 44, true});
  canvas.polygon(coast, {}, {rgb(0xEAD9AA), 32, true});
  canvas.restore();

  Iso iso(&canvas);
  // Quay walls, then the land behind them
  constexpr Color wall = rgb(0x8FA0AC), wallDark = rgb(0x5C7082);
  iso.wallLeft(quay, quayEnd, basin, sea, 0, wall, darker(wall, 0.5));
  iso.wallLeft(basin, basin, quay, sea, 0, wall, darker(wall, 0.5));
  iso.wallRight(quay, quayEnd, basin, sea, 0, wallDark, darker(wallDark, 0.5));
  iso.wallRight(basin, basin, quay, sea, 0, wallDark, darker(wallDark, 0.5));
  // Joints in the walls, a third of a pitch apart. Up to the basin they lie on the outer edge,
  // beyond it on the basin's; swapping x and y serves the other arm of the quays.
  for (float at = quayEnd + 20; at < quay; at += pitch / 3) {
    float edge = at < basin ? quay : basin;
    for (auto [x, y] : {std::pair{at, edge}, {edge, at}})
      iso.edge({{x, y, sea + 1}, {x, y, -1}}, rgb(0x0A1524, 0.5), 2.4f);
  }
  // The same paint as for the land, so its gradient runs on without a seam.
  canvas.polygon(quayOutline(), grass);
}

void paintMeadows(Iso& iso, const std::vector<Point>& coast, Canvas& canvas) {
  canvas.save();
  canvas.clip(coast);
  Dice dice(5);
  for (int i = 0; i < 220; ++i) {
    float x = dice(-200, quay - 30), y = dice(-200, quay - 30);
    Color color = dice() > 0.5f ? rgb(0x9CC486) : rgb(0x2C5546);
    // Drawn into variables first, because the order in which a call's arguments are evaluated is
    // not fixed and the two draws could change places.
    const float width = dice(14, 44), height = dice(6, 17);
    iso.ellipse(Iso::at(x, y), width, height, color.fade(0.13));
  }
  canvas.restore();
}

void paintQuays(Iso& iso) {
  constexpr Color stone = rgb(0x9DACB6);
  constexpr float w = 30;
  iso.face({{quayEnd, quay - w}, {basin, quay - w}, {basin, quay}, {quayEnd, quay}}, stone);
  iso.face({{quay - w, quayEnd}, {quay, quayEnd}, {quay, basin}, {quay - w, basin}}, stone);
  iso.face({{basin - w, basin - w}, {quay, basin - w}, {quay, basin}, {basin - w, basin}}, stone);
  iso.face({{basin - w, basin - w}, {basin, basin - w}, {basin, quay}, {basin - w, quay}}, stone);
  const std::initializer_list<Place> rim = {
      {quayEnd, quay}, {basin, quay}, {basin, basin}, {quay, basin}, {quay, quayEnd}};
  iso.edge(rim, rgb(0xF2FAFF, 0.8), 1.6f);
  constexpr float in = 5;
  iso.edge({{quayEnd, quay - in},
            {basin - in, quay - in},
            {basin - in, basin - in},
            {quay - in, basin - in},
            {quay - in, quayEnd}},
           rgb(0xFFD36A, 0.9), 2, {10, 6});
  for (float at = quayEnd + 24; at < quay - 12; at += 46) {
    float edge = (at < basin ? quay : basin) - 10;
    for (auto [x, y] : {std::pair{at, edge}, {edge, at}}) {
      iso.cylinder({x, y, 0}, 2.2f, 4, rgb(0x3A4C5E));
      // 46 leaves a remainder of 1 when divided by 3, so this holds at every third post: the row
      // starts at 346, and the first hit is 438.
      if (int(at) % 3 == 0)
        container(iso, {x - 8, y - 14, 0, 10, 6, 5}, int(at) % 2 ? rgb(0xC2503F) : rgb(0x2F7FCB));
    }
  }
}

// A road runs where a plot borders on another one or on open land.
bool roadBetween(int i0, int j0, int i1, int j1) {
  // Neither sea next to sea nor the four plots of the command center are divided by a road. Along
  // the front and around the basin the quays take the road's place. Toward the back and the cut
  // corners a border with the sea does get one, as that is open land.
  Lot a = lot(i0, j0), b = lot(i1, j1);
  if (a == Lot::Sea && b == Lot::Sea) return false;
  if (a == Lot::Command && b == Lot::Command) return false;
  bool front = std::max(i0, i1) >= rows || std::max(j0, j1) >= rows;
  bool atBasin = (a == Lot::Sea && i0 > 5 && j0 > 5) || (b == Lot::Sea && i1 > 5 && j1 > 5);
  return !front && !atBasin;
}

void paintRoads(Iso& iso) {
  struct Road {
    float x0, y0, x1, y1;
  };
  std::vector<Road> roads;
  // Starts at -1 to catch the border before the first row, at -70. Each pass tests one border
  // across x and, with the indices swapped, its mirror image across y. For i 2 and j 1 the road
  // runs at x 350 from y 70 to 210.
  for (int i = -1; i < rows; ++i)
    for (int j = -1; j <= rows; ++j) {
      float across = (i + 0.5f) * pitch, from = (j - 0.5f) * pitch, to = (j + 0.5f) * pitch;
      if (roadBetween(i, j, i + 1, j)) roads.push_back({across, from, across, to});
      if (roadBetween(j, i, j, i + 1)) roads.push_back({from, across, to, across});
    }
  // Reaches beyond both ends by half the width, so that roads meeting at a corner fill it.
  auto band = [&](const Road& r, float half, Color color) {
    iso.face({{r.x0 - half, r.y0 - half},
              {r.x1 + half, r.y0 - half},
              {r.x1 + half, r.y1 + half},
              {r.x0 - half, r.y1 + half}},
             color);
  };
  // All margins come before all surfaces; in a single pass the margin of a later road would cut
  // across the surface of an earlier one.
  for (const Road& road : roads) band(road, 13.5f, rgb(0x94A9A6));
  for (const Road& road : roads) band(road, 11, rgb(0x435363));
  for (const Road& r : roads) {
    // Only the axis along which the road runs gets the 17, which keeps the middle line out of the
    // junctions. The comparison is exact, as both ends were given the same value.
    float dx = r.x0 == r.x1 ? 0 : 17, dy = r.y0 == r.y1 ? 0 : 17;
    iso.edge({{r.x0 + dx, r.y0 + dy}, {r.x1 - dx, r.y1 - dy}}, rgb(0xFFE6A0, 0.65), 1.3f, {7, 8});
    for (float side : {-4.5f, 0.0f, 4.5f}) {  // crossings at both ends
      // The three bars lie 7.2 apart across the road and run from 12.75 to 17 from its end, just
      // past the edge of the crossing road at 11.
      float ox = dx ? 0 : side * 1.6f, oy = dy ? 0 : side * 1.6f;
      for (auto [x, y, way] : {std::tuple{r.x0, r.y0, 1.0f}, {r.x1, r.y1, -1.0f}})
        iso.edge({{x + way * dx * 0.75f + ox, y + way * dy * 0.75f + oy},
                  {x + way * dx + ox, y + way * dy + oy}},
                 rgb(0xE4EDF4, 0.55), 2.2f);
    }
  }
}

// Whether something `tall` points high at a place would stand on or behind a plot's ground.
bool nearPlot(float x, float y, float tall) {
  // The ground is tested 20 to each side, and again `tall` farther back on both axes, where the
  // top of the thing would cover it. Rounding finds the nearest plot, also below zero: x -80 plus
  // 20 is -0.43 pitches and belongs to row 0, while -100 plus 20 rounds to -1, outside the grid.
  constexpr float road = 20;
  for (float back : {0.0f, tall})
    for (float dx : {-road, road})
      for (float dy : {-road, road})
        if (lot(int(std::lround((x + dx - back) / pitch)),
                int(std::lround((y + dy - back) / pitch))) != Lot::Sea)
          return true;
  return false;
}

struct Growth {
  Point foot;
  float size;
  std::uint32_t kind;
};
// Marks a mountain; it lies outside the range of kinds drawn for trees.
constexpr std::uint32_t rock = 99;

// Trees wherever nothing is built, and mountains at the back.
std::vector<Growth> woods(const std::vector<Point>& coast) {
  std::vector<Growth> growths;
  for (auto [x, y, size] : {std::array{-235.0f, -235.0f, 1.25f},
                            {-60, -250, 0.95f},
                            {-250, -60, 1.05f},
                            {130, -240, 0.7f},
                            {-235, 150, 0.8f},
                            {-140, -170, 0.75f}})
    growths.push_back({Iso::at(x, y), size, rock});
  Dice dice(31);
  for (int i = 0; i < 3600; ++i) {
    // All four values are drawn before any test, so a change to the tests below does not shift the
    // trees that follow.
    float x = dice(-340, 1000), y = dice(-340, 1000), size = dice(0.65f, 1.35f);
    std::uint32_t kind = std::uint32_t(dice() * 16);
    if (x + y > 1300 || nearPlot(x, y, 26)) continue;
    // The waves leave clearings. The lower limit toward the back lets the woods grow denser there
    // than in front.
    if (std::sin(x * 0.021f + 1) * std::cos(y * 0.019f) < (x + y < 500 ? -0.5f : -0.1f)) continue;
    // The points 26 to the left and right and 22 above the foot must be on land too, which keeps
    // trees off the beach.
    Point foot = Iso::at(x, y);
    if (inside(coast, foot - Point{26, 0}) && inside(coast, foot + Point{26, 0}) &&
        inside(coast, foot - Point{0, 22}))
      growths.push_back({foot, size, kind});
  }
  // What stands lower on the screen is nearer, so it has to be painted later.
  std::sort(growths.begin(), growths.end(),
            [](const Growth& a, const Growth& b) { return a.foot.y < b.foot.y; });
  return growths;
}

void paintWoods(Iso& iso, Rect seen) {
  // Worked out in the first call and then shared by the tiles.
  static const std::vector<Growth> growths = woods(shore());
  for (const Growth& g : growths) {
    constexpr float reach = 90;  // of the largest mountain
    // The view is widened by the reach, so that a tree or mountain on a seam is painted in both
    // tiles and its halves meet.
    if (!Rect{seen.x - reach, seen.y - reach, seen.width + 2 * reach, seen.height + 2 * reach}
             .contains(g.foot))
      continue;
    if (g.kind == rock)
      mountain(iso, g.foot, g.size);
    else
      tree(iso, g.foot, g.size, g.kind);
  }
}

void paintLighthouse(Iso& iso) {
  for (float r : {24.0f, 17.0f}) {
    // This name hides the constant `rock` within the loop.
    Point rock = Iso::at(basin + 26, quay + 70, sea);
    iso.ellipse({rock.x, rock.y + (r < 20 ? -4.0f : 0.0f)}, r * 1.5f, r * 0.75f,
                r < 20 ? rgb(0x9AA8AE) : rgb(0x6C7C86), {rgb(0xE6FFFF, 0.6), 1.5f});
  }
  float x = basin + 26, y = quay + 70;
  // The parts are stacked from the sea's height: the tower from 4 to 38, the lantern to 46, then
  // the dome. The glow sits at 42, in the middle of the lantern.
  iso.cylinder({x, y, sea + 4}, 8, 34, rgb(0xF2F6FA), {{0.12f, 0.5f}, rgb(0xE2473F), 6});
  iso.cylinder({x, y, sea + 38}, 6, 8, rgb(0xFFE08A));
  iso.dome({x, y, sea + 46}, 6.5f, rgb(0xC2503F));
  iso.glow(Iso::at(x, y, sea + 42), 46, tone::warmLight, 0.8);
}

// `seen` is the part that the canvas shows, from the scene's origin.
void paintBase(Canvas& canvas, Rect seen) {
  // From here on the painters use points from the scene's origin, whichever tile they are
  // painting.
  canvas.translate(-seen.x, -seen.y);
  std::vector<Point> coast = shore();
  paintSea(canvas, coast);
  paintLand(canvas, coast);
  Iso iso(&canvas);
  paintMeadows(iso, coast, canvas);
  paintQuays(iso);
  paintRoads(iso);
  paintWoods(iso, seen);
  paintLighthouse(iso);
  glow(canvas, {-420, -160}, 620, rgb(0xFFCF8A), 0.16);
}

}  // namespace

std::vector<GroundTile> baseGround() {
  constexpr int columns = 2, lines = 2;
  constexpr Size size{baseSize.width / columns, baseSize.height / lines};
  std::vector<GroundTile> tiles;
  for (int line = 0; line < lines; ++line)
    for (int column = 0; column < columns; ++column) {
      float left = column * size.width, top = line * size.height;
      tiles.push_back(
          {engine::painted("base/" + std::to_string(line) + std::to_string(column), size,
                           [=](Canvas& canvas) {
                             paintBase(canvas,
                                       {left - origin.x, top - origin.y, size.width, size.height});
                           }),
           {left, baseSize.height - top - size.height}});
    }
  return tiles;
}

const std::vector<BasePlot>& basePlots() {
  static const std::vector<BasePlot> plots = [] {
    std::vector<std::pair<float, BasePlot>> found;
    constexpr float middle = (rows - 1) / 2.0f;
    // Its distance of 0 keeps the command center first, as the nearest free plot is about 1.58
    // away. With the 44 free plots this makes 45 places.
    found.push_back({0, {onLand(middle * pitch, middle * pitch), 124}});
    for (int i = 0; i < rows; ++i)
      for (int j = 0; j < rows; ++j)
        if (lot(i, j) == Lot::Free)
          found.push_back({std::hypot(i - middle, j - middle), {onLand(i * pitch, j * pitch), 54}});
    // Many plots are equally far from the middle. A stable sort keeps those in grid order, so a
    // plot's index stays the same from run to run.
    std::stable_sort(found.begin(), found.end(),
                     [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<BasePlot> sorted;
    for (auto& [distance, plot] : found) sorted.push_back(plot);
    return sorted;
  }();
  return plots;
}

std::vector<MooredShip> mooredShips() {
  Art destroyerArt = art("ship/destroyer", [](Iso& iso) { destroyer(iso, rgb(0x6B8195)); });
  // passingShips() uses the same name with the same drawing; change both together.
  Art boatArt = art("ship/patrol", [](Iso& iso) { patrolBoat(iso, {-24, -9, 0}, shipGray); });
  return {{destroyerArt, onLand(400, quay + 34, sea), false},
          {destroyerArt, onLand(quay + 34, 400, sea), true},
          {boatArt, onLand(basin + 26, basin + 150, sea), true}};
}

const std::vector<CarrierBerth>& carrierBerths() {
  // A carrier starts 600 farther along the quay it will lie at, 44 off its edge. The last berth is
  // on the other arm, so its way runs along y and it is mirrored.
  constexpr float way = 600, fromQuay = 44, onQuay = 650;
  static const std::vector<CarrierBerth> berths = {
      {onLand(basin + 140, basin + fromQuay, sea), onLand(basin + 140 + way, basin + fromQuay, sea),
       false},
      {onLand(onQuay, quay + fromQuay, sea), onLand(onQuay + way, quay + fromQuay, sea), false},
      {onLand(quay + fromQuay, onQuay, sea), onLand(quay + fromQuay, onQuay + way, sea), true}};
  return berths;
}

Art mooredCarrier(int quality) {
  // The quality is part of the picture's name because it changes the hull's color.
  const Color color = mix(shipGray, qualityColors(quality).mid, 0.4);
  return art("ship/carrier" + std::to_string(quality),
             [=](Iso& iso) { carrier(iso, color, Bow::Far); });
}

std::vector<Course> passingShips() {
  // The second boat keeps another 60 away. Both cover 1200 along their axis, the first in 75
  // seconds, which is 16 per second, the second more slowly in 110.
  constexpr float off = quay + 165;  // from the quays
  constexpr float start = 130, end = 1330;
  Art boat = art("ship/patrol", [](Iso& iso) { patrolBoat(iso, {-24, -9, 0}, shipGray); });
  constexpr Point bow{23, -12};
  return {
      {boat, wake(130), bow, onLand(start, off, sea), onLand(end, off, sea), 75, false},
      {boat, wake(130), bow, onLand(off + 60, start, sea), onLand(off + 60, end, sea), 110, true}};
}

engine::PictureRef cloudShadow() {
  constexpr Size size{420, 220};
  return engine::painted("cloud-shadow", size, [=](Canvas& canvas) {
    Dice dice(9);
    for (int i = 0; i < 9; ++i) {
      // These ranges just fit the picture: 120 - 120 is 0 and 300 + 120 is 420 across, while the
      // flattened radius of 66 stays between 14 and 206 of the 220 in height.
      Point middle{dice(120, 300), dice(80, 140)};
      canvas.save();
      canvas.translate(middle.x, middle.y);
      canvas.scale(1, 0.55f);
      haze(canvas, {}, dice(90, 120), rgb(0x06182A), 0.12);
      canvas.restore();
    }
  });
}

}  // namespace look
