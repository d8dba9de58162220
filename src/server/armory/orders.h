#pragma once
#include <source_location>

#include "kite/core/fields.h"
#include "kite/core/item_count.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/build/timer.h"
#include "server/player.h"

// Everything that takes time: steps of buildings, research, and what factories make one after the
// other. All of it starts, is hurried, canceled and ended here; a feature says in a row what
// differs for its kind.
namespace server {

struct Order {
  std::int32_t kind = 0;   // TimerKind
  std::int32_t place = 0;  // the building that it keeps busy
  std::int32_t index = 0;  // its number among all of the player's
  std::int32_t product = 0;
  std::int64_t amount = 1;
  std::int64_t total = 0;  // seconds
  kite::Countdown left;    // since when, by the world's time; none while it waits for its turn
  std::vector<kite::ItemCount> paid = {};
  bool helped = false;  // the corps has been asked to help with it
  std::vector<RoleId> helpers = {};
  bool isAutomatic = false;  // automatic building has begun it
  bool waits() const { return left.sent == 0; }
  double endsAt() const { return left.at + double(left.sent); }
  kite::Countdown timeLeft(const World& world) const;  // for the client
};

struct Orders {
  std::vector<Order> all;
  std::int32_t last = 0;
};

// Begun: the order was placed. Resumed: it waited, and its turn has come.
enum class Change { Begun, Resumed, Finished, Cancelled, Shortened };
inline bool hasEnded(Change change) {
  return change == Change::Finished || change == Change::Cancelled;
}

struct OrderKind {
  void (*finished)(Player& p, const Order& order);                // hands over what was made
  void (*changed)(Player& p, const Order& order, Change change);  // tells the client
};
void orderKind(kite::TimerKind kind, OrderKind rules,
               std::source_location where = std::source_location::current());

// Starts it, or puts it behind the others of its place.
const Order& begin(Player& p, Order order);
int ordersOf(Player& p, kite::TimerKind kind, std::int32_t place);
// Refuses when there is no such order.
Order& orderAt(Player& p, kite::TimerKind kind, std::int32_t place, std::int32_t index = 0);

void shorten(Player& p, Order& order, std::int64_t seconds);
// Ends it at once, for gold beyond the free time.
void finishNow(Player& p, Order& order, std::int64_t freeSeconds = 0);
void cancel(Player& p, const Order& order);  // units and a part of the other costs come back

// An order of so many pieces in a building's queue, paid for.
const Order& produce(Player& p, kite::TimerKind kind, std::int32_t place, kite::ItemCount wanted,
                     const kite::OrderTerms& terms, kite::Pay how = kite::Pay::Items);
// Orders as the client's queues hold them after their latest change.
kite::ProduceUnit unitOf(const World& world, const Order& order, Change latest = Change::Begun);
std::vector<kite::ProduceUnit> unitsOf(Player& p, kite::TimerKind kind);

}  // namespace server
