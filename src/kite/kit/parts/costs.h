#pragma once
#include <vector>

#include "engine/text.h"
#include "kite/kit/things.h"

namespace kite {

// "8.4M/420K" for rich texts: what is owned is green if it is enough, else red.
std::string costText(std::int64_t owned, std::int64_t needed);
// "(3/10)" in the same colours.
std::string progressText(std::int64_t value, std::int64_t goal);

// A tile for each need with what the player has of it. Made anew whenever that may have changed.
// A tap on an item that is short leads to where there is more; any other tells about the thing.
engine::NodeRef costStrip(const std::vector<Need>& needs);

// Gold and the five resources as they are now, for the head of a window.
engine::NodeRef resourceStrip();

// What happens wherever the player cannot pay: a screen that offers more (ITEM_SHORT), or a tip.
void doNotEnoughItem(std::int32_t itemId, std::int32_t code = 0);

}  // namespace kite
