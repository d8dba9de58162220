#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>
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
    auto& part = find<Part>().part;
    if (part.use_count() > 1) part = std::make_shared<Part>(*static_cast<const Part*>(part.get()));
    return *static_cast<Part*>(part.get());
  }
  template <class Part>
  const Part& get() const {
    return *static_cast<const Part*>(find<Part>().part.get());
  }

  std::vector<kite::NameString> stored() const;
  void restore(std::vector<kite::NameString> parts);

 private:
  struct Held {
    std::string text;  // as stored; read when the part is first asked for
    std::shared_ptr<void> part;
    const std::type_info* type = nullptr;
    std::string (*write)(const void* part) = nullptr;
  };

  template <class Part>
  Held& find() const {
    Held& held = _parts[std::string(kite::typeName<Part>())];
    if (!held.part) {
      auto part = std::make_shared<Part>();
      kite::readStored(held.text, *part);
      held = {{}, part, &typeid(Part), [](const void* written) {
                return kite::storedText(*static_cast<const Part*>(written));
              }};
    }
    if (*held.type != typeid(Part))
      throw std::logic_error("two kinds of state are called " +
                             std::string(kite::typeName<Part>()));
    return held;
  }

  mutable std::map<std::string, Held> _parts;
};

}  // namespace server
