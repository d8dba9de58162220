/*
 * Finds editions by exact name. The settings hold just the name, so currentEdition searches anew
 * at each call.
 */
#include "kite/kit/edition.h"

#include <stdexcept>

namespace kite {

const EditionRow* findEdition(std::string_view name) {
  const auto* found = std::ranges::find(editions, name, &EditionRow::name);
  return found == std::end(editions) ? nullptr : found;
}

const EditionRow& currentEdition() {
  const auto* row = findEdition(the<engine::Settings>().edition);
  // An unknown name in the settings means the first row, domestic.
  return row ? *row : editions[0];
}

void useEdition(std::string_view name) {
  if (!findEdition(name)) throw std::invalid_argument("No edition is called " + std::string(name));
  the<engine::Settings>().edition = name;
}

}  // namespace kite
