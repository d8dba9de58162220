/*
 * Checks how actions on a node spend time, move the node and survive changes made from inside
 * them. Each test puts a node on a screen, runs an action on it and lets time go by in frames
 * through pass(), then looks at a call counter or at the position. The counter usually stands at
 * the end of a sequence, so it tells in which frame the action before it ended.
 */
#include "engine/action.h"

#include <gtest/gtest.h>

#include "screen.h"

using namespace engine;

namespace {

struct Runner : Screen {
  NodeRef node = add({0, 0, 10, 10});
  int calls = 0;
  // The action keeps a pointer to this Runner, so the Runner has to outlive it and stay where it
  // is.
  Action count() {
    return call([this] { ++calls; });
  }
};

}  // namespace

TEST(Action, LastsAsLongAsItSays) {
  struct Case {
    const char* what;
    std::function<Action(Runner&)> action;
    double seconds;
  };
  const Case cases[] = {
      {"wait", [](Runner&) { return wait(2); }, 2},
      {"a fade to the opacity already there", [](Runner&) { return fadeTo(2, 255); }, 2},
      {"sequence", [](Runner&) { return sequence({wait(0.7), wait(0.8), wait(0.5)}); }, 2},
      {"together", [](Runner&) { return together({wait(0.5), wait(2), wait(1)}); }, 2},
      {"together in a sequence",
       [](Runner&) { return sequence({together({wait(0.5), wait(1)}), wait(1)}); }, 2},
      {"repeat", [](Runner&) { return repeat(4, sequence({wait(0.3), wait(0.2)})); }, 2},
      {"eased", [](Runner&) { return eased(sequence({wait(1), wait(1)}), Ease::Out, 3); }, 2},
      {"nothing", [](Runner&) { return sequence({}); }, 0},
      {"repeat never", [](Runner& r) { return repeat(0, r.count()); }, 0},
  };
  // One call follows the action and must come in the very frame in which its time is up. A frame
  // of 5 seconds covers the case that all of it fits into one.
  for (double frame : {1.0 / 30, 0.1, 0.25, 5.0})
    for (auto& each : cases) {
      SCOPED_TRACE(each.what);
      SCOPED_TRACE(frame);
      Runner runner;
      runner.node->run(sequence({each.action(runner), runner.count()}));
      // Two seconds in frames of 0.25 make 8 frames: 7 without a call, then one with it. The 1e-6
      // keeps a rounding error from adding a frame, and an action of no length still needs one.
      int frames = std::max(1, int(std::ceil(each.seconds / frame - 1e-6)));
      for (int i = 1; i < frames; ++i) runner.pass(frame);
      EXPECT_EQ(runner.calls, 0);
      runner.pass(frame);
      EXPECT_EQ(runner.calls, 1);
      EXPECT_FALSE(runner.node->running());
    }
}

// The calls fall due every 0.3 seconds, so frames of one second bring 3, 3 and 4 of them. If the
// time left over at the end of a frame were dropped, the tenth, at 3.0, would be missing.
TEST(Action, SurplusTimeGoesOnAlongAChain) {
  Runner runner;
  runner.node->run(forever(sequence({wait(0.3), runner.count()})));
  for (int i = 0; i < 3; ++i) runner.pass(1);
  EXPECT_EQ(runner.calls, 10);
}

// A loop whose round takes no time would never leave its first frame unless it stopped after one
// round.
TEST(Action, ForeverOfNoLengthHappensOnceAFrame) {
  Runner runner;
  runner.node->run(forever(runner.count()));
  runner.node->run(forever(sequence({})));
  runner.pass(0.1), runner.pass(0.1);
  EXPECT_EQ(runner.calls, 2);
}

