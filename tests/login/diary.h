#pragma once
#include "kite/game/processable.h"

namespace kite {

// Writes down the events that it hears, in their order: "ROLE_LEVEL_CHANGE{level=6} ".
class Diary : public Processable {
 public:
  template <class... Events>
  void hear() {
    (addEvent<Events>([this](auto& event) { _text += describe(event) + ' '; }), ...);
  }
  std::string read() { return std::exchange(_text, {}); }

 private:
  std::string _text;
};

}  // namespace kite
