#pragma once
#include <cmath>

namespace kite::activity {

// One run of a reel, step by step: it speeds up, keeps its top speed for so many steps, brakes, and
// creeps on to the symbol on which it rests. Symbols count from 1.
class ReelRun {
 public:
  static constexpr double seconds = 1.0 / 30;  // of a step

  ReelRun(int symbols, int fastSteps, int from, int stop)
      : _symbols(symbols), _fastSteps(fastSteps), _from(from), _stop(stop) {}

  bool isOver() const { return _end > 0 && _way >= _end; }
  double position() const { return _from - 1 + _way / pitch; }  // in symbols, from the first

  void step() {
    constexpr double top = 20, creeping = 2;
    if (isOver()) return;
    _speed += _change;
    _way += _speed;
    if (_speed > top) {
      _speed = top + 0.1;
      if (_fast++ >= _fastSteps) _change = -1;
    } else if (_speed < creeping && _change < 0) {
      _speed = creeping;
      _change = 0;
      _end = restingPlace();
    }
    if (isOver()) _way = _end;
  }

 private:
  static constexpr double pitch = 95;

  // At least one symbol further on.
  double restingPlace() const {
    const double passed = std::floor(_way / pitch);
    const int now = int(std::fmod(_from - 1 + passed, _symbols)) + 1;
    return pitch * (passed + (_stop > now ? _stop - now : _symbols - now + _stop));
  }

  int _symbols, _fastSteps, _from, _stop;
  int _fast = 0;
  double _speed = 0, _change = 1, _way = 0, _end = 0;
};

}  // namespace kite::activity