TEST(Action, MovesArriveExactlyHoweverTheFramesFall) {
  struct Case {
    const char* what;
    Action action;
    Point half, end;
  };
  // The node starts at (10, 10) and travels 20 to the right. Halfway, Ease::In with 2 has done
  // 0.5² = 0.25 of that, so x is 15; Ease::Out has done 0.75, so x is 25. Eased as a whole, 0.75
  // of the sequence is the wait plus half of the move, hence 20.
  const Case cases[] = {
      {"to", moveTo(1, {30, 10}), {20, 10}, {30, 10}},
      {"by", moveBy(1, {20, 0}), {20, 10}, {30, 10}},
      {"two at once", together({moveBy(1, {20, 0}), moveBy(1, {0, 6})}), {20, 13}, {30, 16}},
      {"slow at first", eased(moveTo(1, {30, 10}), Ease::In, 2), {15, 10}, {30, 10}},
      {"fast at first", eased(moveTo(1, {30, 10}), Ease::Out, 2), {25, 10}, {30, 10}},
      {"back and off", eased(moveTo(1, {30, 10}), Ease::BackIn), {8.24605f, 10}, {30, 10}},
      {"eased as a whole",
       eased(sequence({wait(0.5), moveBy(0.5, {20, 0})}), Ease::Out, 2),
       {20, 10},
       {30, 10}},
      {"curve", bezierBy(1, {0, 10}, {20, 10}, {20, 0}), {20, 17.5}, {30, 10}},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    Runner runner;
    runner.node->setPosition(10, 10);
    runner.node->run(each.action);
    for (int i = 0; i < 5; ++i) runner.pass(0.1);
    EXPECT_NEAR(runner.node->position().x, each.half.x, 1e-3);
    EXPECT_NEAR(runner.node->position().y, each.half.y, 1e-3);
    // A frame far longer than the rest must end on the goal, not beyond it.
    runner.pass(3);
    EXPECT_NEAR(runner.node->position().x, each.end.x, 1e-4);
    EXPECT_NEAR(runner.node->position().y, each.end.y, 1e-4);
  }
}

TEST(Action, ACallMayDoAnythingToItsNodeAndWhatFollowsWaitsOrEnds) {
  struct Case {
    const char* what;
    std::function<void(Runner&)> change;
    int callsThen, callsWhenAddedAgain;
  };
  // A detached node keeps its chain, which goes on once the node is back, while a removed one has
  // lost it. Run anew, the chain's name belongs to the new sequence: its two calls count, and a
  // third would mean that the old one had gone on.
  const Case cases[] = {
      {"nothing", [](Runner&) {}, 1, 1},
      {"stop", [](Runner& r) { r.node->stopActions(); }, 0, 0},
      {"stop by name", [](Runner& r) { r.node->stop("chain"); }, 0, 0},
      {"remove", [](Runner& r) { r.node->remove(); }, 0, 0},
      {"remove all", [](Runner& r) { r.stage.root().removeChildren(); }, 0, 0},
      {"detach", [](Runner& r) { r.node->detach(); }, 0, 1},
      {"hide", [](Runner& r) { r.node->setVisible(false); }, 1, 1},
      {"run anew under its name",
       [](Runner& r) { r.node->run(sequence({r.count(), r.count()}), "chain"); }, 2, 2},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    Runner runner;
    auto change = call([&] { each.change(runner); });
    // The wait beside the change keeps the group busy with another member after the node has been
    // altered in the middle of it.
    runner.node->run(sequence({together({change, wait(0.0)}), runner.count()}), "chain");
    runner.pass(0.1), runner.pass(0.1);
    EXPECT_EQ(runner.calls, each.callsThen);
    runner.stage.root().add(runner.node);
    runner.pass(0.1);
    EXPECT_EQ(runner.calls, each.callsWhenAddedAgain);
  }
}

TEST(Action, ANodeWithoutOtherUsersMayRemoveItself) {
  Screen screen;
  int told = 0;
  auto node = make<Node>();
  node->run(
      sequence({change(0.2, 0, 100, [&](double value) { told = int(value); }), removeSelf()}));
  // The exchange leaves the stage as the only owner, so removeSelf gives up the last reference
  // while the node's own action is still running.
  screen.stage.root().add(std::exchange(node, nullptr));
  screen.pass(0.1);
  EXPECT_EQ(told, 50);
  screen.pass(0.1);
  EXPECT_EQ(told, 100);
  EXPECT_TRUE(screen.stage.root().children().empty());
}
