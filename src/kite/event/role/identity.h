#pragma once
#include <cstdint>
#include <string>

#include "engine/node.h"

// Questions about how a player appears to others.
namespace kite::EventName {

// The city whose pub the player has joined.
struct SITTING_PUB {
  std::int32_t cityId = 0;
};
// The icon of a title that is worn as a pendant. `titleId` is 0 where the pendant is not in the
// table of portraits; it may then be a title of the corps shop.
struct PENDANT_TITLE {
  std::int32_t pendantId, titleId;
  std::string corpsTitleName;
  float side;
  engine::NodeRef icon = {};
};

}  // namespace kite::EventName
