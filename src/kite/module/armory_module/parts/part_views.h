#pragma once
#include "kite/kit/parts/page_parts.h"
#include "kite/manager/armory/equip_manager.h"

// How weapon parts are drawn in all their windows.
namespace kite {

inline PartRef refTo(const ItemData& entry) { return {entry.pos, entry.itemId}; }
engine::NodeRef partIcon(const ItemData& part, float side = 100, std::function<void()> tapped = {});
engine::NodeRef partRow(const ItemData& part, engine::NodeRef button);
// A line for each property and for the score; with `next`, what they will become.
Nodes partLines(const ItemData& part, const std::optional<ItemData>& next = {});

}  // namespace kite
