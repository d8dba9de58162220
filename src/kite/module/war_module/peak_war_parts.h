#pragma once
#include "kite/manager/war/top_war_manager.h"
#include "kite/module/city_module/city_view.h"

// What the windows of the peak war share.
namespace kite {

// Two corps with their scores. The player's own stands out, and so does the winner.
engine::NodeRef peakPairCard(const PeakWarPair& pair, std::function<void()> tapped = {},
                             float width = 612);
// Offers to buy war energy, or says that no more can be bought.
void offerPeakEnergy();

}  // namespace kite
