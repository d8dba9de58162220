#pragma once
#include <functional>
#include <string_view>

#include "engine/node.h"

// What most dialogs are made of besides their rows.
namespace kite {

// The button that ends a dialog, in the middle of its own line.
engine::NodeRef dialogButton(std::string_view textKey, std::function<void()> pressed);
// As high as the content up to a limit; beyond that it scrolls.
engine::NodeRef scrollBeyond(float highest, engine::NodeRef content);

}  // namespace kite
