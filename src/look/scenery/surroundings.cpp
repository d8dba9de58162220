/*
 * Chooses what fills a plot without a building of its own: a landmark if one is listed near that
 * point, otherwise a small wood. Landmarks are either existing buildings, found by name, or yards
 * and ponds drawn here. The drawing functions keep their chance repeatable through fixed or given
 * seeds, so a plot looks the same each time.
 */
#include "look/scenery/surroundings.h"

#include <cmath>

#include "look/scenery/buildings.h"
#include "look/scenery/props.h"

namespace look {
namespace {

void grove(Iso& iso, std::uint32_t seed) {
  Dice dice(seed * 7919 + 11);
  // Here sum is x + y, the depth, and across is x - y, the way from left to right. Limiting across
  // to 72 minus the depth's size gives a diamond: one spot at either end and five in the middle
  // row.
  for (float sum = -72; sum <= 72; sum += 18) {  // from the back to the front
    for (float across = std::abs(sum) - 72; across <= 72 - std::abs(sum); across += 30) {
      const float x = (sum + across) / 2 + dice(-7, 7), y = (sum - across) / 2 + dice(-7, 7);
      // Leaves about a fifth of the spots empty, so the grid doesn't show.
      if (dice() >= 0.78f) continue;
      const float size = dice(0.9f, 1.5f);
      tree(iso, Iso::at(x, y), size, std::uint32_t(dice() * 16));
    }
  }
}

void pond(Iso& iso) {
  iso.ellipse(Iso::at(4, 4), 54, 26, rgb(0xE4D2A0));
  iso.ellipse(Iso::at(4, 4), 48, 22, vertical(-20, 28, {rgb(0x43A9B4), rgb(0x1B6C8E)}),
              {rgb(0xE6FFFF, 0.6), 1.5f});
  // Adding 3 each time makes the kinds 3, 6, 9, 12 and so on, whose remainders by 4 are 3, 2, 1,
  // 0. All four tree shapes thus turn up twice among the eight.
  std::uint32_t kind = 0;
  for (const auto& [x, y] : {std::pair{-42.f, -42.f},
                             {-18, -46},
                             {-46, -16},
                             {10, -46},
                             {-46, 14},
                             {42, -42},
                             {-42, 42},
                             {44, 44}})
    tree(iso, Iso::at(x, y), 1.2f, kind += 3);
}

void containerYard(Iso& iso) {
  constexpr Color colors[] = {rgb(0xC2503F), rgb(0x2F7FCB), rgb(0xDFAF4E), rgb(0x4D9455),
                              rgb(0x93A7B8)};
  pad(iso, 54, 0);
  Dice dice(23);
  for (float x = -44; x < 40; x += 31)
    for (float y = -44; y < 40; y += 18)
      for (int tier = 0, tiers = int(dice(0.6f, 3)); tier < tiers; ++tier)
        container(iso, {x, y, 5 + 11.f * float(tier), 27, 13, 11}, colors[int(dice(0, 4.99f))]);
}

void motorPool(Iso& iso) {
  pad(iso, 54, 0);
  for (float x = -44; x < 40; x += 31)
    for (float y = -40; y < 40; y += 22) parkedTank(iso, x, y, tone::army);
  streetLamp(iso, 48, 48);
}

}  // namespace

Art surroundings(Point plot) {
  struct Landmark {
    Point at;
    std::string_view name;
    void (*draw)(Iso&) = nullptr;  // none: it is a building
  };
  // Entries that share a name must share their drawing function as well, because the picture is
  // named after it.
  constexpr Landmark landmarks[] = {{{960, 990}, "power-plant"},
                                    {{1464, 612}, "refinery"},
                                    {{456, 738}, "hospital"},
                                    {{456, 486}, "radar"},
                                    {{834, 927}, "pond", pond},
                                    {{1464, 864}, "pond", pond},
                                    {{834, 423}, "containers", containerYard},
                                    {{1338, 423}, "containers", containerYard},
                                    {{1212, 864}, "motor-pool", motorPool},
                                    {{582, 549}, "motor-pool", motorPool}};
  for (const auto& [at, name, draw] : landmarks) {
    // A plot counts as the landmark's when it lies within 10 points, so the coordinates needn't
    // match exactly.
    if (std::hypot(at.x - plot.x, at.y - plot.y) > 10) continue;
    return draw ? art("surroundings/" + std::string(name), draw) : building(name, Grandeur::Middle);
  }
  // Folds the plots onto five groves, so that many plots share few pictures. The sum must not be
  // negative, as it becomes an unsigned number.
  const auto seed = std::uint32_t(plot.x + plot.y) % 5;
  return art("surroundings/grove" + std::to_string(seed), [seed](Iso& iso) { grove(iso, seed); });
}

}  // namespace look
