#pragma once
#include <functional>
#include <initializer_list>
#include <source_location>
#include <string>

#include "kite/message/records.h"
#include "kite/rule/build/timer.h"

// One way to show, hurry and cancel whatever takes time.
namespace kite {

enum class Offer : std::uint8_t { None, Free, Help, Items, Gold };

// How one kind of timer is hurried and canceled. What the server must know too is in TimerRule.
struct TimerActions {
  const char* finishText = "";  // text keys of the questions; this one takes the price
  const char* cancelText = "";
  int sale = 0;                                // number of the sale that makes it cheaper; 0: none
  int help = 0;                                // type of the corps' help; 0: none
  bool (*runs)(const Timer& timer) = nullptr;  // asked again when the player has said yes
  void (*finish)(const Timer& timer) = nullptr;
  void (*cancel)(const Timer& timer) = nullptr;
  void (*helped)(const Timer& timer) = nullptr;  // optional: the corps has been asked
};
// Stands in the source file of the manager that owns such timers:
//   const TimerRow ammoTimerRow{TimerKind::Ammo, {.finishText = "armory_buy_time", ...}};
struct TimerRow {
  TimerRow(TimerKind kind, TimerActions actions,
           std::source_location where = std::source_location::current());
};

Timer timerOf(const BuildingRecord& building);
Timer timerOf(TimerKind kind, const ProduceUnit& order);
// A timer that a window or a question has kept, with the help that has come since.
Timer withHelp(Timer timer);

// The first of these that the player can have now.
Offer offerFor(const Timer& timer, std::initializer_list<Offer> order);
// Acts on it: at once, in the window for items, or after a question, which is silenced by `asker`.
// Calls `done` when it has.
void hurry(const Timer& timer, Offer offer, std::string asker, std::function<void()> done = {});
void cancel(const Timer& timer, std::string asker);

// The price, and a sale if there is one, as the question before a timer is ended for gold.
std::string finishQuestion(const Timer& timer);

}  // namespace kite
