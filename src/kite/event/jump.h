#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/geometry.h"

namespace kite {

// Where a link, a task, a hint or an item leads. What is 0 or absent does not count.
struct Jump {
  // What it takes to get there.
  std::int32_t building = 0;  // one of this type stands
  std::int32_t level = 0;     // of the player
  bool corps = false;         // the player is in one
  // One of these: a scene, perhaps with a place in it; a guide; a screen by its number.
  int scene = 0;
  std::optional<engine::Point> place = {};
  int guide = 0;
  int module = 0;
  std::vector<std::pair<std::string, std::int64_t>> loadData = {};  // by field: {"index", 2}
};

namespace EventName {

// Question: who knows that something is missing says so with a tip and refuses.
struct JUMP_CHECK {
  const Jump& jump;
  bool refused = false;
};
struct JUMP_TO_SCENE {
  int id;
  std::optional<engine::Point> place = {};
};

}  // namespace EventName
}  // namespace kite
