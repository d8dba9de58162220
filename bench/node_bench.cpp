
/*
 * Times single frames of two scenes: a tree of which a tenth of the rows move, and a column in
 * which one text changes. Each scene is built once, before the timed loop, and every round then
 * runs one frame of a thirtieth of a second.
 */
#include "bars.h"
#include "engine/box.h"
#include "engine/stage.h"
#include "engine/text.h"

using namespace engine;

// A busy screen: 5,000 nodes, 500 of them moving.
static void stepTree(benchmark::State& state) {
  Clock clock(Clock::Mode::Manual);
  Stage stage(clock, {640, 1136});
  for (int i = 0; i < 50; ++i) {
    auto page = make<Node>(Size{640, 100});
    for (int j = 0; j < 100; ++j) {
      auto row = make<Node>(Size{10, 10});
      // Rows 0, 10, 20 and so on to 90 of a page move, ten in each of 50 pages. They go up and
      // down by the same 10 and never end, so the load stays the same however many rounds are run.
      if (j % 10 == 0) row->run(forever(sequence({moveBy(0.3, {0, 10}), moveBy(0.5, {0, -10})})));
      page->add(row);
    }
    stage.root().add(page);
  }
  for (auto _ : state) stage.frame(1.0 / 30);
}
BENCHMARK(stepTree)->Unit(benchmark::kMicrosecond);

// A clock ticks within a screen of 200 rows of boxes.
static void layOutScreen(benchmark::State& state) {
  Clock clock(Clock::Mode::Manual);
  Stage stage(clock, {640, 1136});
  auto ticking = make<Label>("00:00");
  std::vector<NodeRef> rows{ticking};
  for (int i = 0; i < 200; ++i)
    rows.push_back(row({.gap = 8}, {make<Node>(Size{80, 80}),
                                    grow(column({make<Label>("A name"), make<Label>("and more")})),
                                    make<Node>(Size{100, 40})}));
  stage.root().add(column({.gap = 4, .width = 640}, rows));
  for (int i = 0; auto _ : state) {
    // The number goes up each round, so the label never gets the text it already has.
    ticking->setText(std::to_string(++i));
    stage.frame(1.0 / 30);
  }
}
BENCHMARK(layOutScreen)->Unit(benchmark::kMicrosecond);
const Within steps("A step of 5,000 nodes, 500 actions", "stepTree", 1);
