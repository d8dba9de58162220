#pragma once
#include <functional>
#include <initializer_list>
#include <string>

#include "kite/message/records.h"
#include "kite/rule/build/timer.h"

// One way to show, hurry and cancel whatever takes time.
namespace kite {

enum class Offer : std::uint8_t { None, Free, Help, Items, Gold };

Timer timerOf(const BuildingRecord& building);
Timer timerOf(TimerKind kind, const ProduceUnit& order);

// The first of these that the player can have now.
Offer offerFor(const Timer& timer, std::initializer_list<Offer> order);
// Acts on it: at once, in the window for items, or after a question, which is silenced by `asker`.
// Calls `done` when it has.
void hurry(const Timer& timer, Offer offer, std::string asker, std::function<void()> done = {});
void cancel(const Timer& timer, std::string asker);

// The price, and a sale if there is one, as the question before a timer is ended for gold.
std::string finishQuestion(const Timer& timer);

}  // namespace kite
