/*
 * Paints an island of eight regions and tells where on it a region lies. A single table of
 * borders, in hundredths of the picture, shapes the land, and both the outlines and the places
 * come from it, so a changed border moves them together. The map is built up from the sea through
 * the shallows and the land to the marker of the current region. That region is left for last,
 * because its glow and thick edge spill over its neighbors.
 */
#include "look/festive/region_map.h"

#include <array>
#include <cmath>

#include "look/festive/shapes.h"

namespace look::festive {
namespace {

// A border between two regions: both ends on the coast and a bend between them, in hundredths of
// the picture's width and height.
struct Border {
  // left lies on the north west coast and right on the south east one; y counts downward.
  Point left, bend, right;
};
// One more border than there are regions: region r lies between borders r - 1 and r. Neighbors
// share the same three points and so meet without a gap.
constexpr std::array<Border, mapRegions + 1> borders{{{{8, 84}, {10, 90}, {14, 95}},
                                                      {{12, 66}, {20, 76}, {27, 84}},
                                                      {{24, 54}, {30, 66}, {40, 80}},
                                                      {{33, 44}, {44, 58}, {52, 73}},
                                                      {{45, 38}, {53, 50}, {64, 66}},
                                                      {{52, 26}, {63, 40}, {76, 52}},
                                                      {{60, 16}, {72, 27}, {87, 36}},
                                                      {{70, 8}, {80, 16}, {93, 21}},
                                                      {{82, 4}, {87, 6}, {91, 10}}}};

Point scaled(Point share, Size size) {
  return {share.x * size.width / 100, share.y * size.height / 100};
}

// A cape or a bay halfway along the coast.
Point coast(Point from, Point to, Point away, float reach) {
  // A positive reach pushes the middle away from the region's centre and makes a cape; a negative
  // one pulls it in for a bay. For region 1 the west middle (10, 75), the centre (15, 83) and
  // -0.08 give (10.4, 75.64).
  const Point middle = (from + to) * 0.5f;
  return middle + (middle - away) * reach;
}

std::vector<Point> outline(Size size, int region) {
  // Not clamped, so region must be from 1 to mapRegions.
  const Border &before = borders[std::size_t(region) - 1], &after = borders[std::size_t(region)];
  const Point centre = (before.bend + after.bend) * 0.5f;
  const float west = region % 2 == 0 ? 0.28f : -0.08f, east = region % 3 == 0 ? -0.06f : 0.24f;
  // Goes up the west coast, along the upper border, down the east coast and back along the lower
  // border. Another order would make the outline cross itself.
  std::vector<Point> points{
      before.left, coast(before.left, after.left, centre, west),   after.left,   after.bend,
      after.right, coast(before.right, after.right, centre, east), before.right, before.bend};
  // Scaling comes last, so capes and bays keep their share of the picture at any size.
  for (Point& point : points) point = scaled(point, size);
  return points;
}

struct Ground {
  Color top, foot, peak, tree;
};
Ground groundOf(bool isRestored, bool isCurrent) {
  const auto color = [](std::uint32_t rgb) { return Color::hex(rgb); };
  // Restored wins over current: a region that is both gets green ground, though paintRegion still
  // gives it the bright, thick edge.
  if (isRestored) return {color(0xB9E08A), color(0x4E9A52), color(0xF4F8EE), color(0x2C6B42)};
  if (isCurrent) return {color(0xFFE7A0), color(0xC98521), color(0xFFFBE8), color(0x8A5512)};
  return {color(0x54708C), color(0x2A4059), color(0x7E98B2), color(0x1E3147)};
}

// A few mountains with woods at their foot.
void paintTerrain(Canvas& canvas, Point centre, int region, const Ground& ground) {
  for (int hill = 0; hill < 4; ++hill) {
    // Mixed from the two numbers, so the same region gets the same hills at every painting. Region
    // 1 has 0.37, 0.90, 0.43 and 0.96.
    const float seed = float((region * 37 + hill * 53) % 100) / 100;
    // Hills go from the back to the front, 22 units apart. These distances don't grow with the
    // picture; what reaches past the land is cut off by the clip in paintRegion.
    const Point foot = centre + Point{(seed - 0.5f) * 120, (float(hill) - 1.6f) * 22};
    const float side = 15 + 13 * seed;
    const Point top{foot.x, foot.y - side * 1.3f};
    canvas.polygon({{foot.x - side, foot.y}, top, foot}, ground.peak);
    canvas.polygon({foot, top, {foot.x + side, foot.y}}, mix(ground.peak, ground.tree, 0.45));
    for (int tree = 0; tree < 4; ++tree) {
      // Three places to the right of the hill, the fourth tree standing 4 units in front of the
      // first.
      const Point root = foot + Point{side + 6 + 9 * float(tree % 3), 4 * float(tree % 2) + 3};
      canvas.polygon({{root.x - 5, root.y}, {root.x, root.y - 14}, {root.x + 5, root.y}},
                     ground.tree);
    }
  }
}

void paintRegion(Canvas& canvas, Size size, int region, const RegionMap& map) {
  const bool isCurrent = region == map.current;
  const Ground ground = groundOf(region <= map.restored, isCurrent);
  const auto land = outline(size, region);
  canvas.polygon(land, vertical(0, size.height, {ground.top, ground.foot}));
  canvas.save();
  canvas.clip(land);
  paintTerrain(canvas, regionPlace(size, region), region, ground);
  canvas.restore();
  // Drawn after the clip is lifted, which would otherwise cut away the outer half of the line.
  canvas.polygon(land, {},
                 {isCurrent ? Color::hex(0xFFF8D8) : palette::ink, isCurrent ? 4.f : 2.5f, true});
}

}  // namespace

Point regionPlace(Size size, int region) {
  // Clamped, so 0 gives the place of region 1 and 9 that of region 8.
  const auto at = std::size_t(std::clamp(region, 1, mapRegions));
  return scaled((borders[at - 1].bend + borders[at].bend) * 0.5f, size);
}

Point regionLabel(Size size, int region) {
  const Point place = regionPlace(size, region);
  // Regions 1 to 4 have their label to the lower right, 5 to 8 to the upper left. In 800 by 600,
  // region 1 lies at (120, 498) and its label at (456, 576).
  const float way = region <= mapRegions / 2 ? 1.f : -1.f;  // away from the nearer corner
  return {place.x + way * size.width * (region == 1 || region == mapRegions ? 0.42f : 0.33f),
          place.y + way * size.height * 0.13f};
}

engine::PictureRef regionMap(Size size, const RegionMap& map) {
  const auto name = "regionMap/" + std::to_string(map.restored) + "/" + std::to_string(map.current);
  // The painter keeps its own copies of size and map, so it doesn't depend on the caller's
  // objects.
  return engine::painted(name, size, [size, map](Canvas& canvas) {
    const Rect whole{0, 0, size.width, size.height};
    canvas.save();
    canvas.clip(cutCorners(whole, 14));
    canvas.rect(whole, vertical(0, size.height, {Color::hex(0x1B6C8E), Color::hex(0x0E3A5C)}));
    // The stripes run down to the left, so they must start as far out as width + height to reach
    // the lower right corner.
    for (float line = 40; line < size.width + size.height; line += 64)
      canvas.line({{line, 0}, {line - size.height, size.height}}, {palette::white.fade(0.05), 2});
    // Shallow water, from wide and faint to narrow and strong. The land painted later covers the
    // inner half, so 17 of the 34 units show off the coast.
    for (auto [width, strength] : {std::pair{34.f, 0.12}, {20.f, 0.2}, {10.f, 0.5}})
      for (int region = 1; region <= mapRegions; ++region)
        canvas.polygon(outline(size, region), {}, {Color::hex(0xD9F3EF, strength), width, true});
    for (int region = 1; region <= mapRegions; ++region)
      if (region != map.current) paintRegion(canvas, size, region, map);
    // With 0 the loop above has already painted every region and no marker follows.
    if (map.current > 0) {
      const Point place = regionPlace(size, map.current), label = regionLabel(size, map.current);
      // Before the region itself, so the light falls on the sea and the neighbors and not on its
      // own ground.
      glow(canvas, place, 120, Color::hex(0xFFC93F), 0.7);
      paintRegion(canvas, size, map.current, map);
      canvas.line({place, label}, {palette::brass1, 3, true});
      canvas.circle(place, 6, palette::brass1, {palette::abyss, 2});
    }
    // The brackets come after the clip is lifted, so the cut corners don't trim them.
    canvas.restore();
    brackets(canvas, whole, 14, 26);
  });
}

}  // namespace look::festive
