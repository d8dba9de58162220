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
  int wanted = 0;  // where the slider begins; 0: the most that can be paid
  std::function<void(int wanted)> chosen = {};  // the player has moved the slider
};
// How many, what they take, and the button that orders them.
engine::NodeRef orderSheet(OrderSheet sheet);

}  // namespace kite
