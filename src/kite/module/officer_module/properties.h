#pragma once
#include "engine/node.h"
#include "kite/rule/officer.h"

namespace kite {

// The first tab of an officer: what he adds to his troops, and the way to his next level.
engine::NodeRef propertiesPage(const OfficerView& officer);

}  // namespace kite
