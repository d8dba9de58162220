#include "server/state.h"

#include "kite/data/exact_storing.h"

namespace server {

std::shared_ptr<void> detail::PartType::parsed(std::string_view stored) const {
  const kite::ExactStoring exact;
  return {read(stored), end};
}

std::string detail::PartType::text(const void* part) const {
  const kite::ExactStoring exact;
  return write(part);
}

State& State::operator=(const State& other) {
  if (this == &other) return *this;
  roleId = other.roleId;
  _parts.clear();
  _touched.clear();
  for (const auto& [name, held] : other._parts)
    _parts[name] = {held.text, held.part ? held.type->copied(held.part.get()) : nullptr, held.type};
  return *this;
}

std::vector<kite::NameString> State::stored() const {
  std::vector<kite::NameString> parts;
  for (const auto& [name, held] : _parts)
    parts.push_back({name, held.part ? held.type->text(held.part.get()) : held.text});
  return parts;
}

void State::restore(std::vector<kite::NameString> parts) {
  for (auto& [name, text] : parts) _parts[name] = {std::move(text)};
}

State::Held& State::find(const detail::PartType& type) const {
  auto found = _parts.find(type.name);
  if (found == _parts.end()) found = _parts.emplace(type.name, Held{}).first;
  Held& held = found->second;
  if (!held.part) held = {{}, type.parsed(held.text), &type};
  if (held.type != &type)
    throw std::logic_error("two kinds of state are called " + std::string(type.name));
  return held;
}

void* State::own(const detail::PartType& type) {
  Held& held = find(type);
  std::shared_ptr<void> copy;
  if (!held.original) {
    held.original = copy = type.copied(held.part.get());
    _touched.push_back(&held);
  }
  for (auto& last : held.lastHeard) {
    if (last) continue;
    if (!copy) copy = type.copied(held.part.get());
    last = copy;
  }
  return held.part.get();
}

std::vector<std::string_view> State::unheard(Listener listener) const {
  std::vector<std::string_view> names;
  for (const Held* held : _touched) {
    if (held->type->isQuiet) continue;
    const auto& last = held->lastHeard[listener];
    if (last && !held->type->same(last.get(), held->part.get())) names.push_back(held->type->name);
  }
  std::ranges::sort(names);
  return names;
}

std::shared_ptr<const void> State::hear(Listener listener, std::string_view part) {
  return std::move(_parts.find(part)->second.lastHeard[listener]);
}

void State::keep(const std::string& prefix, Rows* rows) {
  for (Held* held : _touched) {
    if (rows) (*rows)[prefix + std::string(held->type->name)] = held->type->text(held->part.get());
    *held = {{}, held->part, held->type};
  }
  _touched.clear();
}

void State::undo() {
  for (Held* held : _touched) *held = {{}, held->original, held->type};
  _touched.clear();
}

}  // namespace server
