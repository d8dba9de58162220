
/*
 * Compares the event bus with Boost.Signals2 on the same work: 100 listeners that each add one to
 * a counter, so one event adds 100. Connecting them stays outside the timed loops.
 */
#include <boost/signals2.hpp>

#include "bars.h"
#include "kite/core/disposable.h"
#include "kite/event/event_manager.h"

// One event to 100 listeners. The bus has to be at least three times as fast as Boost.Signals2.
namespace {

struct Hit {
  std::int64_t sum = 0;
};

void busDispatch(benchmark::State& state) {
  kite::EventManager events;
  // Declared after the manager, so the listeners are destroyed before it.
  std::array<kite::Disposable, 100> listeners;
  for (auto& listener : listeners) {
    events.addEventListener<Hit>(listener, [](Hit& hit) { ++hit.sum; });
  }
  Hit hit;
  for (auto _ : state) events.dispatchEvent(hit);
  // Uses the sum, or the compiler could drop the counting.
  benchmark::DoNotOptimize(hit.sum);
}

void signalsDispatch(benchmark::State& state) {
  boost::signals2::signal<void(Hit&)> signal;
  for (int i = 0; i < 100; ++i) signal.connect([](Hit& hit) { ++hit.sum; });
  Hit hit;
  for (auto _ : state) signal(hit);
  benchmark::DoNotOptimize(hit.sum);
}

BENCHMARK(busDispatch);
BENCHMARK(signalsDispatch);
const Faster events("An event to 100 listeners", "busDispatch", "Boost.Signals2", "signalsDispatch",
                    3);

}  // namespace
