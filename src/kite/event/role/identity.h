#pragma once
#include <cstdint>

// Questions about how a player appears to others.
namespace kite::EventName {

// The city whose pub the player has joined.
struct SITTING_PUB {
  std::int32_t cityId = 0;
};

}  // namespace kite::EventName
