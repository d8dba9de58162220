/*
 * Plays strings of one-character steps on a StepRunner and compares the log of what ran. Each step
 * returns the seconds to wait before the next, and a '.' in the log marks the end handler.
 */
#include "kite/kit/step_runner.h"

#include <gtest/gtest.h>

#include "client.h"

namespace kite {
namespace {

struct StepRunnerTest : testing::Test, Client {
  engine::Ref<StepRunner> runner = engine::make<StepRunner>();
  std::string log;

  // Digits are steps of so many seconds; "c" cancels and "r" removes the runner.
  void start(std::string_view steps) {
    stage.root().add(runner);
    const auto perform = [this](char step) {
      log += step;
      if (step == 'c') runner->cancel();
      // A new runner takes the member's place before the old one is removed, so the next start()
      // has one to add to the stage. The old one is removed in the middle of its own step.
      if (step == 'r') std::exchange(runner, engine::make<StepRunner>())->remove();
      // Letters take no time, so a step after "c" or "r" would follow at once if the runner went
      // on.
      return std::isdigit(step) ? step - '0' : 0;
    };
    runner->play(std::vector(steps.begin(), steps.end()), perform, [this] { log += '.'; });
  }
};

TEST_F(StepRunnerTest, WaitsForEachStepAndEndsOnce) {
  start("0120");
  // The 0 and the 1 run at once. The 2 follows after one second and the last 0 after two more, and
  // then the end is told once.
  EXPECT_EQ(log, "01");
  play(1.2);
  EXPECT_EQ(log, "012");
  play(5);
  EXPECT_EQ(log, "0120.");
  EXPECT_FALSE(runner->isPlaying());
}

TEST_F(StepRunnerTest, AStepMayCancelOrRemoveTheRunner) {
  for (const std::string played : {"1r", "1c"}) {
    log.clear();
    start(played + "0");
    play(2);
    // Neither the "0" nor the '.' may follow: a runner that was cancelled or removed doesn't call
    // its end handler.
    EXPECT_EQ(log, played);
  }
}

}  // namespace
}  // namespace kite
