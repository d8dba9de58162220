#include "kite/kit/step_runner.h"

namespace kite {

void StepRunner::start(std::size_t count, std::function<double(std::size_t)> perform,
                       std::function<void()> done) {
  cancel();
  _playing = std::make_shared<Playing>(Playing{count, std::move(perform), std::move(done)});
  advance();
}

void StepRunner::cancel() {
  _playing.reset();
  stopActions();
}

void StepRunner::advance() {
  // A step may remove the runner or replace the list, so both are held until it returns.
  const engine::NodeRef self = this;
  const auto playing = _playing;
  while (playing->next < playing->count) {
    const double seconds = playing->perform(playing->next++);
    if (_playing != playing) return;
    if (seconds > 0)
      return run(engine::sequence({engine::wait(seconds), engine::call([this] { advance(); })}));
  }
  _playing.reset();
  if (playing->done) playing->done();
}

}  // namespace kite
