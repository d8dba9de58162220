#pragma once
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
// The same as a step of a message's line: on<ActClaimRsp>(received()).
inline auto received() {
  return [] { showReceived(); };
}
// Called by the managers of the player's possessions to report a gain.
void noteReceived(ItemCount item);

inline constexpr double gainSeconds = 2.4;
engine::NodeRef gainPlate(Gain gain);  // it removes itself after gainSeconds

}  // namespace kite
