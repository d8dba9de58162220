#pragma once
#include <functional>
#include <string_view>

#include "look/widgets/button.h"

// The buttons and scroll areas that most dialogs share.
namespace kite {

// The main button at the foot of a window or page. Two fit side by side.
engine::Ref<look::Button> wideButton(std::string_view textKey, std::function<void()> pressed,
                                     look::ButtonKind kind = look::ButtonKind::Yellow,
                                     float width = 260);
// A button centered on a line of its own.
engine::NodeRef dialogButton(std::string_view textKey, std::function<void()> pressed);
// A container as high as its content up to a limit, beyond which it scrolls.
engine::NodeRef scrollBeyond(float highest, engine::NodeRef content);

}  // namespace kite
