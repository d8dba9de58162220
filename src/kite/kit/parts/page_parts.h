#pragma once
#include "engine/box.h"
#include "kite/kit/parts/dialog_parts.h"

// Small building blocks for pages and dialogs. Texts may carry color codes.
namespace kite {

using Nodes = std::vector<engine::NodeRef>;

engine::NodeRef richText(std::string_view text, engine::TextStyle style = look::quietText());
engine::NodeRef centred(std::string_view text, engine::TextStyle style);
engine::NodeRef note(std::string_view text);  // an explanation in the middle of its line
engine::NodeRef condition(std::string text, bool isMet);  // a line with a tick or a cross
engine::NodeRef brassIcon(const std::string& icon, float size = 26);
engine::NodeRef withDot(engine::NodeRef thing, bool waits);

// Stacks parts vertically, with the margins of a page or of a dialog.
engine::NodeRef section(Nodes parts, float gap = 8);
engine::NodeRef sheet(Nodes parts);
// Arranges parts in columns of equal width. A single part takes the whole line.
engine::NodeRef inColumns(Nodes parts, std::size_t columns);

engine::NodeRef helpButton(std::string alertName, std::string key);
// Leads to a tab of another feature's window; nothing while there is no such window.
engine::NodeRef wayTo(std::string moduleName, int tab, const std::string& key,
                      std::function<void()> before = {});

}  // namespace kite
