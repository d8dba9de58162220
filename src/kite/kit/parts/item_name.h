#pragma once
#include "engine/text.h"

namespace kite {

// What stands below an item. The style's width limits its lines, which break between words only: it
// is written smaller where a word is too long.
engine::Ref<engine::Label> itemName(const std::string& name, engine::TextStyle style);

}  // namespace kite
