/*
 * Fills a language text with parts split at "#", where a part "b" or "i" is a marker that tells
 * how to read the next one.
 */
#include "kite/manager/corps/news_text.h"

#include "kite/kit/names.h"
#include "kite/kit/text/typed_text.h"

namespace kite {

std::string fillTemplate(const std::string& key, const std::string& parts) {
  std::vector<TextPart> filled;
  std::string marker;
  for (const auto& part : getStringSplit(parts, "#")) {
    // For "i#5 3" the number stops at the space and gives item 5, and the rest gives " X3" after
    // its name. Plain parts ignore the id.
    const auto id = std::int32_t(std::atoll(part.c_str()));
    if (marker == "b")
      filled.emplace_back(nameOf(id, part));
    else if (marker == "i")
      filled.emplace_back(itemThing(id).name + " X" + part.substr(part.find(' ') + 1));
    else if (part != "b" && part != "i")
      filled.emplace_back(part);
    marker = part;
  }
  return formatText(getLang(key), std::span<const TextPart>(filled));
}

}  // namespace kite
