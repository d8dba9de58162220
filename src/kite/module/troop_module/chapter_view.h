#pragma once
#include "kite/module/troop_module/formation_mode.h"

namespace kite {

// The editor before a battle of the campaign.
std::unique_ptr<ModeView> chapterView(ArmySettingPage& editor);

}  // namespace kite
