#pragma once
#include "kite/event/troop/editor_number.h"
#include "kite/message/arena/fair_play.h"

namespace kite {

struct FairPlayMod {
  std::int32_t index = 1;
};
struct FairPlayArmyMod {
  std::int32_t btnType = 0;  // 1: the first tab attacks the matched opponent
};
// Chooses and equips the season carrier that leads a troop.
struct FairPlayShipSetMod {
  std::int32_t shipIndex = 0;
  EditorNumber editor = EditorNumber::None;
  std::int32_t armyType = FairAttack;
};
struct FairPlayRewardMod {
  FairPlayRewardInfoRsp info = {};
};

// The player's steps in the fair-play editor, for a guide.
namespace EventName {
struct FAIR_PLAY_GUIDE_1 {};  // an empty slot is tapped
struct FAIR_PLAY_GUIDE_2 {};  // a unit is chosen
struct FAIR_PLAY_GUIDE_3 {};  // the choice is confirmed
struct FAIR_PLAY_GUIDE_4 {};  // the troop is saved
}  // namespace EventName

}  // namespace kite
