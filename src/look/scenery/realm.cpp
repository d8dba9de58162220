/*
 * Paints a stretch of sea in which each site raises an island, then scatters trees and mountains
 * over the dry ground. One height function serves both steps, so growth follows the coast that was
 * painted. The terrain must come first, both to lie beneath and because the canvas is shifted
 * afterwards.
 */
#include "look/scenery/realm.h"

#include <algorithm>
#include <cmath>

#include "look/scenery/props.h"
#include "look/scenery/terrain.h"

namespace look {
namespace {

constexpr Contour land[] = {
    {0, rgb(0xE2CE9B)}, {0.06f, rgb(0x8FB06C)}, {0.14f, rgb(0x6C9E62)}, {0.36f, rgb(0x5B8F5A)}};

// The squared distance, with the ground's slant taken out.
float apart(Point one, Point other) {
  const float x = one.x - other.x, y = (one.y - other.y) * 1.4f;
  return x * x + y * y;
}

// Far from the sites the ground stays near -0.3, below the sea. A site adds up to 0.6, fading to
// nothing at reach; a lone coast lies at about 0.45 of the reach.
float heightAt(const std::vector<Point>& sites, float reach, Point at) {
  float height = -0.3f;
  for (const Point site : sites) {
    const float near = std::max(0.0f, 1 - apart(site, at) / (reach * reach));
    height += 0.6f * near * near * near;
  }
  return height + std::sin(at.x * 0.031f + at.y * 0.02f) * 0.05f +
         std::cos(at.y * 0.047f - at.x * 0.019f) * 0.04f;
}

}  // namespace

engine::PictureRef realm(std::uint32_t seed, Rect area, std::vector<Point> sites, float reach) {
  const auto name = "realm/" + std::to_string(seed) + "/" + std::to_string(int(area.x));
  return engine::painted(name, {area.width, area.height}, [=](Canvas& canvas) {
    const auto height = [&](Point at) { return heightAt(sites, reach, at); };
    paintTerrain(canvas, area, seed, height, land);
    // From here on, points count in the same coordinates as the sites.
    canvas.translate(-area.x, -area.y);
    Iso iso(&canvas);
    Dice dice(seed * 7919 + 44);
    for (float y = area.y; y < area.y + area.height; y += 14) {
      for (float x = area.x; x < area.x + area.width; x += 18) {
        const Point foot{x + dice(0, 18), y + dice(0, 14)};
        // Clears about 0.35 of the reach around a site, some 92 points for 265.
        const auto isBeside = [&](Point site) { return apart(site, foot) < reach * reach / 8.3f; };
        if (height(foot) < 0.12f || std::ranges::any_of(sites, isBeside)) continue;
        if (dice() < 0.012f) {
          mountain(iso, foot, dice(0.4f, 0.6f));
        } else if (std::sin(foot.x * 0.03f) * std::cos(foot.y * 0.04f) > 0.15f) {
          tree(iso, foot, dice(0.4f, 0.65f), std::uint32_t(dice() * 16));
        }
      }
    }
  });
}

}  // namespace look
