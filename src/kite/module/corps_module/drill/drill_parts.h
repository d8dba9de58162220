#pragma once
#include "kite/event/corps/drill.h"
#include "kite/kit/colors.h"
#include "kite/kit/names.h"
#include "kite/manager/corps/team_yanxi_manager.h"

// What the windows of the drill have in common.
namespace kite {

inline TeamYanxiManager& drill() { return the<TeamYanxiManager>(); }

engine::NodeRef drillDefenseBar(std::int64_t left, std::int64_t full);
// As wide as a dialog.
engine::NodeRef drillBossBanner(std::int32_t bossId, std::string title, std::string text);
void goToDrill(std::int32_t pos);  // on the world map

}  // namespace kite
