#pragma once
#include <memory>

#include "kite/kit/screen/base_page.h"
#include "kite/message/world/march.h"

namespace kite {

// The tab of the player's marching troops and free march slots.
std::unique_ptr<BasePage> armyActionPage();

engine::NodeRef marchRow(const TaskTroopInfo& troop);
double shareOfWay(const TaskTroopInfo& troop);  // covered so far; 1 for a troop that stands
bool isExhausted(const TaskTroopInfo& troop);   // the manor mine in which it gathers is

}  // namespace kite
