#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "kite/data/serialize.h"
#include "kite/message/records.h"

namespace server {

// Holds one struct of every type that it is asked for. A copy shares them until one side changes.
class State {
 public:
  // As new at first. It is stored by the names of its fields, so that it may gain some later.
  template <class Part>
  Part& get() {
    return *static_cast<Part*>(own(partType<Part>));
  }
  template <class Part>
  const Part& get() const {
    return *static_cast<const Part*>(find(partType<Part>).part.get());
  }

  std::vector<kite::NameString> stored() const;
  void restore(std::vector<kite::NameString> parts);

 private:
  // All that is compiled for each kind of part.
  struct PartType {
    std::string_view name;
    void* (*read)(std::string_view text);
    std::string (*write)(const void* part);
    void* (*copy)(const void* part);
    void (*end)(void* part);
  };
  template <class Part>
  static constexpr PartType partType = {
      kite::typeName<Part>(),
      [](std::string_view text) -> void* {
        Part* part = new Part();
        kite::readStored(text, *part);
        return part;
      },
      [](const void* part) { return kite::storedText(*static_cast<const Part*>(part)); },
      [](const void* part) -> void* { return new Part(*static_cast<const Part*>(part)); },
      [](void* part) { delete static_cast<Part*>(part); },
  };
  struct Held {
    std::string text;  // as stored; read when the part is first asked for
    std::shared_ptr<void> part;
    const PartType* type = nullptr;
  };

  Held& find(const PartType& type) const;
  void* own(const PartType& type);  // the part, shared with no copy

  mutable std::map<std::string, Held> _parts;
};

}  // namespace server
