#pragma once
#include <functional>
#include <string>

#include "look/widgets/button.h"

namespace kite {

// A press does `act`, unless `why` names what is in the way, by a text or its key. Then the button
// is gray, and a press tells the reason.
engine::Ref<look::Button> pressUnless(std::function<std::string()> why,
                                      engine::Ref<look::Button> button, std::function<void()> act);

}  // namespace kite
