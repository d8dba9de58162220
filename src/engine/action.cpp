/*
 * Builds actions that change a node over time, and runs them. An Action is a plan with a length;
 * each start of it makes a Run, which keeps the progress. A run's step takes the time of the frame
 * and returns a negative number while it goes on, or else the time it had no use for. Sequences
 * and repeats hand that rest to what comes next, so no time is lost between parts. As a part may
 * stop the action or take the node off the stage, they ask for this before they go on.
 */
#include "engine/action.h"

#include <limits>

#include "engine/node.h"

namespace engine {
namespace {

// Sums of frame times that miss a length by less than this have reached it.
constexpr double rounding = 1e-9;

// Changes something gradually from its state at the first step.
template <class Begin>
class Tween : public Action::Run {
 public:
  Tween(double seconds, const Begin& begin) : _seconds(seconds), _begin(begin) {}

  double step(const Action::Now& now, double dt) override {
    // Read at the first step and not when the action is built: a move that follows another in a
    // sequence begins where that one ended.
    if (!_apply) _apply.emplace(_begin(now.node));
    _passed += dt;
    // Ten frames of 0.1 s add up to slightly less than 1, and would otherwise need an eleventh.
    bool done = _passed >= _seconds - rounding;
    (*_apply)(now.node, done ? 1 : _passed / _seconds);
    // Within the rounding the difference can be just below zero, which would mean that the tween
    // still runs.
    return done ? std::max(0.0, _passed - _seconds) : -1;
  }

 private:
  double _seconds, _passed = 0;
  Begin _begin;
  std::optional<std::invoke_result_t<const Begin&, Node&>> _apply;
};

// begin(node) reads where the node stands and gives apply(node, progress from 0 to 1).
template <class Begin>
Action tween(double seconds, Begin begin) {
  return Action(std::max(0.0, seconds),
                [=]() -> Ref<Action::Run> { return make<Tween<Begin>>(seconds, begin); });
}

// Does one thing and gives back the whole frame, since it takes no time.
template <class What>
class Instant : public Action::Run {
 public:
  explicit Instant(std::shared_ptr<What> what) : _what(std::move(what)) {}
  double step(const Action::Now& now, double dt) override {
    (*_what)(now.node);
    return dt;
  }

 private:
  // Shared by all runs of the action, so what the callable changes in itself stays for the next
  // round.
  std::shared_ptr<What> _what;
};

template <class What>
Action instant(What what) {
  return Action(0, [shared = std::make_shared<What>(std::move(what))]() -> Ref<Action::Run> {
    return make<Instant<What>>(shared);
  });
}

using Steps = std::shared_ptr<const std::vector<Action>>;

class Sequence : public Action::Run {
 public:
  explicit Sequence(Steps steps) : _steps(std::move(steps)) {}

  // With 0.2 s left of one step and a frame of 0.5 s, the next step gets 0.3 s in the same frame.
  // Each step is started only when its turn comes.
  double step(const Action::Now& now, double dt) override {
    while (_next < _steps->size()) {
      if (!_run) _run = (*_steps)[_next].start();
      double left = _run ? _run->step(now, dt) : dt;
      if (left < 0) return left;
      dt = left;
      _run = nullptr;
      // Asked only if more is to come; after the last step the sequence is simply done.
      if (++_next < _steps->size() && now.over()) return -1;
    }
    return dt;
  }

 private:
  Steps _steps;
  std::size_t _next = 0;
  Ref<Run> _run;
};

class Together : public Action::Run {
 public:
  // Starts all parts at once; those that give no run are left out.
  explicit Together(const Steps& parts) {
    for (auto& part : *parts)
      if (auto run = part.start()) _runs.push_back(std::move(run));
  }

