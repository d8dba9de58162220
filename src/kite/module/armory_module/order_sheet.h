#pragma once
#include <functional>
#include <vector>

#include "engine/box.h"
#include "kite/message/records.h"
#include "kite/message/timer.h"
#include "kite/rule/need.h"

namespace kite {

// An order that the player may place now.
struct OrderSheet {
  std::int64_t cap = 1;          // pieces in one order
  std::vector<ItemCount> price;  // of a piece
  std::int64_t pieceTime = 0;    // seconds
  std::function<void(int amount, Pay pay)> order;
};
// How many, what they take, and the button that orders them. Begins with the most that the player
// can pay for.
engine::NodeRef orderSheet(OrderSheet sheet);

// Whether a queue takes one more order; if not, the player is told what he can do.
bool hasOrderPlace(std::int64_t orders);

// The orders of a queue, with their number and a way to more places.
void showQueue(engine::Box& content, TimerKind kind, const std::vector<ProduceUnit>& orders);

}  // namespace kite
