#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "kite/data/serialize.h"
#include "kite/message/records.h"

namespace server {

// What has to be written to the saved game, by key. An empty value removes the row.
using Rows = std::map<std::string, std::optional<std::string>>;

namespace detail {

// All that is compiled for each kind of part or record.
struct PartType {
  std::string_view name;
  const kite::detail::LiteralRecord* fields;
  void* (*make)();
  std::string (*write)(const void* part);
  void* (*copy)(const void* part);
  bool (*same)(const void* one, const void* other);
  void (*end)(void* part);
  bool isQuiet;                    // its changes call no hooks
  mutable std::size_t number = 0;  // its place in each State; given when it is first asked for

  struct Parsed {
    std::shared_ptr<void> part;
    bool isWhole = true;  // false: damage, or a field of another type, has cost some of the fields
  };
  Parsed parsed(std::string_view text) const;
  std::shared_ptr<void> copied(const void* part) const { return {copy(part), end}; }
  std::string text(const void* part) const;
};
// Keeps the stored text of a part that could not be read whole, before the part is written anew.
void keepUnread(Rows& rows, const std::string& key, std::string text);

// All instances of a template have the same name, so a template is stored under that of its
// content.
template <class Part>
constexpr std::string_view storedName() {
  if constexpr (requires { typename Part::StoredAs; }) {
    return kite::typeName<typename Part::StoredAs>();
  } else {
    return kite::typeName<Part>();
  }
}

template <class Part>
constexpr bool isQuiet = requires { typename Part::Quiet; };

template <class Part>
constexpr PartType partType = {
    storedName<Part>(),
    &kite::detail::literalRecord<Part>,
    []() -> void* { return new Part(); },
    [](const void* part) { return kite::storedText(*static_cast<const Part*>(part)); },
    [](const void* part) -> void* { return new Part(*static_cast<const Part*>(part)); },
    [](const void* one, const void* other) {
      return kite::sameFields(*static_cast<const Part*>(one), *static_cast<const Part*>(other));
    },
    [](void* part) { delete static_cast<Part*>(part); },
    isQuiet<Part>,
};

}  // namespace detail

// Holds one struct of every type that it is asked for. Parts change in place, so references to them
// stay good; the first access that may write notes the part as it was.
class State {
 public:
  State() = default;
  State(const State& other) { *this = other; }
  State& operator=(const State& other);

  std::int64_t roleId = 0;  // whose it is; 0: everybody's

  // The part of this type, which has its defaults at first. It is stored by the names of its
  // fields, so fields can be added later. These are numbers, bools, texts, vectors, maps and
  // structs of these; no enums, sets or optionals. A countdown counts as changed, and is saved
  // again, only when its `sent` changes. A part that declares `using Quiet = void` can change
  // without a call of any hook.
  template <class Part>
  Part& get() {
    return *static_cast<Part*>(own(detail::partType<Part>));
  }
  template <class Part>
  const Part& get() const {
    return *static_cast<const Part*>(find(detail::partType<Part>).part.get());
  }

  std::vector<kite::NameString> stored() const;
  void restore(std::vector<kite::NameString> parts);  // adds to those that it has

  // How many of its parts were ever found damaged.
  int damages() const { return _damages; }
  void noteDamage() const { ++_damages; }

  // For the world, which ends each request with keep() or undo().
  enum Listener { Changed, Afterwards, Listeners };
  std::vector<std::string_view> unheard(Listener listener) const;  // names of parts that differ
  std::shared_ptr<const void> hear(Listener listener, std::string_view part);  // as it was
  void keep(const std::string& prefix, Rows* rows);
  void undo();

 private:
  struct Held {
    std::string text;  // as stored; read when the part is first asked for
    std::shared_ptr<void> part;
    const detail::PartType* type = nullptr;
    bool isWritten = false;                      // this run has saved it, and each change since
    std::shared_ptr<void> original;              // before this request
    std::shared_ptr<void> lastHeard[Listeners];  // none: not written to since
  };

  Held& find(const detail::PartType& type) const;
  Held& open(const detail::PartType& type) const;
  void* own(const detail::PartType& type);

  mutable std::map<std::string, Held, std::less<>> _parts;
  mutable std::vector<Held*> _opened;  // by the numbers of their types; null: not asked for yet
  mutable std::map<std::string, std::string, std::less<>> _unread;  // texts that keep() must save
  mutable int _damages = 0;
  std::vector<Held*> _touched;
};

}  // namespace server
