#pragma once
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/rule/officer/tactic.h"

// How tactics look in every window.
namespace kite {

// The tint of a tactic's border at a level; none above level 5.
std::optional<engine::Node::Filter> getTacticBorderColor(std::int32_t lv);
// The sign of its type, in a border that shows the level.
engine::NodeRef tacticIcon(const JGzhanshuCfg& tactic, std::int32_t lv, float side);
// With the level, if the officer has the tactic.
std::string tacticName(const JGzhanshuCfg& tactic, const TacticInfo* held);
// The bonuses at a level. Without a separator they are joined by commas.
std::string getTacticPropertyDes(const JGzhanshuCfg& tactic, std::int32_t lv,
                                 std::string separator = {});
// Progress of the level in training; nothing where there is no task.
engine::NodeRef trainingBar(const JGzhanshuCfg& tactic, const TacticInfo& held, float width = 0);

// The tab of the officer's window, with his three slots.
engine::NodeRef tacticsPage(const OfficerView& officer);

}  // namespace kite
