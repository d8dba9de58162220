#pragma once
#include "kite/rule/activity/parts.h"

namespace kite::activity {

// One run of a light around a board, tick by tick. Cells count from 1. It begins behind the cell
// `from`.
class LightRun {
 public:
  LightRun(const Light& light, int cells, int stop, int from = 0)
      : _light(light), _cells(cells), _stop(stop), _cell(from) {}

  // A run to a cell that is not on the board is over from the start.
  bool isOver() const { return _isOver || _stop < 1 || _stop > _cells; }
  int cell() const { return _cell; }  // 0 before the first step

  void tick() {
    if (isOver() || (_waited += 10) < _wait) return;
    _waited = 0;
    _cell = _cell % _cells + 1;
    _lap += _cell == _cells;
    if (_lap >= _light.slowFromLap && (_light.zone == 0 || _cell >= _stop - _light.zone)) {
      _wait += _light.slowBy;
      ++_slowSteps;
    }
    _isOver = _slowSteps >= _light.testAfter && _cell == _stop;
  }

 private:
  Light _light;
  int _cells, _stop, _cell;
  int _lap = 1, _slowSteps = 0;
  int _wait = 10, _waited = 0;  // in tenths of a tick
  bool _isOver = false;
};

}  // namespace kite::activity
