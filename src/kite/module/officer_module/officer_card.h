#pragma once
#include "engine/box.h"
#include "kite/event/officer/officer.h"
#include "kite/rule/officer/officer.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

// How officers look in every window.
namespace kite {

inline constexpr engine::Size officerCardSize{147, 184};

// Two editions show neither properties nor adjutants of logistics officers.
bool hasPlainLogistics();
// The officer has every ordinary quality, and a breakthrough would bring one more.
bool awaitsBreakthrough(const OfficerView& officer);

// Face, level, what he knows best, and whether he is free or could be recruited.
engine::NodeRef officerCard(const OfficerView& officer);
// The small one, for places of a formation and lists to choose from: face, level, and whether he is
// away or could be recruited. Whoever shows it adds name and tap.
engine::NodeRef officerHead(const OfficerView& officer, float side = 96);
// Puts a face into an item's frame, in place of its icon.
void showFace(look::ItemFrame& frame, std::int32_t face);
// Tells the formation that he is chosen. One who is away is refused with a tip: false.
bool placeOfficer(const OfficerView& officer, OfficerPlace place);
// The button that does so, and then closes its window. It is dead while he is away.
engine::NodeRef fightButton(const OfficerView& officer, OfficerPlace place,
                            std::function<void()> close, look::ButtonStyle style);
// "Maj. Tom Fairfax", with a star above the ordinary qualities; the same after his level.
std::string starredName(const OfficerView& officer);
std::string officerName(const OfficerView& officer);

// The officer in the light of his quality, with his name, what he knows best and `aptitude` below
// that. Windows add further layers on top.
engine::BoxRef officerStage(const OfficerView& officer, engine::Size size,
                            engine::NodeRef aptitude);
engine::NodeRef aptitudeBadge(std::int64_t total);
engine::NodeRef officerStars(std::int32_t qual, float size);
engine::NodeRef motto(const OfficerView& officer);

// The icon of a skill with its level. A tap tells more.
engine::NodeRef skillIcon(const OfficerSkill& skill, float side);
// What it gives at its level; of one that is not learned yet, at the first.
std::string skillText(const OfficerSkill& skill);
std::string skillEffectText(const SkillCfg& skill, std::int32_t lv);

// The pop-up that explains a skill at a level; at level 0 it tells what the first one brings.
struct OfficerSkillTips {
  std::string alertType = "NewCommanderSkillCell.onIconClickHandler";
  std::int32_t skillId = 0, skillLv = 0;
};
void showOfficerSkillTipsAlert(const OfficerSkillTips& tips);

}  // namespace kite