  // Done when its longest part is, so the least rest counts: if two parts end in this frame with
  // 0.4 s and 0.1 s over, 0.1 s is handed on.
  double step(const Action::Now& now, double dt) override {
    double least = dt;
    for (auto& run : _runs) {
      if (!run) continue;
      if (now.over()) return -1;
      double left = run->step(now, dt);
      if (left < 0) continue;
      least = std::min(least, left);
      // Only emptied here and erased after the loop, which would otherwise lose its place.
      run = nullptr;
    }
    std::erase(_runs, nullptr);
    return _runs.empty() ? least : -1;
  }

 private:
  std::vector<Ref<Run>> _runs;
};

class Repeat : public Action::Run {
 public:
  static constexpr int endless = -1;
  Repeat(int times, const Action& what) : _times(times), _what(what) {}

  // Starts a new run for each round, so each reads afresh where the node stands. An endless repeat
  // of a mere call does it once a frame.
  double step(const Action::Now& now, double dt) override {
    while (_times != 0) {
      if (!_run) _run = _what.start();
      double left = _run ? _run->step(now, dt) : dt;
      if (left < 0) return left;
      _run = nullptr;
      if (_times != endless) --_times;
      if (_times != 0 && now.over()) return -1;
      // Rounds that take next to no time would never fill the frame.
      if (_times == endless && dt - left < 0.001) return -1;
      dt = left;
    }
    return dt;
  }

 private:
  int _times;
  Action _what;
  Ref<Run> _run;
};

// Gives 0 at 0 and 1 at 1 for a positive rate. With a rate of 2, In is at 0.25 after half the time
// and Out at 0.75.
double curve(Ease ease, double rate, double t) {
  switch (ease) {
    case Ease::In:
      return std::pow(t, rate);
    case Ease::Out:
      return 1 - std::pow(1 - t, rate);
    case Ease::BackIn:
      // Falls below zero first, to about -0.09 at half time, so the motion draws back before it
      // goes forward. The rate has no part in it.
      return t * t * (2.70158 * t - 1.70158);
  }
  return t;
}

// Lets the time of another action pass unevenly.
class Eased : public Action::Run {
 public:
  Eased(const Action& what, Ease ease, double rate)
      : _run(what.start()), _seconds(what.seconds()), _ease(ease), _rate(rate) {}

  // Turns the time passed into the time told to the inner run, which gets only the difference
  // since the last step. With In and a rate of 2, an action of 2 s has been told 0.5 s after one
  // second. At the end the true time is told, so that the rest comes out right.
  double step(const Action::Now& now, double dt) override {
    _passed += dt;
    double told = _passed < _seconds - rounding ? _seconds * curve(_ease, _rate, _passed / _seconds)
                                                : _passed;
    return _run->step(now, told - std::exchange(_told, told));
  }

