#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/node.h"
#include "kite/core/item_count.h"

// How the player is shown what has just been won or finished: a plate that stays for a moment,
// takes no touches and goes by itself, so that claiming ten rewards takes ten taps and no more.
namespace kite {

struct Gain {
  std::string title = {};  // absent: "You received"
  std::vector<ItemCount> items = {};
  engine::NodeRef picture = {};  // of what is no item: a building, a medal
  std::string text = {};         // beside the picture, with color codes
};
void showGain(Gain gain);
inline void showGain(std::vector<ItemCount> items) { showGain({.items = std::move(items)}); }

// For answers that do not list their rewards. The server tells of new items and resources just
// before it answers; this shows them, and gives false if there were none.
bool showReceived(std::string title = {});
// Shows once more what was shown in this moment, for an answer whose tips would push it away.
void showReceivedAgain();
// Calls showReceived() as a step of a message's line: on<ActClaimRsp>(received()).
inline auto received() {
  return [] { showReceived(); };
}
// How the managers of the player's possessions report what has come in: one amount, or all that a
// step adds to some lists. What only moves from one place to another is no gain.
//   on<WeaponInfoNotify>(gaining(merge(_stock, &WeaponInfoNotify::weaponList), _stock));
void noteReceived(ItemCount item);

using Possessions = std::map<std::int32_t, std::int64_t>;  // amounts by item
void noteGrowth(const Possessions& before, const Possessions& now);

template <class... Lists>
Possessions possessionsIn(const Lists&... lists) {
  Possessions all;
  const auto add = [&all](const auto& row) {
    if constexpr (requires { row.itemId; })
      all[row.itemId] += row.count;
    else
      all[row.id] += row.amount;
  };
  (std::ranges::for_each(lists.rows(), add), ...);
  return all;
}

template <class Step, class... Lists>
auto gaining(Step step, const Lists&... lists) {
  return [step, &lists...](auto& message) {
    const auto before = possessionsIn(lists...);
    step(message);
    noteGrowth(before, possessionsIn(lists...));
  };
}

inline constexpr double gainSeconds = 2.4;
engine::NodeRef gainPlate(Gain gain);  // it removes itself after gainSeconds

}  // namespace kite
