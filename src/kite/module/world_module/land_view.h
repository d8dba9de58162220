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

// Heads a list of places or marches: a view from above of the part of the map that holds them all,
// and the player's base if it is on that map.
engine::NodeRef landView(int sceneId, std::vector<LandMark> marks,
                         const std::vector<LandRoute>& routes = {});

}  // namespace kite
