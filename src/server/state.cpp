#include "server/state.h"

#include "engine/log.h"
#include "kite/data/exact_storing.h"

namespace server {
namespace {

struct Reading {
  std::size_t count = 0;  // of the fields up to the end or the damaged spot
  bool isSound = false;
  bool fits = false;  // every field has the type that it had when it was stored
};

// Reads the first fields of a part.
Reading readFields(std::string_view stored, void* part, const kite::detail::LiteralRecord& type,
                   std::size_t most) {
  const kite::ExactStoring exact;
  kite::LiteralReader in(stored, kite::LiteralReader::Form::Stored);
  kite::LiteralReader::Entry entry;
  std::size_t count = 0;
  for (in.enter(); count < most && in.next(entry); ++count) {
    const auto* field = entry.named ? type.find(entry.name) : nullptr;
    if (!entry.named) {
      in.refuse("a name as key");
    } else if (field) {
      field->read(in, type.of(part, *field));
    } else {
      in.skip();
    }
  }
  return {count, !in.failed() && in.atEnd(), in.takeComplaint().empty()};
}

}  // namespace

detail::PartType::Parsed detail::PartType::parsed(std::string_view stored) const {
  std::shared_ptr<void> part(make(), end);
  if (stored.empty()) return {part};
  // No text is stored with a zero byte, so that is where the disk is damaged.
  stored = stored.substr(0, stored.find('\0'));
  const auto whole = readFields(stored, part.get(), *fields, stored.size());
  if (whole.isSound) return {part, whole.fits};
  // The damage may have cut the last field short, so only those before it count.
  part = {make(), end};
  if (whole.count > 1) readFields(stored, part.get(), *fields, whole.count - 1);
  return {part, false};
}

// The same text may be found again after a start without a save, and another damage may follow, so
// the key tells texts apart.
void detail::keepUnread(Rows& rows, const std::string& key, std::string text) {
  const auto mark = std::to_string(std::hash<std::string>()(text));
  rows["unread/" + key + "/" + mark] = std::move(text);
}

std::string detail::PartType::text(const void* part) const {
  const kite::ExactStoring exact;
  std::string text = write(part);
  if (text.find('\0') != text.npos) std::ranges::replace(text, '\0', ' ');
  return text;
}

State& State::operator=(const State& other) {
  if (this == &other) return *this;
  roleId = other.roleId;
  _parts.clear();
  _opened.clear();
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
  _opened.clear();
}

// Parts are read so often that a search by name would take most of the server's time.
State::Held& State::find(const detail::PartType& type) const {
  static std::size_t types = 0;
  if (type.number == 0) type.number = ++types;
  if (_opened.size() < type.number) _opened.resize(type.number);
  Held*& held = _opened[type.number - 1];
  if (!held) held = &open(type);
  return *held;
}

State::Held& State::open(const detail::PartType& type) const {
  auto found = _parts.find(type.name);
  if (found == _parts.end()) found = _parts.emplace(type.name, Held{}).first;
  Held& held = found->second;
  if (!held.part) {
    auto [part, isWhole] = type.parsed(held.text);
    if (!isWhole) {
      engine::logLine("The saved " + std::string(type.name) + " of " +
                      (roleId ? "player " + std::to_string(roleId) : "the world") +
                      " is damaged; what was saved is kept beside it");
      _unread[std::string(type.name)] = std::move(held.text);
      noteDamage();
    }
    held = {{}, std::move(part), &type};
  }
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
    const std::string key = prefix + std::string(held->type->name);
    const bool isNews =
        !held->isWritten || !held->type->same(held->original.get(), held->part.get());
    if (rows && isNews) (*rows)[key] = held->type->text(held->part.get());
    if (auto unread = _unread.extract(std::string(held->type->name)); rows && unread)
      detail::keepUnread(*rows, key, std::move(unread.mapped()));
    *held = {{}, held->part, held->type, held->isWritten || rows};
  }
  _touched.clear();
}

void State::undo() {
  for (Held* held : _touched) *held = {{}, held->original, held->type, held->isWritten};
  _touched.clear();
}

}  // namespace server
