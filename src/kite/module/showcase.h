#pragma once
#include "kite/kit/parts/page_parts.h"

// Parts of the windows that present an officer, a unit or an item in a spotlight.
namespace kite {

// Puts `shown` in a spotlight of the quality's color, with further layers above it.
engine::BoxRef showcase(int quality, engine::Size size, engine::NodeRef shown, Nodes above = {});
// The size of one at the top of a window. On tall screens it takes half of the additional height.
engine::Size heroSize(float usualHeight);
// A smaller spotlight for the top of a dialog, with a name below it.
engine::NodeRef presented(int quality, engine::NodeRef shown, const std::string& name);

// A picture with a word below it. A tap on either counts.
engine::NodeRef captioned(engine::NodeRef picture, const std::string& caption,
                          std::function<void()> tapped = {});
engine::NodeRef captionedButton(const engine::Ref<look::Button>& button,
                                const std::string& caption);
// Over a map the word needs a plate to be read. `caption` is a text key.
engine::NodeRef buttonOverMap(const engine::Ref<look::Button>& button, const char* caption);
// A small round button with a word below it; `caption` is a text key.
engine::NodeRef sideButton(const std::string& icon, const std::string& caption,
                           std::function<void()> pressed,
                           look::ButtonKind kind = look::ButtonKind::Blue);
engine::NodeRef powerFigure(std::int64_t power);
// Holds a node in its middle, and scales it down where it is too large. Put it into grow().
engine::NodeRef fittedIn(engine::NodeRef content);
// A name in the middle, as large as the power at its side leaves room for.
engine::NodeRef nameAndPower(engine::NodeRef name, std::int64_t power);

// What a tab shows, on a panel; `foot` stands at its lower edge.
engine::NodeRef showcasePage(std::vector<engine::NodeRef> lines, engine::NodeRef foot = nullptr);

}  // namespace kite
