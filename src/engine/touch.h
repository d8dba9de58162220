#pragma once
#include <functional>

#include "engine/geometry.h"
#include "engine/thumb.h"

namespace engine {

class Node;

// One finger, from its press to its release. All points are on the screen.
struct Touch {
  int finger = 0;
  Point start;   // where it went down
  Point before;  // where it was at the last report
  Point at;
  double time = 0;  // of the clock
  Point moved() const { return at - start; }
};

// What a node does with touches inside it. Taking, swallowing and capturing are separate facts:
// who takes a touch hears of its moves and its end; who swallows it keeps it from everything
// below; who captures hears of every press on the screen first and keeps it from nobody.
struct TouchListener {
  std::function<bool(const Touch&)> began;  // true takes the touch; absent takes it too
  std::function<void(const Touch&)> moved = {};
  std::function<void(const Touch&)> ended = {};
  std::function<void(const Touch&)> cancelled = {};  // the node went away, or the system took over
  bool swallow = true;
  bool capture = false;
  // A view that moves with the finger. It hears as well of touches that something within it
  // swallowed; once it moves it claims the touch (Stage::claim).
  bool drags = false;
};

// Taps sound by number; whoever owns the sounds puts its own player here.
inline constexpr int clickSound = 20003, noSound = 0;
inline std::function<void(int sound)> playClick = [](int) {};

// How a tap behaves. A finger that strays further than the limit on either axis will not tap any
// more, even if it comes back; exactly the limit still taps, unless the finger has slipped onto
// another button.
struct TapStyle {
  enum class Look { Shrink, Bright, None };
  float limit = dragBegins;  // also the least that counts
  Look look = Look::Shrink;
  int sound = clickSound;
  std::function<void(bool down)> pressed = {};  // a look of one's own, beside the chosen one
  bool through = false;  // let what lies below have the touch as well: rows in lists
  double holdSeconds = 0;
  std::function<void()> held = {};  // instead of the tap, after holdSeconds without straying
};

// The one place that turns touches into taps.
void onTap(Node& node, std::function<void()> tapped, TapStyle style = {});

}  // namespace engine
