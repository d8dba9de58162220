#pragma once
#include "kite/module/activity_module/pieces.h"

// What a hunt on the world map is for: a target with its picture, what it may bring, how much is
// left, and the button that leads to it.
namespace kite::activity {

struct HuntTarget {
  std::string palette, hero;  // of its picture
  float height = 240;         // of the picture on the usual phone
  std::string name = {}, text = {};
  std::string heading = "activity_1081";  // text key, above the prizes
  std::vector<ItemCount> prizes = {};
  std::vector<std::string> counts = {};  // lines with color codes
  std::string button = {}, buttonName = {};
  std::function<void()> act = {};
  bool isGray = false;
};
NodeRef huntTarget(const Context& context, HuntTarget target);

// Closes the windows above the world map.
void toWorldMap();
// Asks first when no more victories are rewarded today. The question can be silenced for the day.
void huntAnyway(std::int64_t rewardsLeft, std::string alert, std::function<void()> act);
std::string countText(const char* key, std::int64_t count);  // in green, or red if there are none

}  // namespace kite::activity
