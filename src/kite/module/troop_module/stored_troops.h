#pragma once
#include "kite/module/troop_module/formation_mode.h"

// The modes whose troop the server keeps: the defense of a base, and saved plans.
namespace kite {

std::unique_ptr<ModeView> defenceView(ArmySettingPage& editor);
WeaponFormation defenceOfMap(const ArmyMod& loadData);

inline constexpr std::int32_t savedPlans = 5;
bool isEmptyPlan(std::int32_t index);
std::string givenName(std::int32_t index);  // by the player; "": none
std::string planName(std::int32_t index);   // as it is shown, and saved again

}  // namespace kite
