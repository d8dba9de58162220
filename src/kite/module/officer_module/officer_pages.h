#pragma once
#include <memory>
#include <set>

#include "engine/node.h"
#include "kite/rule/officer/officer.h"

// The tabs of an officer who serves the player. Each leads to a window that raises what it shows.
namespace kite {

struct Step;

// The figures whose names are shown now. In overseas editions a figure shows its name after a tap,
// until the next one.
using NameBubbles = std::set<std::string>;
engine::NodeRef propertiesPage(const OfficerView& officer,
                               const std::shared_ptr<NameBubbles>& bubbles);
engine::NodeRef qualityPage(const OfficerView& officer);
engine::NodeRef skillsPage(const OfficerView& officer);

// The two cards and the properties that change, for the windows that raise an officer.
Step officerStep(const OfficerView& officer, const OfficerView& raised, Needs needs);

}  // namespace kite
