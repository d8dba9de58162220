#include "server/state.h"

namespace server {

std::vector<kite::NameString> State::stored() const {
  std::vector<kite::NameString> parts;
  for (const auto& [name, held] : _parts)
    parts.push_back({name, held.part ? held.type->write(held.part.get()) : held.text});
  return parts;
}

void State::restore(std::vector<kite::NameString> parts) {
  _parts.clear();
  for (auto& [name, text] : parts) _parts[name].text = std::move(text);
}

State::Held& State::find(const PartType& type) const {
  Held& held = _parts[std::string(type.name)];
  if (!held.part) held = {{}, std::shared_ptr<void>(type.read(held.text), type.end), &type};
  if (held.type != &type)
    throw std::logic_error("two kinds of state are called " + std::string(type.name));
  return held;
}

void* State::own(const PartType& type) {
  auto& part = find(type).part;
  if (part.use_count() > 1) part = std::shared_ptr<void>(type.copy(part.get()), type.end);
  return part.get();
}

}  // namespace server
