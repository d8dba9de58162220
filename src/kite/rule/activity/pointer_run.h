#pragma once
#include <algorithm>
#include <cmath>

namespace kite::activity {

// One spin of a wheel's pointer, in steps of which there are 30 a second. It ends six full turns
// beyond an angle. Angles are degrees clockwise from the right.
class PointerRun {
 public:
  PointerRun(double from, double to) : _angle(from) { aimAt(to); }

  void aimAt(double to) { _end = 6 * 360 + to; }
  bool isOver() const { return _isOver; }
  double angle() const { return _angle; }

  void step() {
    if (_isOver) return;
    const double next = _angle + _speed, braking = _end - 180;
    if (next > 180 && next < 1080) {
      _speed = 10 + next / 30;
    } else if (next > 1080 && next < braking) {
      _speed = std::max(72 - next / 30, 6.);
    } else if (next > braking) {
      _speed = std::max(_speed - 0.15 * next / braking, 1.);
      _isOver = next >= _end;
    }
    _angle = _isOver ? std::fmod(_end, 360) : next;
  }

 private:
  double _angle, _end = 0, _speed = 10;
  bool _isOver = false;
};

}  // namespace kite::activity
