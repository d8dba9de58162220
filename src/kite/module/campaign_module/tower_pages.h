#pragma once
#include "kite/kit/screen/base_page.h"

namespace kite {

// Tabs of "ChapterMod", which refreshes them.
std::unique_ptr<BasePage> missionTowerPanel();
std::unique_ptr<BasePage> testFieldPanel();

// The tower's tab of "CommanderEquipShopMod".
inline constexpr int expeditionShopTab = 3;
std::unique_ptr<BasePage> expeditionShopPage();

}  // namespace kite
