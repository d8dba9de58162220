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
  std::int64_t owned = 0;                   // filled in by Things::find
  bool glows = false;
  std::function<void(std::int64_t count)> showDetails = {};   // absent: name and text are shown
  std::function<engine::PictureRef(float side)> figure = {};  // of units: shown where there is room
};

// The one place where widgets and rules ask about things by id. Each manager answers for its own:
//   the<Things>().answer(NeedKind::Item, [this](std::int32_t id) { return thing(id); });
//   the<Things>().count(NeedKind::Item, [this](std::int32_t id) { return amountOf(id); });
// Several managers may share a kind. The one that registered last is asked first; it passes on an
// id that is not its own by giving a thing without a name, or no count.
class Things {
 public:
  using Answer = std::function<Thing(std::int32_t id)>;
  using Count = std::function<std::optional<std::int64_t>(std::int32_t id)>;

  void answer(NeedKind kind, Answer answer);
  void count(NeedKind kind, Count count);
  Thing find(NeedKind kind, std::int32_t id) const;  // an empty frame if nobody knows it
  std::int64_t owned(NeedKind kind, std::int32_t id) const;

 private:
  std::map<NeedKind, std::vector<Answer>> _answers;
  std::map<NeedKind, std::vector<Count>> _counts;
};

inline Thing itemThing(std::int32_t itemId) { return the<Things>().find(NeedKind::Item, itemId); }

// What the player has of anything that a step can ask for: missing(step.needs, ownedAmount).
std::int64_t ownedAmount(NeedKind kind, std::int32_t id);

}  // namespace kite
