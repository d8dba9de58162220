/*
 * Builds the shared view of a hunt, with its picture, text and framed prizes above a button, and
 * the helpers its callers use for counts and for the question before an unrewarded hunt.
 */
#include "kite/module/activity_module/game/hunt_target.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/module/activity_module/recharge/parts.h"

namespace kite::activity {

using namespace engine;

NodeRef huntTarget(const Context& context, HuntTarget target) {
  // Without the detail the counts would show numbers that are not known yet, and the button could
  // act on them, so both are emptied.
  if (!context.state.hasDetail) {
    target.counts.clear();
    target.act = [] {};
  }
  auto button = wideButton(target.button, std::move(target.act));
  button->setName(target.buttonName);
  button->setGray(target.isGray);
  blockAfterPlay(*button, context.state.id());
  Nodes frame{look::sectionHead(getLang(target.heading)),
              row({itemLine(target.prizes, context.width - 70, 88)})};
  for (const auto& count : target.counts) frame.push_back(frameText(context, count));
  frame.push_back(row({button}));
  auto picture =
      heroOn(target.palette, target.hero, {context.width - 28, grownHeight(target.height)});
  if (!target.name.empty())
    picture =
        stack({picture,
               grow(column({.padding = 10, .along = Align::End}, {look::honour(target.name, 5)}))});
  return below({picture, frameText(context, target.text), framed(std::move(frame))});
}

void toWorldMap() { follow({.scene = WORLD_SCENE}); }

// With rewards left the act runs at once; at 0 or below it runs only after a yes.
void huntAnyway(std::int64_t rewardsLeft, std::string alert, std::function<void()> act) {
  if (rewardsLeft > 0) return act();
  ask({.name = std::move(alert),
       .text = getLang("activity_1377"),
       .yes = std::move(act),
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

// The colored number is put into the text of the key.
std::string countText(const char* key, std::int64_t count) {
  return getLang(key, colored(grouped(count), count > 0 ? COLOR_2 : COLOR_6));
}

}  // namespace kite::activity
