/*
 * Paints the map's ground and overview and converts between tiles and points. height tells land
 * from sea for a seed, and both pictures sample it at absolute positions of the scene, so
 * neighbouring squares agree about the land. worldGround puts down the terrain first, then the
 * grid, then the growth over both. The scene's y grows downward, while worldPoint and worldTile
 * use one that grows upward.
 */
#include "look/scenery/world.h"

#include <algorithm>
#include <cmath>

#include "look/scenery/props.h"
#include "look/scenery/terrain.h"

namespace look {

namespace {

constexpr float tile = 96;  // its side, in units of the scene

// Above 0 is land. The long waves make continents, the short ones bays.
float height(std::uint32_t seed, float x, float y) {
  // The seed only shifts the waves, so it picks another part of the same pattern. The sum stays
  // between -1.16 and 1.4, and the 0.12 at its end favors land over sea.
  Dice dice(seed * 7919 + 13);
  x += dice(0, 9000), y += dice(0, 9000);
  return std::sin(x * 0.0041f + 1.3f) * std::cos(y * 0.0036f + 0.4f) * 0.62f +
         std::sin(x * 0.0092f + y * 0.006f + 2) * 0.3f +
         std::cos(y * 0.0113f - x * 0.004f + 0.7f) * 0.26f +
         std::sin(x * 0.021f + 3) * std::cos(y * 0.023f) * 0.1f + 0.12f;
}

constexpr Contour land[] = {{0, rgb(0xE2CE9B)},
                            {0.05f, rgb(0x8FB06C)},
                            {0.09f, rgb(0x6C9E62)},
                            {0.34f, rgb(0x5B8F5A)},
                            {0.52f, rgb(0x4F8253)}};

// Woods, and now and then a mountain. They keep to the borders of tiles, where nothing is built.
void paintGrowth(Canvas& canvas, std::uint32_t seed, Point corner) {
  struct Growth {
    Point foot;
    float size;
    int kind;  // below 0: a mountain
  };
  std::vector<Growth> growths;
  constexpr float grid = 12, margin = 70;
  // Undoes Iso::at for points at height 0: 86.4 across and 43.2 down is the ground point (96, 0).
  auto ground = [&](float across, float down) {
    return Point{(across / 0.9f + down / 0.45f) / 2, (down / 0.45f - across / 0.9f) / 2};
  };
  float left = corner.x - margin, right = corner.x + worldGroundSide + margin;
  float top = corner.y - margin, bottom = corner.y + worldGroundSide + margin;
  // On the ground x is smallest at the upper left corner and y at the upper right, so each bound
  // takes its own corner. The cells form a diamond around the picture, and the check of `foot`
  // drops what lies outside.
  int x0 = int(std::floor(ground(left, top).x / grid)),
      x1 = int(std::ceil(ground(right, bottom).x / grid));
  int y0 = int(std::floor(ground(right, top).y / grid)),
      y1 = int(std::ceil(ground(left, bottom).y / grid));
  for (int x = x0; x <= x1; ++x)
    for (int y = y0; y <= y1; ++y) {
      // The dice depend on seed and cell, not on the picture, so growth on a border comes out the
      // same in both squares. An added or moved throw changes the growth of the whole map.
      Dice dice = diceAt(seed, x, y);
      float px = (x + dice()) * grid, py = (y + dice()) * grid;
      Point foot = Iso::at(px, py);
      if (foot.x < left || foot.x > right || foot.y < top || foot.y > bottom) continue;
      // floor keeps this right below 0: 24 and -24 both give 0.25. As less than 0.3 is skipped,
      // the middle 57.6 of a tile's 96 stays bare.
      auto fromMiddle = [](float at) { return std::abs(at / tile - std::floor(at / tile) - 0.5f); };
      float aside = std::max(fromMiddle(px), fromMiddle(py));  // 0.5 on the border of a tile
      float level = height(seed, px, py);
      if (aside < 0.3f || level < 0.14f) continue;
      if (aside > 0.47f && level > 0.3f && dice() < 0.012f)
        growths.push_back({foot - corner, dice(0.5f, 0.8f), -1});
      else if (std::sin(px * 0.017f) * std::cos(py * 0.02f) > 0.2f && dice() < 0.45f)
        growths.push_back({foot - corner, dice(0.55f, 1), int(dice() * 16)});
    }
  // What stands lower on the picture is nearer and must be painted later.
  std::sort(growths.begin(), growths.end(),
            [](const Growth& a, const Growth& b) { return a.foot.y < b.foot.y; });
  Iso iso(&canvas);
  for (const Growth& g : growths)
    if (g.kind < 0)
      mountain(iso, g.foot, g.size);
    else
      tree(iso, g.foot, g.size, std::uint32_t(g.kind));
}

void paintGrid(Canvas& canvas, Point corner) {
  const Stroke faint{rgb(0xEAF5FF, 0.1), 1};
  // Lines of equal x rise to the left, lines of equal y to the right, by 1 in 2.
  float across = worldGroundSide, spacing = tile * 0.9f;  // between two lines along a level
  for (float way : {1.0f, -1.0f}) {
    // `level` counts from the origin of the scene, not of the picture, and `first` is a multiple
    // of the spacing, so lines run on into the next square.
    float start = corner.y - way * corner.x / 2,
          first = std::floor(std::min(start, start - way * across / 2) / spacing) * spacing;
    for (float level = first; level < first + across * 1.5f + 2 * spacing; level += spacing)
      canvas.line({{0, level - start}, {across, level - start + way * across / 2}}, faint);
  }
}

}  // namespace

Point worldPoint(double tileX, double tileY) {
  // The middle of tile (1, 0) is (144, 48) on the ground and becomes (86.4, -86.4). worldTile
  // turns that into 1.5 and 0.5, which floor brings back to (1, 0).
  Point p = Iso::at(float(tileX + 0.5) * tile, float(tileY + 0.5) * tile);
  return {p.x, -p.y};
}

Point worldTile(Point point) {
  float across = point.x / 0.9f, down = -point.y / 0.45f;
  return {std::floor((down + across) / 2 / tile), std::floor((down - across) / 2 / tile)};
}

engine::PictureRef worldGround(std::uint32_t seed, int column, int row) {
  std::string name =
      "world/" + std::to_string(seed) + "/" + std::to_string(column) + "/" + std::to_string(row);
  return engine::painted(name, {worldGroundSide, worldGroundSide}, [=](Canvas& canvas) {
    // Rows count upward: row 0 reaches from -worldGroundSide to 0 in the scene's y.
    Point corner{column * worldGroundSide, -(row + 1) * worldGroundSide};
    const auto heightAt = [seed](Point p) {
      float across = p.x / 0.9f, down = p.y / 0.45f;
      return height(seed, (across + down) / 2, (down - across) / 2);
    };
    paintTerrain(canvas, {corner.x, corner.y, worldGroundSide, worldGroundSide}, seed, heightAt,
                 land);
    paintGrid(canvas, corner);
    paintGrowth(canvas, seed, corner);
  });
}

engine::PictureRef worldOverview(std::uint32_t seed, Rect area, Size size) {
  // Only the widths set the scale: 50 tiles on 200 points make 4 points a tile.
  const float step = size.width / area.width;  // points a tile
  const Rect shown{area.x * step, area.y * step, size.width, size.height};
  std::string name = "world/overview/" + std::to_string(seed);
  // int drops the fraction, so the step goes in times 100 to keep two decimals: 4.25 becomes 425.
  for (const float part : {shown.x, shown.y, size.width, size.height, step * 100})
    name += "/" + std::to_string(int(part));
  return engine::painted(name, size, [=](Canvas& canvas) {
    const auto heightAt = [=](Point p) {
      return height(seed, p.x / step * tile, p.y / step * tile);
    };
    paintTerrain(canvas, shown, seed, heightAt, land);
  });
}

engine::PictureRef marchChevron() {
  return engine::painted("world/chevron", {14, 16}, [](Canvas& canvas) {
    canvas.polygon({{2, 2}, {8, 2}, {13, 8}, {8, 14}, {2, 14}, {7, 8}}, palette::white,
                   {palette::abyss.fade(0.5), 1});
  });
}

}  // namespace look
