#pragma once
#include "engine/node.h"
#include "kite/event/officer.h"
#include "kite/rule/officer.h"

// How officers look in every window.
namespace kite {

inline constexpr engine::Size officerCardSize{147, 184};

// Face, level, what he knows best, and whether he is free or could be recruited.
engine::NodeRef officerCard(const OfficerView& officer);
// The small one, for places of a formation and lists to choose from: face, level, and whether he is
// away or could be recruited. Whoever shows it adds name and tap.
engine::NodeRef officerHead(const OfficerView& officer, float side = 96);
// Tells the formation that he is chosen. One who is away is refused with a tip: false.
bool placeOfficer(const OfficerView& officer, OfficerPlace place);
// "Lv 12 Maj. Tom Fairfax", with a star above the ordinary qualities.
std::string officerName(const OfficerView& officer);

// The icon of a skill with its level. A tap tells more.
engine::NodeRef skillIcon(const OfficerSkill& skill, float side);
// What it gives at its level; of one that is not learned yet, at the first.
std::string skillText(const OfficerSkill& skill);

}  // namespace kite
