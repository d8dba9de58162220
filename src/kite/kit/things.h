#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/picture.h"
#include "kite/game/game.h"
#include "kite/rule/need.h"

namespace kite {

// What widgets show of an item, a unit, a skill or a level.
struct Thing {
  std::string name = {};  // empty: nobody knows it
  std::string text = {};  // what it is good for
  std::string icon = {};  // as look::icon knows it: "stopwatch"
  int quality = 1;
  std::optional<engine::Color> color = {};  // of resources and units, which have their own
  std::int64_t owned = 0;
  bool glows = false;
  std::function<void(std::int64_t count)> showTip = {};  // its details; absent: name and text
  std::function<engine::PictureRef(float side)> figure = {};  // of units: shown where there is room
};

// The one place where widgets ask about things by id. Each manager answers for its own kind:
//   the<Things>().answer(NeedKind::Item, [this](std::int32_t id) { return thing(id); });
// Without an answer a thing is an empty frame.
class Things {
 public:
  using Answer = std::function<Thing(std::int32_t id)>;

  void answer(NeedKind kind, Answer answer) { _answers[kind] = std::move(answer); }
  Thing find(NeedKind kind, std::int32_t id) const {
    const auto found = _answers.find(kind);
    return found == _answers.end() ? Thing() : found->second(id);
  }

 private:
  std::map<NeedKind, Answer> _answers;
};

inline Thing itemThing(std::int32_t itemId) { return the<Things>().find(NeedKind::Item, itemId); }

}  // namespace kite
