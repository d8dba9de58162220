#pragma once
#include <vector>

#include "engine/text.h"
#include "kite/core/item_count.h"
#include "kite/kit/things.h"
#include "look/widgets/button.h"

namespace kite {

// "8.4M/420K" for rich texts: what is owned is green if it is enough, else red.
std::string costText(std::int64_t owned, std::int64_t needed);
// "(3/10)" in the same colors.
std::string progressText(std::int64_t value, std::int64_t goal);

// All nodes here that depend on what the player owns keep themselves up to date.

// A tile for each need with what the player has of it. A tap on an item that is short leads to
// where there is more; any other tells about the thing.
engine::NodeRef costStrip(const std::vector<Need>& needs);

// A price is the item's icon in its own color and the amount, red if the player has less.
void setPrice(look::Button& button, ItemCount price);  // as the button's second line
void clearPrice(look::Button& button);
engine::NodeRef priceTag(ItemCount price, float textSize = look::type::body);
// "You have ...", for every window that spends gold or tokens.
engine::NodeRef balance(std::vector<std::int32_t> itemIds);
// The amounts alone on a dark plate, for the corner of a picture.
engine::NodeRef purse(const std::vector<std::int32_t>& itemIds);

// Gold and the five resources, for the head of a window.
engine::NodeRef resourceStrip();

// What happens wherever the player cannot pay: a screen that offers more (ITEM_SHORT), or a tip.
void doNotEnoughItem(std::int32_t itemId, std::int32_t code = 0);
// Where the price is known, the player is also told how much is missing.
void doNotEnoughItem(ItemCount needed);
// Heads a window that offers more: the item, how much is missing, and how much there is.
engine::NodeRef shortage(ItemCount needed);
// An item's name within a sentence: "gold", but "Training Manual".
std::string nameInText(std::int32_t itemId);
// "1,200 iron, 300 oil": what is missing of these needs.
std::string missingText(const std::vector<Need>& needs);

}  // namespace kite
