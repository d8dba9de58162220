/*
 * Draws what the tabs show of a single carrier: the step to its next level, its aptitudes with
 * reroll and next mark, and its refit, besides the buttons that explain its skills. The functions
 * work on the Carrier they are given and ask the managers for what lies outside it, such as an
 * undecided reroll, running events or a permit. They change nothing themselves: buttons send
 * requests or open the result window, and new values appear when the page is built again. Chances
 * are whole numbers in 1/10000 until they are put into text.
 */
#include "kite/module/ship_module/ship_pages.h"

#include "kite/core/number.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/activity/special/ids.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// An unknown property gives a shared empty row instead of null, so callers can read its fields
// without a check.
const ShuXingBiaoCfg& propertyRow(std::int32_t id) {
  static const ShuXingBiaoCfg none;
  const auto* row = RoleManager::getPropertyCfgById(id);
  return row ? *row : none;
}

// An aptitude with a bar, its value, which may have colors, and something to do with it.
NodeRef aptitudeLine(std::int32_t proId, NodeRef bar, const std::string& value, float valueWidth,
                     float height, NodeRef right = nullptr) {
  const auto& property = propertyRow(proId);
  auto name = look::bodyText(17, COLOR_7), digits = look::bodyText(17);
  // Fixed widths for name and value make the bars of lines drawn with the same valueWidth start
  // and end at the same places.
  name.width = 120;
  digits.width = valueWidth;
  digits.align = TextAlign::Right;
  return look::pill({brassIcon(property.icontype, 24), make<Label>(getLang(property.attrDes), name),
                     grow(std::move(bar)), richText(value, digits), std::move(right)},
                    height);
}

NodeRef skillButton(const SkillCfg& skill, std::int64_t level, const char* caption,
                    const std::string& more) {
  auto icon = look::item(skill.pinzhi, skill.icon, {}, 58);
  if (level > 0) icon->setLevel(getLang("codeWord_132", level));
  // The text is put together now and copied into the tap, so the tap needs neither the skill nor
  // the carrier later on.
  const std::string text = colored(getLang(skill.name), getQualityColor3b(skill.pinzhi)) + "\n" +
                           getLang(skill.dec) + "\n" + more;
  return captioned(icon, getLang(caption),
                   [text] { the<AlertManager>().showPureTextTipsAlert({"shipSkill", text}); });
}

// A buff that has run out counts as none, so a pointer that is not null means that time is left.
const PlayerBuff* permit() {
  const auto* buff = the<CommanderManager>().buffs.getBuffInfoByType(activity::HUAN_DAI_BUFF_ID);
  return buff && CommanderBuffs::buffLeft(*buff) > 0 ? buff : nullptr;
}

// Nothing raises a chance above the certain.
std::int32_t markBonus(const Carrier& ship) {
  const auto bonus =
      activity::carrierBonus(the<ActivityManager>().running(), permit(), ship.data.grade);
  // The bonus is cut to what is missing from 10000: a chance of 9500 with a bonus of 1000 gets
  // 500, and 3000 gets the full 1000. The bonus must not be negative, since clamp needs its bounds
  // in order.
  return std::clamp(10000 - generationChance(*ship.row, ship.data.grade), 0, bonus);
}

// What raises the chance of the next mark. Rates are in 1/10000.
void tellOfBonus(std::int32_t own, std::int32_t bonus) {
  // From 1/10000 to percent: 3000 with a bonus of 1000 reads 30 and 40.
  const double from = double(own) / 100, to = double(own + bonus) / 100;
  const auto* buff = permit();
  const bool isEvent = the<ActivityManager>().isRunning(GameDef::YYHD_ACT_12181_ID);
  // One source must exist, or there is nothing to tell. The event goes before the permit; the
  // permit's text adds the time left and reads the buff, which this check has shown to be there.
  if (!isEvent && !buff) return;
  the<AlertManager>().showPureTextTipsAlert(
      {"ShipPages:markBonus",
       isEvent ? getLang("ship_195", from, to)
               : getLang("activity_1949", from, to, formatTime(CommanderBuffs::buffLeft(*buff)))});
}

NodeRef lines(std::vector<NodeRef> all) {
  return column({.gap = 4, .across = Align::Fill}, std::move(all));
}

