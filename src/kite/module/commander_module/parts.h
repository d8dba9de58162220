#pragma once
#include "engine/box.h"
#include "kite/module/showcase.h"
#include "look/widgets/button.h"

// Small things that all windows of the commander are made of. Texts may carry colour codes.
namespace kite::commander_parts {

using engine::NodeRef;
using Nodes = std::vector<NodeRef>;

NodeRef richText(std::string_view text, engine::TextStyle style = look::quietText());
NodeRef centred(std::string_view text, engine::TextStyle style);
NodeRef withDot(NodeRef thing, bool waits);
NodeRef condition(std::string text, bool isMet);  // a line with a tick or a cross

// Something in the light of a quality, and what lies over it.
NodeRef stage(int quality, engine::Size size, NodeRef shown, Nodes above = {});
// The same at the head of a small window, with a name below it.
NodeRef presented(int quality, NodeRef shown, const std::string& name);

// One below the other: the content of a page, and of a small window.
NodeRef section(Nodes parts, float gap = 8);
NodeRef sheet(Nodes parts);
// Lines of so many, equally wide. A single part takes the whole line.
NodeRef inColumns(Nodes parts, std::size_t columns);

// For the foot of a small window or of a page, where two stand side by side.
engine::Ref<look::Button> wideButton(const std::string& key, std::function<void()> pressed,
                                     look::ButtonKind kind = look::ButtonKind::Yellow,
                                     float width = 260);
NodeRef helpButton(std::string alertName, std::string key);
// Leads to a tab of another feature's window; nothing while there is no such window.
NodeRef wayTo(std::string moduleName, int tab, const std::string& key,
              std::function<void()> before = {});

}  // namespace kite::commander_parts
