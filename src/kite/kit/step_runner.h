#pragma once
#include <functional>
#include <vector>

#include "engine/node.h"

namespace kite {

// Plays a planned list of steps, one after the other. The plan comes from a pure function, so its
// rules can be tested without frames. The runner is an invisible node: add it to the screen, and
// it stops when the screen goes.
//
//   _runner->play(planMove(notice), [this](const MoveStep& step) { return show(step); }, done);
class StepRunner final : public engine::Node {
 public:
  // `perform` starts a step and returns how many seconds it takes; after 0 the next one follows at
  // once. A new list replaces the one that is playing. Both callbacks may call play() or cancel().
  template <class Step, class Perform>
  void play(std::vector<Step> steps, Perform perform, std::function<void()> done = {}) {
    const auto count = steps.size();
    start(
        count, [steps = std::move(steps), perform](std::size_t at) { return perform(steps[at]); },
        std::move(done));
  }
  void cancel();  // `done` is not called
  bool isPlaying() const { return bool(_playing); }

 protected:
  void cleaned() override { _playing.reset(); }

 private:
  struct Playing {
    std::size_t count = 0;
    std::function<double(std::size_t at)> perform;
    std::function<void()> done;
    std::size_t next = 0;
  };
  void start(std::size_t count, std::function<double(std::size_t)> perform,
             std::function<void()> done);
  void advance();

  std::shared_ptr<Playing> _playing;
};

}  // namespace kite
