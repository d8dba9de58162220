/*
 * Builds the page of an officer's properties, troops, initiative and level, and the window that
 * raises his level by one. The page measures each property against a copy of him at the highest
 * level and quality, while the window compares him with a copy one level up. The page's button
 * passes only his id; the window looks him up again, shows the price and sends the request.
 */
#include "kite/module/officer_module/properties.h"

#include "engine/sprite.h"
#include "kite/config/role.h"
#include "kite/event/officer.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/message/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/step_window.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

std::string percent(std::int64_t hundredths) {
  // Takes hundredths of a percent and shows whole ones: 1234 becomes 12.34 and then 12%.
  return std::to_string(std::int64_t(rounded(double(hundredths) / 100))) + "%";
}

NodeRef figure(const std::string& icon, const std::string& name, const std::string& value,
               NodeRef below = {}) {
  auto head = row({.gap = 8}, {make<Sprite>(look::icon(icon, 26, {look::brassShades, 1, 2})),
                               grow(make<Label>(name, look::bodyText())),
                               make<Label>(value, look::bodyText(look::type::rowTitle))});
  // The figures for troops and initiative leave below empty; only the property bars fill it.
  return grow(column({.gap = 6, .across = Lie::Fill}, {head, std::move(below)}));
}

// As a part of what he could reach.
NodeRef propertyBar(const OfficerProperty& now, const OfficerProperty& top) {
  // A property without a row keeps its value and bar, but has neither icon nor name.
  const auto* row = config<ShuXingBiaoCfg>().find(now.propId);
  return figure(
      row ? row->icontype : "", row ? getLang(row->attrDes) : "", percent(now.bonus),
      look::bar({.kind = look::BarKind::Blue, .height = 14}, double(now.bonus), double(top.bonus)));
}

// Takes the officer by value, so the caller's view keeps its real level and quality.
OfficerView atHisBest(OfficerView officer) {
  officer.info.lv = highestOfficerLevel();
  officer.info.qual = highestQuality();
  return officer;
}

NodeRef troopFigure(const OfficerView& officer) {
  return officer.isLogistics() ? figure("village", getLang("commanderList_1082"),
                                        "+" + std::to_string(prosperityOf(officer)))
                               : figure("meeple-army", getLang("commanderList_1081"),
                                        "+" + std::to_string(capacityOf(officer)));
}

std::optional<Step> nextLevel(const NewCommanderUpgradeMod& mod) {
  const auto officer = the<CommanderListManager>().getCommanderDetailInfo(mod.id);
  // Somebody not yet recruited or already at the highest level has no step, so the level asked for
  // below never passes the highest.
  if (!officer || !officer->recruit || officer->info.lv >= highestOfficerLevel()) return {};
  const auto raised = atLevel(*officer, officer->info.lv + 1);
  // The price belongs to the level that is reached: going from 9 to 10 costs levelPrice(10).
  Step step{.now = officerCard(*officer),
            .next = officerCard(raised),
            .needs = levelPrice(raised.info.lv)};
  const auto now = propertiesOf(*officer), next = propertiesOf(raised);
  for (std::size_t i = 0; i < now.size(); ++i) {
    // Properties without a base value are left out. The same index is used in both lists, which
    // therefore have to match in order.
    if (now[i].base > 0)
      step.lines.push_back(
          propertyLine(now[i].propId, double(now[i].bonus), double(next[i].bonus)));
  }
  return step;
}

const auto upgrade = stepWindow<NewCommanderUpgradeMod>(
    {.title = "commanderList_1009",
     .button = "common_upgrade_text",
     .step = nextLevel,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpgrade(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpgradeRsp, BagChangeNotify>()});

}  // namespace

NodeRef propertiesPage(const OfficerView& officer) {
  // Both lists come from the same officer, so equal positions stand for the same property, now and
  // at his best.
  const auto now = propertiesOf(officer), top = propertiesOf(atHisBest(officer));
  std::vector<NodeRef> lines;
  // Two bars in a line; the bound keeps i + 1 inside the list. Four properties give the lines for
  // i = 0 and i = 2.
  for (std::size_t i = 0; i + 1 < now.size(); i += 2) {
    lines.push_back(
        row({.gap = 28}, {propertyBar(now[i], top[i]), propertyBar(now[i + 1], top[i + 1])}));
  }
  // The effect at Learned::Top decides whether the figure appears, but the value shown comes from
  // the call without it. So an officer who can still gain initiative has the figure too; for
  // others space() takes its place beside the troops.
  const auto initiative = strategicEffect(officer, INITIATIVE, Learned::Top) > 0
                              ? figure("power-lightning", getLang("commanderList_1080"),
                                       std::to_string(strategicEffect(officer, INITIATIVE)))
                              : space();
  lines.push_back(row({.gap = 28}, {troopFigure(officer), initiative}));

  // The same bound as in nextLevel(), so the button turns gray at the level from which the window
  // has no step to offer.
  const bool isTop = officer.info.lv >= highestOfficerLevel();
  auto level =
      row({.gap = 10},
          {make<Label>(getLang("common_lv"), look::quietText(19)),
           make<Label>(std::to_string(officer.info.lv), look::titleText(40)),
           make<Label>("/ " + std::to_string(highestOfficerLevel()), look::quietText(19))});
  auto button = look::button(getLang(isTop ? "commanderList_1086" : "common_upgrade_text"),
                             [id = officer.info.id] { open(NewCommanderUpgradeMod{id}); },
                             {.height = look::measure::hugeButton, .width = 340});
  button->setGray(isTop);
  lines.push_back(space());
  lines.push_back(row({button}));
  // Built after the figures but put in front of them, so the level heads the page.
  lines.insert(lines.begin(), level);
  return grow(
      look::panel({.gap = 20, .padding = {22, 18}, .along = Lie::Start, .across = Lie::Fill},
                  std::move(lines), look::picture::PanelKind::Brackets));
}

}  // namespace kite
