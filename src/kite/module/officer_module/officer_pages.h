#pragma once
#include "engine/node.h"
#include "kite/rule/officer.h"

// The tabs of an officer who serves the player. Each leads to a window that raises what it shows.
namespace kite {

engine::NodeRef propertiesPage(const OfficerView& officer);
engine::NodeRef qualityPage(const OfficerView& officer);
engine::NodeRef skillsPage(const OfficerView& officer);

// What another quality changes besides his properties.
std::vector<engine::NodeRef> qualityLines(const OfficerView& officer, const OfficerView& next);

}  // namespace kite
