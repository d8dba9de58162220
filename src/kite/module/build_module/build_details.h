#pragma once
#include "engine/node.h"
#include "kite/rule/build/build.h"

// The parts of the building window that only tell.
namespace kite {

// The building's picture, what it is good for, and what the next step brings, if there is one.
engine::NodeRef buildingSummary(const BuildingRecord& building,
                                const std::optional<BuildStep>& next);
std::vector<BuildingRecord> minesOf(std::int32_t resource);  // that the player has
// Whether these mines stop before the player has this much, as the base can't store it.
bool doMinesStopBelow(std::int64_t amount, std::int32_t resource);
// Whether these mines stand still now.
bool hasIdleMines(std::int32_t resource);
// The storage to upgrade in that case: the one whose next level costs less.
enum Storage : std::int32_t { Warehouse = 106, Depot };
Storage storageToUpgrade();
// The names of what this level of the Command Center unlocks.
std::string buildingsUnlockedAt(std::int32_t centreLevel);
// "Unlocks: Ranger, Bulwark": the buildings, units or officers that come with a level, or with the
// breakthrough if none is named.
std::string unlocksText(std::int32_t buildType, std::optional<std::int32_t> lv);
// The levels that a step asks for, each with the way there, and its price.
engine::NodeRef upgradeCostPanel(const BuildStep& step);

}  // namespace kite
