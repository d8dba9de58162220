#pragma once
#include <functional>
#include <initializer_list>
#include <vector>

#include "engine/geometry.h"
#include "engine/ref.h"

namespace engine {

class Node;

// Something a node does over time: node.run(sequence({wait(0.1), call(build)})). An action is a
// recipe: it can be run again, and by several nodes. Times are seconds. When an action ends in the
// middle of a frame, the next one of its sequence gets the rest of that frame, so a sequence takes
// exactly the sum of its times.
class Action {
 public:
  struct Now {
    Node& node;
    const bool& stopped;
    bool over() const;  // the node left the tree or the action was stopped, perhaps by its own call
  };
  // The run of an action on one node.
  class Run : public Counted {
   public:
    // Advances by dt seconds. Returns the seconds left over once the run is done, or a negative
    // number while it is not.
    virtual double step(const Now& now, double dt) = 0;
  };
  using Starter = std::function<Ref<Run>()>;

  Action() = default;
  Action(double seconds, Starter starter) : _seconds(seconds), _start(std::move(starter)) {}
  Ref<Run> start() const { return _start ? _start() : nullptr; }
  double seconds() const { return _seconds; }  // infinite for `forever`
  explicit operator bool() const { return bool(_start); }

 private:
  double _seconds = 0;
  Starter _start;
};

// Order and time.
Action wait(double seconds);
Action call(std::function<void()> what);
Action sequence(std::vector<Action> steps);
Action together(std::vector<Action> parts);
Action repeat(int times, Action what);
Action forever(Action what);  // what takes no time happens once a frame

// Movement. The time comes first, then the target; with a time of 0 the node arrives at once.
Action moveTo(double seconds, Point to);
Action moveBy(double seconds, Point by);
Action scaleTo(double seconds, float to);
Action scaleTo(double seconds, float x, float y);
Action rotateBy(double seconds, float degrees);
Action rotateTo(double seconds, float degrees);
Action bezierBy(double seconds, Point control1, Point control2, Point by);
// Opacity from 0 to 255. A fade to the opacity already there still lasts its time.
Action fadeTo(double seconds, int opacity);
inline Action fadeIn(double seconds) { return fadeTo(seconds, 255); }
inline Action fadeOut(double seconds) { return fadeTo(seconds, 0); }
// Animates any other value: `told` gets it at every step, and the last one is exactly `to`.
Action change(double seconds, double from, double to, std::function<void(double)> told);

Action place(Point at);
Action show();
Action hide();
Action removeSelf();  // with clean-up

// Curves over the progress of one action, or of a whole sequence. BackIn dips back before it
// leaves.
enum class Ease { In, Out, BackIn };
Action eased(Action what, Ease ease, double rate = 2);

}  // namespace engine
