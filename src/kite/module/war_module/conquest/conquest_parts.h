#pragma once
#include "kite/event/war/conquest.h"
#include "kite/manager/war/conquest_manager.h"
#include "kite/module/tab_host.h"
#include "kite/module/war_module/war_parts.h"
#include "kite/rule/war/conquest.h"

// What the windows of the conquest tournament have in common.
namespace kite {

inline ConquestManager& conquest() { return the<ConquestManager>(); }
std::string conquestGroupName(std::int32_t group);
std::array<VersusSide, 2> sidesOf(const ConquestMatch& match);
Outcome outcomeOfMatch(std::int32_t result);

// The pages of "ConquestMod".
Tab conquestBracketTab();
Tab conquestBattlesTab();

}  // namespace kite
