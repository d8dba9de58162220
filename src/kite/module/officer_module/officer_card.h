#pragma once
#include "engine/node.h"
#include "kite/rule/officer.h"

// How officers look in every window.
namespace kite {

inline constexpr engine::Size officerCardSize{147, 184};

// Face, level, what he knows best, and whether he is free or could be recruited.
engine::NodeRef officerCard(const OfficerView& officer);
// "Lv 12 Maj. Tom Fairfax", with a star above the ordinary qualities.
std::string officerName(const OfficerView& officer);

// The icon of a skill with its level. A tap tells more.
engine::NodeRef skillIcon(const OfficerSkill& skill, float side);
// What it gives at its level; of one that is not learned yet, at the first.
std::string skillText(const OfficerSkill& skill);

}  // namespace kite
