#pragma once
#include "kite/kit/parts/page_parts.h"
#include "kite/manager/armory/army_tech_manager.h"

// The panels and alerts of the war-industry window. They ask it for one another by these events.
namespace kite {

namespace EventName {
struct ARMY_TECH_SHOW_UPGRADE {
  std::int32_t skillId = 0;
};
struct OPEN_ARMYEQUIP_ALERT {
  std::int32_t treeId = 0;
};
struct OPEN_SELECTED_ARMYEQUIP_ALERT {
  std::int32_t treeId = 0, pos = 0, curId = 0;
};
struct OPEN_TARGET_ALERT {
  std::int32_t treeId = 0, pt = 0;
};
}  // namespace EventName

// A tree's picture, which leads to its achievements, and the bar of its points.
engine::NodeRef treeIcon(const JG_kejishuCfg& tree, float side);
engine::NodeRef treePointsBar(const JG_kejishuCfg& tree);
// A skill's icon with its level; gray while it can't be learned.
engine::NodeRef techSkillIcon(std::int32_t skill, float side);

// What an expanded tree row shows on the two tabs.
engine::NodeRef techSkillPanel(const JG_kejishuCfg& tree);
// It keeps the chosen number in `wanted`, where 0 is all that can be paid.
engine::NodeRef techReformPanel(const JG_kejishuCfg& tree, int& wanted);

// The contents of the alerts; none if the tables don't know the skill or tree.
engine::NodeRef techUpgradeSheet(std::int32_t skill);
engine::NodeRef techSlotsSheet(std::int32_t treeId);
engine::NodeRef techPickerSheet(const EventName::OPEN_SELECTED_ARMYEQUIP_ALERT& slot);
engine::NodeRef techTargetSheet(const EventName::OPEN_TARGET_ALERT& target);

}  // namespace kite
