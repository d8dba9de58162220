/*
 * Builds the properties tab of a serving officer: his level, property bars in pairs, what else he
 * adds, the help of his adjutants, and the button that raises him. The bars compare him with the
 * best he can become, which is worked out by raising a copy of his view. The page keeps no state;
 * the names opened by a tap live in a set that the caller owns and passes in again at each
 * rebuild.
 */
#include "kite/module/officer_module/officer_pages.h"

#include "engine/sprite.h"
#include "kite/config/role/role.h"
#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/showcase.h"
#include "kite/rule/rates.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

using Bubbles = std::shared_ptr<NameBubbles>;

// Outside the bubble editions the name is always visible and the box takes no taps. In them the
// set is keyed by the translated name, so an open name is found again after the page is rebuilt.
NodeRef figure(const Bubbles& bubbles, const std::string& icon, const std::string& name,
               const std::string& value, NodeRef below = {}) {
  const bool inBubble = isAbroad() && !isFanti();
  auto label = make<Label>(name, look::bodyText(inBubble ? 16 : 19));
  NodeRef named = inBubble ? NodeRef(look::pill({label}, 28)) : label;
  auto head = row({.gap = 8}, {icon.empty() ? nullptr : brassIcon(icon, 28),
                               grow(row({.along = Align::Start}, {named})),
                               make<Label>(value, look::bodyText(23))});
  auto box =
      look::inset({.gap = 8, .padding = {14, 12}, .across = Align::Fill}, {head, std::move(below)});
  if (!inBubble) return grow(box);
  named->setVisible(bubbles->contains(name));
  onTap(*box, [=] {
    // Erasing tells whether the name was there: if it was, the tap hides it, if not, the tap adds
    // it. The handler holds its own share of the set, so the set outlives the page call.
    if (!bubbles->erase(name)) bubbles->insert(name);
    named->setVisible(bubbles->contains(name));
  });
  return grow(box);
}

// As a part of what he could reach.
NodeRef propertyFigure(const Bubbles& bubbles, const OfficerProperty& now,
                       const OfficerProperty& top) {
  const auto* row = config<ShuXingBiaoCfg>().find(now.propId);
  // Bonuses are hundredths of a percent: 1234 reads 12% and 1260 reads 13%. The bar takes the
  // unrounded values, so small gains still move it. A property without a config row keeps its
  // figure but has no icon or name.
  return figure(
      bubbles, row ? row->icontype : "", row ? getLang(row->attrDes) : "",
      std::to_string(divided(now.bonus, 100, Round::Nearest)) + "%",
      look::bar({.kind = look::BarKind::Blue, .height = 16}, double(now.bonus), double(top.bonus)));
}

// What he adds besides his properties.
struct Gift {
  std::string icon, name;
  std::int64_t value;
};
Gift giftOf(const OfficerView& officer) {
  // Troops come first, so an officer with both values set shows only his troops.
  if (officer.cfg->daibing != 0)
    return {"meeple-army", getLang("commanderList_1081"), capacityOf(officer)};
  if (officer.cfg->fanrongdu == 0) return {"", "", 0};
  return {"village", getLang("commanderList_1082"), prosperityOf(officer)};
}

NodeRef gifts(const Bubbles& bubbles, const OfficerView& officer) {
  const auto gift = giftOf(officer);
  std::vector<NodeRef> boxes{
      figure(bubbles, gift.icon, gift.name, "+" + std::to_string(gift.value))};
  // The test asks for the effect with everything learned, the figure shows the present one. An
  // officer who has yet to learn the skill therefore gets the box already.
  if (strategicEffect(officer, INITIATIVE, Learned::Top) > 0) {
    boxes.push_back(figure(bubbles, "sprint", getLang("commanderList_1080"),
                           std::to_string(strategicEffect(officer, INITIATIVE))));
  }
  if (officer.isLogistics()) {
    auto style = look::quietText(16);
    style.width = 290;
    boxes.push_back(grow(row({richText(getLang("officer_logistics_text"), style)})));
  }
  return row({.gap = 10}, std::move(boxes));
}

NodeRef levelButton(const OfficerView& officer) {
  const auto id = officer.info.id;
  // Asked before the cap test, because an officer who can break his cap would otherwise get the
  // grey button. That button keeps its handler and still opens the upgrade window.
  if (CommanderListManager::canBreakLevelCap(officer))
    return wideButton("commanderList_1156", [id] { open(JuGuanTuPoMod{id}); });
  const bool isTop = officer.info.lv >= levelCap(officer.info.tuPoNum);
  auto button = wideButton(isTop ? "commanderList_1086" : "commanderList_1028",
                           [id] { open(NewCommanderUpgradeMod{id}); });
  button->setGrayLook(isTop);
  return button;
}

}  // namespace

NodeRef propertiesPage(const OfficerView& officer, const Bubbles& bubbles) {
  const auto lv = officer.info.lv, cap = levelCap(officer.info.tuPoNum);
  // Before the first breakthrough the bars measure against the present cap, after it against the
  // highest level of all.
  const auto farthest = officer.info.tuPoNum > 0 ? highestOfficerLevel() : cap;
  const auto now = propertiesOf(officer);
  const auto best = propertiesOf(atQuality(atLevel(officer, farthest), highestQuality(officer)));
  std::vector<NodeRef> lines{
      row({.gap = 12, .padding = {6, 0}},
          {make<Label>(getLang("common_lv"), look::bodyText(19, COLOR_7)),
           make<Label>(std::to_string(lv), look::titleText(40)),
           grow(look::bar({.kind = look::BarKind::Yellow}, lv, cap)),
           make<Label>(getLang("officer_cap", cap), look::bodyText(18, COLOR_7))})};
  // Takes properties two by two: with 4 of them i is 0, then 2. Adding 1 to i, not taking 1 from
  // the unsigned size, keeps an empty list from wrapping. now and best share the index, so both
  // must list the same properties in the same order.
  for (std::size_t i = 0; i + 1 < now.size(); i += 2) {
    lines.push_back(row({.gap = 10}, {propertyFigure(bubbles, now[i], best[i]),
                                      propertyFigure(bubbles, now[i + 1], best[i + 1])}));
  }
  lines.push_back(gifts(bubbles, officer));
  const auto aided = the<CommanderListManager>().adjutants.getBonuses(officer.info);
  if (!aided.empty())
    lines.push_back(
        centred(getLang("adjutant_bonus", propertyText(aided)), look::bodyText(16, COLOR_2)));
  return showcasePage(std::move(lines), levelButton(officer));
}

}  // namespace kite
