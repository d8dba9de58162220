#pragma once
#include "kite/manager/world/scene_manager.h"
#include "look/scenery/base.h"

namespace kite {

// Leaves only the icons of windows.cpp on the main screen, whatever features there are by now.
void fillMainScreen();

// A base for tests: twelve buildings, or as many as asked for.
inline std::vector<SceneBuilding> town(std::size_t count = 12) {
  struct Row {
    const char *kind, *name;
    int level;
  };
  constexpr Row rows[] = {{"command", "Command Center", 12},
                          {"research", "Research Lab", 11},
                          {"academy", "Academy", 8},
                          {"radar", "Radar Station", 9},
                          {"tank-factory", "Tank Factory", 10},
                          {"missile-plant", "Missile Plant", 10},
                          {"shipyard", "Shipyard", 11},
                          {"refinery", "Refinery", 11},
                          {"air-base", "Air Base", 9},
                          {"warehouse", "Warehouse", 8},
                          {"barracks", "Barracks", 10},
                          {"power-plant", "Power Plant", 9}};
  std::vector<SceneBuilding> all;
  while (all.size() < count) {
    const auto index = all.size();
    const Row& row = rows[index < std::size(rows) ? index : 1 + index % (std::size(rows) - 1)];
    all.push_back({.id = std::int32_t(101 + index),
                   .at = look::basePlots()[index].at,
                   .kind = row.kind,
                   .level = row.level,
                   .name = row.name,
                   .raisable = index < 2});
  }
  all[6].leftTime.sent = 2538, all[6].totalTime = 4000;
  return all;
}

}  // namespace kite
