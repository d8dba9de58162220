#pragma once
#include <functional>
#include <string_view>

#include "look/widgets/button.h"

// What most dialogs are made of besides their rows.
namespace kite {

// What a window or page is there for, at its foot. Two fit side by side.
engine::Ref<look::Button> wideButton(std::string_view textKey, std::function<void()> pressed,
                                     look::ButtonKind kind = look::ButtonKind::Yellow,
                                     float width = 260);
// The same in the middle of its own line.
engine::NodeRef dialogButton(std::string_view textKey, std::function<void()> pressed);
// As high as the content up to a limit; beyond that it scrolls.
engine::NodeRef scrollBeyond(float highest, engine::NodeRef content);

}  // namespace kite
