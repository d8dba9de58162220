#pragma once
#include <functional>

#include "engine/node.h"
#include "engine/picture.h"
#include "kite/rule/chests.h"

namespace kite {

// A chest is closed and dull, glowing and ready to claim, or already open.
engine::NodeRef chestPicture(Chest state, float side);

// A bar with its chests, each above the value that opens it. They are named "chest1" and so on.
struct ChestTrackStyle {
  float width = 360;
  engine::PictureRef sign = nullptr;  // beside each mark: what is counted
  bool fromFirst = false;             // the bar begins at the first chest
};
engine::NodeRef chestTrack(const ChestTrack& track, const std::function<void(int chest)>& tapped,
                           const ChestTrackStyle& style = {});

}  // namespace kite
