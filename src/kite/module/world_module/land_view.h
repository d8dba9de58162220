#pragma once
#include <optional>
#include <vector>

#include "engine/box.h"
#include "look/shapes.h"

namespace kite {

struct LandMark {
  std::int32_t pos = 0;
  std::string icon = {};
  engine::Color color = look::palette::ice;
};
struct LandRoute {
  std::int32_t from = 0, to = 0;
  engine::Color color = look::palette::red;
  std::optional<double> covered = {};  // the share of it where the troop is shown
};

// Heads a list of places or marches: as much of the map, seen from above, as holds them all and the
// player's base, if he has one there.
engine::NodeRef landView(int sceneId, std::vector<LandMark> marks,
                         const std::vector<LandRoute>& routes = {});

}  // namespace kite
