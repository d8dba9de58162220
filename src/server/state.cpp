#include "server/state.h"

namespace server {

std::vector<kite::NameString> State::stored() const {
  std::vector<kite::NameString> parts;
  for (const auto& [name, held] : _parts)
    parts.push_back({name, held.part ? held.write(held.part.get()) : held.text});
  return parts;
}

void State::restore(std::vector<kite::NameString> parts) {
  _parts.clear();
  for (auto& [name, text] : parts) _parts[name].text = std::move(text);
}

}  // namespace server
