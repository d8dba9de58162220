/*
 * Runs the production queues. Orders of one kind at one place form a queue in the sequence they
 * were begun: the first runs against a timer, the others wait. produce() checks and charges,
 * begin() queues, and remove() ends an order, be it by timer, speed-up, gold or cancelling, and
 * starts the next. What happens to the goods and what the client hears comes from the callbacks
 * registered with orderKind().
 */
#include "server/armory/orders.h"

#include <algorithm>

#include "kite/core/clashes.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/refit.h"
#include "kite/rule/need.h"
#include "kite/rule/rates.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/deeds.h"
#include "server/pay.h"

namespace server {
namespace {

constexpr auto deadline = "order";
constexpr std::int64_t refundRate = 8000;  // of 10000

// A static inside the function is built on first use, so features in other source files can
// register at start-up in whatever order they are initialized.
std::map<std::int32_t, OrderKind>& kinds() {
  static std::map<std::int32_t, OrderKind> kinds;
  return kinds;
}

void tell(Player& p, const Order& order, Change change) {
  kinds().at(order.kind).changed(p, order, change);
}

void await(Player& p, const Order& order) {
  p.later(order.endsAt() - p.world.now, deadline, order.index);
}

// An order with a duration of 0 runs for one second and ends through the timer like the others.
void start(Player& p, Order& order) {
  order.total = std::max<std::int64_t>(order.total, 1);
  order.left = {order.total, p.world.now};
  await(p, order);
}

void remove(Player& p, const Order& ended, Change why) {
  // A copy, because `ended` may refer into the vector that is erased from next, and the callbacks
  // still need the order.
  const Order order = ended;
  auto& all = p.get<Orders>().all;
  std::erase_if(all, [&](auto& other) { return other.index == order.index; });
  p.cancel(deadline, order.index);
  if (why == Change::Finished) {
    did(p, Deed::OrderDone, 1, order.kind);
    kinds().at(order.kind).finished(p, order);
  }
  tell(p, order, why);
  const auto next = std::find_if(all.begin(), all.end(), [&](auto& other) {
    return other.kind == order.kind && other.place == order.place;
  });
  // After a waiting order is cancelled, this finds the one that runs, which must go on
  // undisturbed.
  if (next == all.end() || !next->waits()) return;
  start(p, *next);
  tell(p, *next, Change::Resumed);
}

}  // namespace

// Rounds up, so 0.2 seconds left show as 1.
Countdown Order::timeLeft(const World& world) const {
  return {waits() ? 0 : std::int64_t(std::ceil(std::max(0.0, endsAt() - world.now)))};
}

void orderKind(TimerKind kind, OrderKind rules, std::source_location where) {
  claimName("order " + std::to_string(int(kind)), placeText(where));
  kinds()[std::int32_t(kind)] = rules;
}

int ordersOf(Player& p, TimerKind kind, std::int32_t place) {
  const auto& all = p.read<Orders>().all;
  return int(std::count_if(all.begin(), all.end(), [&](auto& order) {
    return order.kind == std::int32_t(kind) && order.place == place;
  }));
}

// The queue is counted before the order joins it, since only an empty one lets it start at once.
// Indexes begin at 1, which leaves 0 free for orderAt(). The returned reference points into a
// vector and holds only until orders are added or removed.
const Order& begin(Player& p, Order order) {
  const bool first = ordersOf(p, TimerKind(order.kind), order.place) == 0;
  auto& orders = p.get<Orders>();
  order.index = ++orders.last;
  did(p, Deed::OrderBegun, 1, order.kind);
  Order& added = orders.all.emplace_back(std::move(order));
  if (first) start(p, added);
  tell(p, added, Change::Begun);
  return added;
}

// An index of 0 stands for the first order at the place, the one that runs.
Order& orderAt(Player& p, TimerKind kind, std::int32_t place, std::int32_t index) {
  for (auto& order : p.get<Orders>().all) {
    const bool named = index == 0 || order.index == index;
    if (order.kind == std::int32_t(kind) && order.place == place && named) return order;
  }
  refuse(Code::NothingRuns);
}

// Moves the start back and leaves `total` alone: of 90 seconds left, 60 leave 30, while 90 or more
// finish the order. After remove() the reference must not be used.
void shorten(Player& p, Order& order, std::int64_t seconds) {
  if (order.waits()) refuse(Code::NothingRuns);
  if (order.endsAt() - p.world.now <= double(seconds)) return remove(p, order, Change::Finished);
  order.left.sent -= seconds;
  await(p, order);
  tell(p, order, Change::Shortened);
}

void finishNow(Player& p, Order& order, std::int64_t freeSeconds) {
  if (order.waits()) refuse(Code::NothingRuns);
  if (freeSeconds > 0) freeSeconds += lateTaps;
  const auto kind = TimerKind(order.kind);
  const auto gold = finishPrice(kind, order.endsAt() - p.world.now, double(freeSeconds));
  take(p, GameDef::ITEM_GOLD, rollSalePrice(p.world, kind, gold));
  remove(p, order, Change::Finished);
}

// Units in `paid` come back in full. Of 7 other items 6 come back (from 5.6), and of 1 the 1.
void cancel(Player& p, const Order& order) {
  auto back = order.paid;
  // Units that were to be refitted come home. The rest is rounded up, or nothing would come back of
  // a single thing.
  for (auto& [id, count] : back)
    if (!config<WuQiCfg>().find(id)) count = part(count, refundRate, Round::Up);
  giveBack(p, back);
  remove(p, order, Change::Cancelled);
}

ProduceUnit unitOf(const World& world, const Order& order, Change latest) {
  // The latest change is looked at first, because an order that was just removed still carries its
  // countdown.
  const auto status = hasEnded(latest) ? Finished : order.waits() ? Waiting : InProduction;
  return {.buildId = order.place,
          .index = order.index,
          .weaponId = order.product,
          .amount = order.amount,
          .status = status,
          .leftTime = order.timeLeft(world),
          .ttlTime = order.total};
}

std::vector<ProduceUnit> unitsOf(Player& p, TimerKind kind) {
  std::vector<ProduceUnit> units;
  for (const auto& order : p.read<Orders>().all)
    if (order.kind == std::int32_t(kind)) units.push_back(unitOf(p.world, order));
  return units;
}

const Order& produce(Player& p, TimerKind kind, std::int32_t place, ItemCount wanted,
                     const OrderTerms& terms, Pay how) {
  if (wanted.count < 1 || wanted.count > terms.cap) refuse(Code::Impossible);
  if (buildingLevel(p, place) == 0) refuse(Code::NotAllowed);
  // The running order takes a place too: with 3 places one runs, two wait and a fourth is refused.
  // The payment follows the checks, and what it returns is kept in `paid` for later refunds.
  const auto places = queuePlaces(kind, p.role);
  if (ordersOf(p, kind, place) >= places) refuse(Code::NoQueue);
  const auto costs =
      how == Pay::Items ? terms.costOf(wanted.count) : terms.costWithGold(wanted.count, ownerOf(p));
  return begin(p, {.kind = std::int32_t(kind),
                   .place = place,
                   .product = wanted.id,
                   .amount = wanted.count,
                   .total = terms.timeOf(wanted.count),
                   .paid = pay(p, costs)});
}

const Feature orders([] {
  due(deadline, [](Player& p, std::int64_t index) {
    auto& all = p.get<Orders>().all;
    const auto order =
        std::find_if(all.begin(), all.end(), [&](auto& each) { return each.index == index; });
    if (order != all.end()) remove(p, *order, Change::Finished);
  });
  // Speed-up items, on whatever runs.
  answer<CommonSpeedUpReq>([](Player& p, auto& m) {
    const auto* item = config<ShengChanJiaSuCfg>().find(m.itemId);
    const auto kind = TimerKind(m.type);
    if (!item || !kinds().contains(m.type) || !speedsUp(*item, kind)) refuse(Code::Impossible);
    // Only unit orders are picked by index; for other kinds it is the running one.
    auto& order = orderAt(p, kind, m.id, kind == TimerKind::Weapon ? m.index : 0);
    take(p, m.itemId, m.count);
    did(p, Deed::ItemUsed, m.count, m.itemId);
    did(p, Deed::SpedUp, item->speed / 60 * m.count, m.type);
    // Comes last, as it may finish the order and remove it.
    shorten(p, order, item->speed * m.count);
  });
});

}  // namespace server
