/*
 * Makes dialog buttons from a text key, and wraps content in a scroll view whose wanted height has
 * a ceiling.
 */
#include "kite/kit/parts/dialog_parts.h"

#include "engine/box.h"
#include "engine/scroll.h"
#include "kite/kit/text/lang.h"

namespace kite {

using namespace engine;

namespace {

class Limited final : public Scroll {
 public:
  Limited(float highest, NodeRef shown)
      : Scroll(std::move(shown), {.bounce = false}), _highest(highest) {}
  Size wantedSize(float widest) override {
    // Takes the height the content wants at this width, cut off at the limit: with 400, content of
    // 250 gets 250, and content of 900 gets 400 and scrolls. The wanted width is 0, so the width
    // has to come from the layout around it.
    return {0, std::min(content().wantedSize(widest).height, _highest)};
  }

 private:
  const float _highest;
};

}  // namespace

Ref<look::Button> wideButton(std::string_view textKey, std::function<void()> pressed,
                             look::ButtonKind kind, float width) {
  return look::button(getLang(textKey), std::move(pressed),
                      {.kind = kind, .height = look::measure::largeButton, .width = width});
}

NodeRef dialogButton(std::string_view textKey, std::function<void()> pressed) {
  return row({wideButton(textKey, std::move(pressed))});
}

NodeRef scrollBeyond(float highest, NodeRef content) {
  // Shadows and outlines reach beyond what casts them, and the view cuts them off.
  return make<Limited>(highest,
                       column({.padding = 4, .across = Align::Fill}, {std::move(content)}));
}

}  // namespace kite
