#pragma once

namespace kite::EventName {

// Question: how many trades of the player are under way.
struct TRADES_UNDER_WAY {
  int count = 0;
};

}  // namespace kite::EventName