 private:
  Ref<Run> _run;
  double _seconds, _passed = 0, _told = 0;
  Ease _ease;
  double _rate;
};

float between(float from, float to, double t) {
  // The sum may miss the goal by a rounding error, so the end is given exactly.
  return t == 1 ? to : from + (to - from) * float(t);
}
Point between(Point from, Point to, double t) {
  return {between(from.x, to.x, t), between(from.y, to.y, t)};
}

Point bezier(Point from, Point control1, Point control2, Point to, double t) {
  if (t == 1) return to;
  float p = float(t), q = 1 - p;
  return from * (q * q * q) + control1 * (3 * q * q * p) + control2 * (3 * q * p * p) +
         to * (p * p * p);
}

}  // namespace

bool Action::Now::over() const { return stopped || !node.stage(); }

Action wait(double seconds) {
  // Changes nothing; the tween is there for its count of the time.
  return tween(seconds, [](Node&) { return [](Node&, double) {}; });
}

Action call(std::function<void()> what) {
  return instant([what = std::move(what)](Node&) { what(); });
}

Action sequence(std::vector<Action> steps) {
  double seconds = 0;
  for (auto& step : steps) seconds += step.seconds();
  return Action(seconds, [steps = std::make_shared<const std::vector<Action>>(std::move(steps))] {
    return Ref<Action::Run>(new Sequence(steps));
  });
}

Action together(std::vector<Action> parts) {
  double seconds = 0;
  // As long as the longest part.
  for (auto& part : parts) seconds = std::max(seconds, part.seconds());
  return Action(seconds, [parts = std::make_shared<const std::vector<Action>>(std::move(parts))] {
    return Ref<Action::Run>(new Together(parts));
  });
}

Action repeat(int times, Action what) {
  // A negative count means none; -1 would otherwise repeat endlessly.
  times = std::max(times, 0);
  return Action(times * what.seconds(), [=] { return Ref<Action::Run>(new Repeat(times, what)); });
}

Action forever(Action what) {
  return Action(std::numeric_limits<double>::infinity(),
                [=] { return Ref<Action::Run>(new Repeat(Repeat::endless, what)); });
}

Action moveTo(double seconds, Point to) {
  return tween(seconds, [=](Node& start) {
    // Sets the place outright at each step, so whatever else moves the node meanwhile is
    // overruled.
    return [=, from = start.position()](Node& node, double t) {
      node.setPosition(between(from, to, t));
    };
  });
}

// Adds to where the node is, so that two of them, or a new place meanwhile, go together.
Action moveBy(double seconds, Point by) {
  return tween(seconds, [=](Node&) {
    return [=, done = Point{}](Node& node, double t) mutable {
      Point now = by * float(t);
      // Adds only what is new since the last step: for a way of 100, a quarter and then half of
      // the time add 25 each.
      node.setPosition(node.position() + now - done);
      done = now;
    };
  });
}

Action scaleTo(double seconds, float to) { return scaleTo(seconds, to, to); }

Action scaleTo(double seconds, float x, float y) {
  return tween(seconds, [=](Node& start) {
    return [=, from = start.scale()](Node& node, double t) {
      Point now = between(from, {x, y}, t);
      node.setScale(now.x, now.y);
    };
  });
}

Action rotateBy(double seconds, float degrees) {
  return tween(seconds, [=](Node&) {
    return [=, done = 0.0f](Node& node, double t) mutable {
      float now = degrees * float(t);
      // Endless turns would lose their fractions.
      node.setRotation(std::fmod(node.rotation() + now - done, 360.0f));
      done = now;
    };
  });
}

Action rotateTo(double seconds, float degrees) {
  return tween(seconds, [=](Node& start) {
    return [=, from = start.rotation()](Node& node, double t) {
      // Goes through the numbers and not the shorter way round: from 350 to 10 it turns back by
      // 340.
      node.setRotation(between(from, degrees, t));
    };
  });
}

Action bezierBy(double seconds, Point control1, Point control2, Point by) {
  return tween(seconds, [=](Node& start) {
    return [=, from = start.position()](Node& node, double t) {
      // The control points and the end count from where the node stood at the start.
      node.setPosition(from + bezier({}, control1, control2, by, t));
    };
  });
}

Action fadeTo(double seconds, int opacity) {
  return tween(seconds, [=](Node& start) {
    return [=, from = start.opacity()](Node& node, double t) {
      // Rounded to whole steps: halfway from 255 to 0 gives 128.
      node.setOpacity(int(std::lround(between(float(from), float(opacity), t))));
    };
  });
}

Action change(double seconds, double from, double to, std::function<void(double)> told) {
  return tween(seconds, [=](Node&) {
    return [=](Node&, double t) { told(t == 1 ? to : from + (to - from) * t); };
  });
}

Action place(Point at) {
  return instant([=](Node& node) { node.setPosition(at); });
}
Action show() {
  return instant([](Node& node) { node.setVisible(true); });
}
Action hide() {
  return instant([](Node& node) { node.setVisible(false); });
}
Action removeSelf() {
  return instant([](Node& node) { node.remove(); });
}

Action eased(Action what, Ease ease, double rate) {
  double seconds = what.seconds();
  // The curve divides by the length, so actions that take no time or never end stay as they are.
  if (seconds <= 0 || std::isinf(seconds)) return what;
  return Action(seconds, [=] { return Ref<Action::Run>(new Eased(what, ease, rate)); });
}

}  // namespace engine
