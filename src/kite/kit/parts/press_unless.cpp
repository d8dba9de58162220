/*
 * Ties a button's press and its gray look to one condition, asked afresh at each press and polled
 * about every 0.1 seconds.
 */
#include "kite/kit/parts/press_unless.h"

#include "kite/kit/screen/tips_word_manager.h"

namespace kite {

using namespace engine;

Ref<look::Button> pressUnless(std::function<std::string()> why, Ref<look::Button> button,
                              std::function<void()> act) {
  button->onPress([why, act = std::move(act)] {
    const auto reason = why();
    reason.empty() ? act() : showTip(reason);
  });
  button->setGrayLook(!why().empty());
  const auto follow = [&button = *button, why = std::move(why)] {
    const bool isBlocked = !why().empty();
    // While the stage awaits a tap the look stays unchanged; a later round catches up.
    if (button.isGray() != isBlocked && !button.stage()->awaitsTap()) button.setGrayLook(isBlocked);
  };
  button->run(forever(sequence({call(follow), wait(0.1)})), "pressUnless");
  return button;
}

}  // namespace kite
