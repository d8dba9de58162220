/*
 * Builds the layout blocks and short texts that the recharge and gift pages put together. Most
 * functions are stateless: they take values or a Context and hand back a node tree, which the
 * caller places. The panels nest, so a prize panel is a framed panel around a picture, a title,
 * the items and the goal's button. The goal lookups read an ActivityState afresh at each call and
 * return copies, so a result does not follow later changes of the state.
 */
#include "kite/module/activity_module/recharge/parts.h"

#include "kite/config/armory/armory.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/unit_figure.h"
#include "kite/kit/unit_kinds.h"
#include "kite/module/showcase.h"

namespace kite::activity {

using namespace engine;

NodeRef below(Nodes parts) {
  return column({.gap = roomy(10, 16), .across = Align::Fill}, std::move(parts));
}

NodeRef framed(Nodes parts) {
  return look::panel({.gap = roomy(12, 18), .padding = roomy(16, 22), .across = Align::Fill},
                     std::move(parts), look::picture::PanelKind::Brackets);
}

NodeRef frameText(const Context& context, const std::string& text, float size) {
  TextStyle style = look::bodyText(size);
  // The text wraps 70 short of the page width, which leaves room for the frame: a page of 590
  // gives lines of 520.
  style.width = context.width - 70;
  style.align = TextAlign::Centre;
  return row({richText(text, style)});
}

// A usual height of 120 becomes 174 where the larger value applies.
float heroHeight(float usual) { return roomy(usual, usual * 1.45f); }

NodeRef heroOn(const std::string& palette, const std::string& hero, Size size) {
  return row({make<Sprite>(look::festive::heroPlate({palette, "rays", hero}, size))});
}

std::string signOfKind(std::int32_t unitId) {
  const auto* unit = config<WuQiCfg>().find(unitId);
  // An unknown unit gives an empty sign, so a caller that joins it to a banner name gets that name
  // without a unit.
  return unit ? unitKind(unit->leixing).icon : "";
}

NodeRef itemOnStage(std::int32_t itemId, Size size) {
  // Scaled first, because both the picture and the stage below take their size from this height.
  size.height = roomy(size.height, size.height * 1.35f);
  const Thing thing = itemThing(itemId);
  auto shown =
      column({.padding = {0, 0, 0, 50}},
             {thingPicture(thing, thing.figure ? size.height * 1.1f : size.height * 0.55f)});
  auto name =
      grow(column({.padding = 6, .along = Align::End}, {look::honour(thing.name, thing.quality)}));
  auto stage = showcase(thing.quality, size, shown, {name});
  stage->setName("showcase");
  // The id is captured by value, since the tap comes long after this function has returned.
  onTap(*stage, [itemId] { the<AlertManager>().showItemTipsAlert(itemId); }, {.limit = 20});
  return row({stage});
}

NodeRef bonusRow(const std::string& icon, const std::string& figure, const std::string& text,
                 const std::string& caption) {
  return look::listRow(
      {look::item(5, icon), grow(richText(text, look::bodyText(19))),
       column({.width = 110}, {caption.empty() ? nullptr : make<Label>(caption, look::quietText()),
                               make<Label>(figure, look::titleText(34))})});
}

std::string onlineText(std::int64_t seconds) {
  if (seconds < 60) return getLang("activity_1617", seconds);
  // 600 seconds takes the first format, 7200 the second as a whole number of hours, and 5400 the
  // third, with a count of 1 below.
  const char* format = seconds < 3600        ? "activity_1250"
                       : seconds % 3600 == 0 ? "activity_1248"
                                             : "activity_1249";
  const auto count = seconds < 3600 ? seconds / 60 : seconds / 3600;  // chooses "hour" or "hours"
  return getLang("activity_1244", formatText(formatTime2(double(seconds), getLang(format)), count));
}

// Whole percents: the division drops the rest, so 1250 gives 12.
std::string percentText(std::int64_t rate) { return getLang("recharge_percent", rate / 100); }

NodeRef prizePanel(const Context& context, const Goal& goal, PrizePanel panel) {
  // The width left for the items once the button and margins have their 190. With a page of 590
  // and a picture 88 wide, that is 590 - 190 - 100 = 300.
  const float room = context.width - 190 - (panel.picture ? panel.picture->size().width + 12 : 0);
  auto middle =
      column({.gap = 8, .across = Align::Start},
             {richText(panel.title, look::titleText(22)),
              panel.text.empty() ? nullptr : richText(panel.text),
              itemLine(panel.items.empty() ? goal.reward : panel.items, room, roomy(74, 84))});
  return framed(
      {row({.gap = 12}, {panel.picture, grow(middle), goalButton(context.state.id(), goal)}),
       panel.under});
}

std::vector<Goal> allGoals(const ActivityState& state) {
  // Goals come in the order of the parts, and parts without goals add nothing.
  std::vector<Goal> all;
  for (const Part& part : state.activity().parts)
    if (part.goals) std::ranges::move(goalsOf(state, *part.goals), std::back_inserter(all));
  return all;
}

Goal goalWithKey(const ActivityState& state, std::int32_t key) {
  const auto all = allGoals(state);
  // If two goals share a key, the first in part order wins. The result is copied out because the
  // list is local.
  const auto found = std::ranges::find(all, key, &Goal::key);
  return found == all.end() ? Goal() : *found;
}

}  // namespace kite::activity
