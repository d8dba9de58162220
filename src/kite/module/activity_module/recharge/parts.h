#pragma once
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/recharge/packs.h"

// What the pages of recharge and gift activities are made of.
namespace kite::activity {

NodeRef below(Nodes parts);  // as the parts of a tab stand
NodeRef framed(Nodes parts);
// Wrapped and centered within a frame of the page.
NodeRef frameText(const Context& context, const std::string& text, float size = 19);
// "chest", "gift" or "gold" on its dais, in the colors of that palette.
NodeRef heroOn(const std::string& palette, const std::string& hero, engine::Size size);
float heroHeight(float usual);  // more on a tall phone
// A unit or an item in the light, with its name. A tap tells more about it. It is higher on tall
// phones.
NodeRef itemOnStage(std::int32_t itemId, engine::Size size);
std::string signOfKind(std::int32_t unitId);  // for a banner: "battle-tank"
// A large figure beside what it means, perhaps below a caption of its own.
NodeRef bonusRow(const std::string& icon, const std::string& figure, const std::string& text,
                 const std::string& caption = {});
std::string onlineText(std::int64_t seconds);  // "Stay online for 10 minutes"
std::string percentText(std::int64_t rate);    // of a rate in 1/10000

// A reward that stands out from the lists: a title, what it holds and the button of its goal.
struct PrizePanel {
  std::string title;
  std::string text = {};
  NodeRef picture = {};
  NodeRef under = {};
  std::vector<ItemCount> items = {};  // absent: the goal's reward
};
NodeRef prizePanel(const Context& context, const Goal& goal, PrizePanel panel);

// All goals of the activity, as they stand.
std::vector<Goal> allGoals(const ActivityState& state);
Goal goalWithKey(const ActivityState& state, std::int32_t key);  // an empty one if there is none

}  // namespace kite::activity
