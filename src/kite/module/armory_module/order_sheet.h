#pragma once
#include <functional>

#include "engine/box.h"
#include "kite/rule/armory/armory.h"

namespace kite {

// An order that the player may place now.
struct OrderSheet {
  OrderTerms terms;
  const char* button = "armory_produce";  // text key
  int least = 1;                          // on the slider
  std::int64_t eventSpeed = 0;            // what an activity adds to the terms
  Pay whenShort = Pay::Items;     // items: the server refuses, and the player is shown a way out
  std::function<bool()> allowed;  // asked at each press, before anything else
  std::function<void(int amount, Pay pay)> send;
};
// How many, what they take, and the button that orders them. Begins with the most that the player
// can pay for.
engine::NodeRef orderSheet(OrderSheet sheet);

}  // namespace kite
