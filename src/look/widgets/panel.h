#pragma once
#include <functional>

#include "engine/box.h"
#include "look/texts.h"
#include "look/widgets/plate.h"

// Grounds for other nodes, for use within boxes.
namespace look {

using engine::BoxRef;
using engine::BoxStyle;
using engine::column;
using engine::NodeRef;
using engine::row;
using engine::stack;

// Columns on a painted ground that is as large as they are.
BoxRef panel(BoxStyle style, std::vector<NodeRef> children,
             picture::PanelKind kind = picture::PanelKind::Plain);
BoxRef inset(BoxStyle style, std::vector<NodeRef> children);

// Rows on one.
BoxRef listRow(std::vector<NodeRef> children, picture::RowKind kind = picture::RowKind::Normal,
               float height = measure::row);
BoxRef pill(std::vector<NodeRef> children, float height = 32);
BoxRef bottomBar(std::vector<NodeRef> children);  // the buttons at the lower edge of a screen

NodeRef sectionHead(std::string text);
// On a brass plate, below whom or what is presented. With a quality the letters have its color.
NodeRef honour(const std::string& name, int quality = 0);
// With a scene at its foot, as long as the window's lists and texts leave room for one. Where a
// page fills that room by itself, the node that does so is named pageFill.
NodeRef screenBackground();
inline constexpr auto pageFill = "pageFill";
NodeRef chart(double strength = 0.05);  // faint lines, for large panels

}  // namespace look
