#pragma once
#include <functional>

#include <optional>
#include "engine/box.h"
#include "kite/kit/screen/module_cfg.h"

namespace kite {

// The dark backdrop behind a node, which keeps all touches from what lies below; windows and
// pop-ups have theirs already. A tap on it calls `clickHandler`. A second call replaces it.
enum class BackdropFade : std::uint8_t { Quick, FromStartPos };
void addUIShowEffect(engine::Box& node, std::function<void()> clickHandler = {},
                     BackdropFade fade = BackdropFade::Quick);

// Slides a screen in from the side that its row in the module table names.
void showEffect(engine::Node& root, OpenEffect effect);
// Covers a screen with two gates, which part upward and downward.
void openEffect(engine::Box& root);

// Lets nodes move into their places one after the other. Times are seconds.
struct Entrance {
  enum Horizontal : std::int8_t { Left = -1, NotSideways, Right };
  enum Vertical : std::int8_t { Down = -1, Level, Up };

  double delayTime = 0.05;  // from one node's start to the next
  double runTime = 0.2;
  Horizontal hdirection = NotSideways;
  Vertical vdirection = Level;
  float moveValue = 60;
  std::optional<engine::Ease> easing = {};
  bool visible = false;                    // before its turn
  std::optional<double> opacityTime = {};  // absent: as long as the move
  bool fadein = true;
};
void showObjListAction(const std::vector<engine::NodeRef>& objlist, const Entrance& params = {});

// A black flash over the whole screen.
void swichWithBackMask();

// Blocks all touches for that many seconds, through FullMaskManager.
void addMaskTouch(double duration);

}  // namespace kite
