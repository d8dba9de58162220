#pragma once
#include "engine/box.h"
#include "kite/kit/parts/dialog_parts.h"

// Small things that pages and small windows are made of. Texts may carry colour codes.
namespace kite {

using Nodes = std::vector<engine::NodeRef>;

engine::NodeRef richText(std::string_view text, engine::TextStyle style = look::quietText());
engine::NodeRef centred(std::string_view text, engine::TextStyle style);
engine::NodeRef note(std::string_view text);  // an explanation in the middle of its line
engine::NodeRef condition(std::string text, bool isMet);  // a line with a tick or a cross
engine::NodeRef brassIcon(const std::string& icon, float size = 26);
engine::NodeRef withDot(engine::NodeRef thing, bool waits);

// One below the other: the content of a page, and of a small window.
engine::NodeRef section(Nodes parts, float gap = 8);
engine::NodeRef sheet(Nodes parts);
// Lines of so many, equally wide. A single part takes the whole line.
engine::NodeRef inColumns(Nodes parts, std::size_t columns);

engine::NodeRef helpButton(std::string alertName, std::string key);
// Leads to a tab of another feature's window; nothing while there is no such window.
engine::NodeRef wayTo(std::string moduleName, int tab, const std::string& key,
                      std::function<void()> before = {});

}  // namespace kite
