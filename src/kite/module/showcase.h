#pragma once
#include <functional>

#include "engine/box.h"
#include "look/widgets/button.h"

// Parts of the windows that present an officer or a ship in the light, with tabs below.
namespace kite {

// A picture with a word below it. A tap on either counts.
engine::NodeRef captioned(engine::NodeRef picture, const std::string& caption,
                          std::function<void()> tapped = {});
// The same of a small round button; `caption` is a text key.
engine::NodeRef sideButton(const std::string& icon, const std::string& caption,
                           std::function<void()> pressed,
                           look::ButtonKind kind = look::ButtonKind::Blue);
engine::NodeRef powerFigure(std::int64_t power);
engine::NodeRef brassIcon(const std::string& icon, float size = 26);

// What a tab shows, on a panel; `foot` stands at its lower edge.
engine::NodeRef showcasePage(std::vector<engine::NodeRef> lines, engine::NodeRef foot = nullptr);
engine::Ref<look::Button> mainButton(const std::string& key, std::function<void()> pressed,
                                     look::ButtonKind kind = look::ButtonKind::Yellow);
// An explanation in the middle of its line. It takes colour codes.
engine::NodeRef note(const std::string& text);

}  // namespace kite