// With what a reroll offers in its place.
NodeRef rolledLine(const Carrier& ship, const ShipQuality& quality, const ShipChange* offer) {
  const auto highest = highestQuality(*ship.row, quality.proId, ship.data.grade);
  auto bar = look::bar({.kind = look::BarKind::Blue, .height = 14}, quality.qualityValue, highest);
  std::string value = grouped(quality.qualityValue);
  // Without an offer the loop runs over an empty list. The conditional makes a temporary list in
  // both cases, and the loop keeps it alive.
  for (const auto& other : offer ? offer->qualityList : std::vector<ShipQuality>()) {
    if (other.proId != quality.proId) continue;
    // A loss and a gain differ in color, and an equal value counts as a gain. From 120 to 150 with
    // a highest of 200, the line reads 120 → 150 / 200.
    value += " → " + colored(grouped(other.qualityValue),
                             other.qualityValue < quality.qualityValue ? COLOR_6 : COLOR_2);
    bar->setAhead(other.qualityValue, highest);
  }
  // An offer adds a second number, so the value gets more width and the line more height.
  return aptitudeLine(quality.proId, bar, value + colored(" / " + grouped(highest), COLOR_7),
                      offer ? 190 : 150, offer ? 40 : 32);
}

}  // namespace

NodeRef shipSkillButton(const Carrier& ship) {
  const auto* skill = shipSkill(ship);
  // A carrier without a skill gives null, which the caller has to allow for.
  if (!skill) return nullptr;
  return skillButton(*skill, shipSkillLevel(ship), "ship_skill",
                     getLang("ship_skill_rises", ship.row->x_skill));
}

NodeRef hiddenSkillButton(const Carrier& ship) {
  constexpr int leastQuality = 4;
  const auto& hidden = ship.row->yincang_skill;
  // The table may list several hidden skills; the first one is shown.
  const auto* skill = hidden.empty() ? nullptr : config<SkillCfg>().find(hidden.front());
  if (!skill || ship.row->color < leastQuality || isFantiGloal()) return nullptr;
  auto button = skillButton(*skill, 0, "ship_hidden_skill", getLang("ship_hidden_skill_text"));
  // At mark 0 the skill is shown in gray, so the player can already read about it.
  if (ship.data.grade == 0) setGray(*button, true);
  return button;
}

NodeRef aptitudeLines(const Carrier& ship) {
  // This is null unless a reroll waits for a decision; rolledLine then shows the present values
  // alone.
  const auto* offer = the<ShipManager>().getRemainQualityList(ship.data.index);
  Nodes aptitudes;
  for (const auto& quality : ship.data.qualityList)
    aptitudes.push_back(rolledLine(ship, quality, offer));
  return lines(std::move(aptitudes));
}

std::int32_t nextMarkChance(const Carrier& ship) {
  return generationChance(*ship.row, ship.data.grade) + markBonus(ship);
}

NodeRef nextMarkRow(const Carrier& ship, std::function<void()> pressed) {
  // At the highest mark there is no next one, so the note takes the place of chance, bar and
  // button.
  if (ship.data.grade >= ship.row->generation) return note(getLang("ship_114"));
  const auto progress = ship.data.resetExp;
  // Both numbers are copied into the help button, so its text fits the chance shown in this row
  // even if the bonus ends meanwhile.
  const auto own = generationChance(*ship.row, ship.data.grade), bonus = markBonus(ship);
  auto change = look::button(getLang("ship_change_mark"), std::move(pressed));
  // The bar is full at 100, and below that the button is gray.
  change->setGray(progress < 100);
  auto bar =
      look::bar({.kind = look::BarKind::Yellow}, progress, 100, getLang("ship_105", progress));
  auto help = look::helpButton([=] { tellOfBonus(own, bonus); });
  help->setName("markBonus");
  const auto chance = getLang("ship_106", double(nextMarkChance(ship)) / 100);
  return row({.gap = 14}, {grow(column({.gap = 4, .across = Align::Fill},
                                       {row({.gap = 10}, {make<Label>(chance, look::quietText()),
                                                          bonus > 0 ? NodeRef(help) : nullptr}),
                                        bar})),
                           change});
}

