#include <benchmark/benchmark.h>

#include "engine/stage.h"

using namespace engine;

// A busy screen: 5,000 nodes, 500 of them moving.
static void stepTree(benchmark::State& state) {
  Clock clock(Clock::Mode::Manual);
  Stage stage(clock, {640, 1136});
  for (int i = 0; i < 50; ++i) {
    auto page = make<Node>(Size{640, 100});
    for (int j = 0; j < 100; ++j) {
      auto row = make<Node>(Size{10, 10});
      if (j % 10 == 0) row->run(forever(sequence({moveBy(0.3, {0, 10}), moveBy(0.5, {0, -10})})));
      page->add(row);
    }
    stage.root().add(page);
  }
  for (auto _ : state) stage.frame(1.0 / 30);
}
BENCHMARK(stepTree)->Unit(benchmark::kMicrosecond);
