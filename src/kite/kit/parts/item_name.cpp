/*
 * Makes the label below an item, small enough that its widest word fits on a line.
 */
#include "kite/kit/parts/item_name.h"

#include <sstream>

#include "look/texts.h"

namespace kite {

engine::Ref<engine::Label> itemName(const std::string& name, engine::TextStyle style) {
  float size = style.size;
  std::istringstream words(name);
  // The worst word decides: if they fit at 18, 13 and 16, all are written at 13.
  for (std::string word; words >> word;)
    size = std::min(size, look::fitted(word, style, style.width).size);
  style.size = size;
  style.lineGap = 0;
  style.align = engine::TextAlign::Centre;
  return engine::make<engine::Label>(name, style);
}

}  // namespace kite
