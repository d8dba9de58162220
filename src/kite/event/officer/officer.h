#pragma once
#include <cstdint>

#include "kite/event/troop/editor_number.h"
#include "kite/message/officer/officer.h"

// The officers' windows.
namespace kite {

// The place of a formation for which an officer is being chosen.
struct OfficerPlace {
  EditorNumber editor = EditorNumber::None;  // None: nobody is being chosen
  std::int32_t loc = 0;                      // from 1
};

struct CommanderListMod {
  static constexpr std::int32_t officerDrawTab = 2, adjutantDrawTab = 3;
  std::int32_t index = 1;  // tab
};
// An officer who serves the player.
struct NewCommanderDetailMod {
  std::int32_t id = 0;
  std::int32_t index = 1;    // tab
  OfficerPlace InData = {};  // with it he can be put there
};
// Raises his level.
struct NewCommanderUpgradeMod {
  std::int32_t id = 0;
};
// Raises his quality.
struct NewCommanderAdvanceMod {
  std::int32_t id = 0;
};
// Opens higher levels for him, and tells that it is done.
struct JuGuanTuPoMod {
  std::int32_t id = 0;
};
struct JGTuPoSuccessMod {
  std::int32_t id = 0;
};
// Starts his way to the last quality, and tells that he has reached it.
struct NewCommanderTuPoMod {
  std::int32_t id = 0;
};
struct CommanderTuPoEffectMod {
  std::int32_t id = 0;
};
// Gives him a post in the base.
struct CommanderAppointMod {
  std::int32_t id = 0;
};
// Raises one of his skills.
struct SkillLvUpMod {
  std::int32_t id = 0;
  std::int32_t pos = 1;
  bool isCheck = false;  // the skill is only looked at
};
// Activates one of his skills.
struct SkillJiHuoMod {
  std::int32_t id = 0;
  std::int32_t pos = 1;
};
// An officer who can be recruited, or any that is only looked at.
struct NewCommanderRecruitMod {
  std::int32_t id = 0;
  std::int32_t isShareType = 0;  // 1: only looked at; 2: he can be put into `InData`
  GeneralInfo shared = {};       // as another player's link describes him, instead of `id`
  OfficerPlace InData = {};
  bool hasSkillList = true;  // false: `shared` is shown with the skill levels of the player's own
};
// Presents one who has just come.
struct NewCommanderMod {
  std::int32_t index = 0;  // his id
};

// Chooses the adjutant for a slot of an officer.
struct AdjutantStorageMod {
  std::int32_t id = 0;
  std::int32_t index = 1;  // the slot
};
struct AdjutantUpgradeMod {
  std::int32_t pos = 0;  // in the adjutant bag
};
struct AdjutantComposeMod {};
struct AdjutantHandBookMod {};
// The details of a kind of adjutant.
struct AdjutantTipsMod {
  std::int32_t itemId = 0;
  std::int32_t lv = 0;
};

// Chooses the tactic for a slot of an officer.
struct TacticMod {
  std::int32_t commanderId = 0;
  std::int32_t index = 1;  // the slot
};
struct TacticDetailMod {
  std::int32_t commanderId = 0;
  std::int32_t id = 0;           // the tactic
  std::int32_t targetIndex = 1;  // the slot, unless the officer has the tactic already
};
struct NewTacticCompleteMod {
  std::int32_t id = 0;  // the tactic
};

struct TrainingCampMod {};

namespace EventName {

// The player has chosen an officer for a place.
struct ARMY_SELECT_COMMANDER {
  std::int32_t id;
  OfficerPlace place;
};
struct JUNGUAN_CLOSE_PAGE {};        // follows it: the list to choose from has done its work
struct JUNGUAN_GUIDE_1 {};           // the player wants to raise an officer's level
struct JUNGUAN_ADJUTANT_GUIDE_1 {};  // the adjutants tab is shown
// The player has picked adjutants to combine.
struct ADJUTANT_SELECTED {
  std::vector<std::int32_t> positions;
};
// Question: the grade of the running promotion event; 0 while there is none.
struct OFFICER_EVENT_GRADE {
  std::int32_t grade = 0;
};
struct CAMP_FIGHT_CHANGE {};  // a fight in the training camp has begun or ended

}  // namespace EventName
}  // namespace kite
