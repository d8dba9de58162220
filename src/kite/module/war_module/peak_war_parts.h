#pragma once
#include "kite/manager/war/top_war_manager.h"
#include "kite/module/tab_host.h"
#include "kite/module/war_module/war_parts.h"

// What the windows of the peak war share.
namespace kite {

// Two corps with their scores. The player's own stands out, and so does the winner.
engine::NodeRef peakPairCard(const PeakWarPair& pair, std::function<void()> tapped = {},
                             float width = 612);
// Offers to buy war energy, or says that no more can be bought.
void offerPeakEnergy();

std::int32_t peakRoundNow();
std::string peakRoundName(std::int32_t round);
VersusSide peakSideOf(const PeakWarSide& side);
Outcome peakOutcomeOf(const PeakWarPair& pair);
// The strongholds in the colors of those who hold them in a battle; plain for battle 0.
engine::NodeRef peakStrongholds(std::int32_t battleId);

// The pages of "TopWarCoreMod".
Tab peakStageTab();
Tab peakBracketTab();
Tab peakRankingsTab();
Tab peakShopTab();

}  // namespace kite