Step shipUpgrade(const Carrier& ship) {
  const auto* next = nextShipLevel(ship);
  // The later values come from a copy of the carrier with nothing but its level raised, put
  // through the same functions as the present ones. At the top level the copy stays equal to the
  // carrier.
  auto raised = ship;
  if (next) raised.data.level = next->id;
  const auto then = getKeysAndValues(raised);

  // From level 12 to 13 this gives 12, 13 and +1. Without a next level, just the present value is
  // shown.
  const auto line = [&](const char* name, std::int64_t now, std::int64_t later, const char* icon) {
    const auto text = [](std::int64_t number) { return formatNumber(double(number)); };
    return next
               ? attributeLine(getLang(name), text(now), text(later), "+" + text(later - now), icon)
               : attributeLine(getLang(name), text(now), "", "", icon);
  };
  Step step{.lines = {line("attr_dengJi", ship.data.level, raised.data.level, "upgrade"),
                      line("attr_zhanDouLi", shipStrength(ship), shipStrength(raised),
                           "power-lightning")}};
  const auto skillLevel = shipSkillLevel(ship), skillThen = shipSkillLevel(raised);
  // A skill is listed when this level raises it. At the top both levels are equal, so the line is
  // left out.
  if (const auto* skill = shipSkill(ship); skill && skillThen > skillLevel)
    step.lines.push_back(line(skill->name.c_str(), skillLevel, skillThen, "upgrade"));
  constexpr float barWidth = 90;
  // These lines have no bar, so an empty box of the same width keeps their figures in line with
  // the properties below. This must happen before those are added, as they bring a bar of their
  // own.
  for (auto& shown : step.lines)
    shown = row({.gap = 8}, {grow(shown), stack({.width = barWidth}, {})});
  for (const auto& [id, value, scale] : getKeysAndValues(ship)) {
    const auto same =
        std::find_if(then.begin(), then.end(), [&](auto& stat) { return stat.id == id; });
    // `same` is read only when there is a next level. It relies on the raised carrier having each
    // property that the present one has.
    auto figures = propertyLine(id, value, next ? std::optional(same->value) : std::nullopt);
    step.lines.push_back(row(
        {.gap = 8}, {grow(figures), look::bar({look::BarKind::Blue, barWidth, 14}, value, scale)}));
  }
  step.hasButton = next != nullptr;
  if (next)
    step.needs = needsOf(next->cost);
  else
    step.lines.push_back(note(getLang("ship_top")));
  return step;
}

// Nothing is left that new qualities could bring.
static bool isPerfect(const Carrier& ship) {
  // The mark counts too: a higher mark can raise the limits, so full values at a lower mark are
  // not yet the end.
  return ship.data.grade >= ship.row->generation &&
         std::ranges::all_of(ship.data.qualityList, [&](auto& quality) {
           return quality.qualityValue >= highestQuality(*ship.row, quality.proId, ship.data.grade);
         });
}

NodeRef shipQualityPage(const Carrier& ship) {
  const auto index = ship.data.index;
  const auto toResult = [=] { open(ShipQualityResultMod{index}); };
  Nodes content{aptitudeLines(ship), nextMarkRow(ship, toResult)};
  // An open offer must be decided first, so the page ends here with a button to the result and
  // without a reroll.
  if (the<ShipManager>().getRemainQualityList(index))
    return showcasePage(std::move(content), wideButton("ship_decide", toResult));
  if (const auto* materials = config<HMgzcailiaoCfg>().find(ship.data.id)) {
    Step reroll{.needs = needsOf(materials->xilian)};
    // The whole step is replaced, so the cost goes as well and the reason stands in its place.
    if (isPerfect(ship)) reroll = {.blocked = getLang("ship_perfect")};
    content.push_back(grow(stepPart(reroll, "ship_reroll",
                                    [=] { the<ShipManager>().reqShipQualityChange(index, 0); })));
  }
  return showcasePage(std::move(content));
}

NodeRef shipRefitPage(const Carrier& ship) {
  const auto* materials = config<HMgzcailiaoCfg>().find(ship.data.id);
  if (!materials || materials->cailiao.empty()) return nullptr;
  // The first entry sets both the cost and how much a refit adds, for each aptitude alike. That is
  // why the cost appears once, below the lines.
  const auto& [cost, adds] = materials->cailiao.front();
  const auto needs = needsOf(cost);
  std::vector<NodeRef> content;
  for (const auto& quality : ship.data.qualityList) {
    const auto* stage = getShipGaiZaoCfg(quality.proId, quality.gaizaoValue);
    // The refit value is shown in the color of the stage it has reached, or in that of 1 when it
    // has no stage.
    const std::string value =
        grouped(quality.qualityValue) +
        colored(" +" + grouped(quality.gaizaoValue), getQualityColor3b(stage ? stage->id : 1));
    auto raise = look::roundButton(
        "health-normal",
        [=, index = ship.data.index, proId = quality.proId] {
          // The aptitude is named by its property id, not by its line, so the request does not
          // depend on the order shown.
          payFor(needs, [=] { the<ShipManager>().reqShipGaiZao(index, proId, 1); });
        },
        look::ButtonKind::Green);
    // Gray when a refit would add nothing: if the value is 200 and refitted gives 200 again, there
    // is nothing to pay for.
    raise->setGray(refitted(quality.proId, quality.gaizaoValue, adds) <= quality.gaizaoValue);
    auto bar = look::bar({.height = 14}, quality.gaizaoValue, highestRefit(quality.proId));
    content.push_back(aptitudeLine(quality.proId, bar, value, 110, 64, raise));
  }
  return showcasePage({lines(std::move(content)), note(getLang("ship_fleet_aptitude")),
                       look::sectionHead(getLang("ship_refit_cost", adds)), costStrip(needs)});
}

}  // namespace kite
