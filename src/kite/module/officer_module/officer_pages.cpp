#include "kite/module/officer_module/officer_pages.h"

#include "engine/sprite.h"
#include "kite/config/role.h"
#include "kite/event/officer.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/module/officer_module/officer_card.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

NodeRef page(std::vector<NodeRef> lines, NodeRef button) {
  lines.push_back(space());
  if (button) lines.push_back(row({std::move(button)}));
  return grow(
      look::panel({.gap = 18, .padding = {22, 18}, .along = Lie::Start, .across = Lie::Fill},
                  std::move(lines), look::picture::PanelKind::Brackets));
}

Ref<look::Button> dialogButton(const char* key, std::function<void()> pressed) {
  return look::button(getLang(key), std::move(pressed),
                      {.height = look::measure::hugeButton, .width = 340});
}

NodeRef figure(const std::string& icon, const std::string& name, const std::string& value,
               NodeRef below = {}) {
  auto head = row({.gap = 8}, {make<Sprite>(look::icon(icon, 26, {look::brassShades, 1, 2})),
                               grow(make<Label>(name, look::bodyText())),
                               make<Label>(value, look::bodyText(look::type::rowTitle))});
  return grow(column({.gap = 6, .across = Lie::Fill}, {head, std::move(below)}));
}

// As a part of what he could reach.
NodeRef propertyFigure(const OfficerProperty& now, const OfficerProperty& top) {
  const auto* row = config<ShuXingBiaoCfg>().find(now.propId);
  const auto whole = std::to_string(std::int64_t(rounded(double(now.bonus) / 100)));
  return figure(
      row ? row->icontype : "", row ? getLang(row->attrDes) : "", whole + "%",
      look::bar({.kind = look::BarKind::Blue, .height = 14}, double(now.bonus), double(top.bonus)));
}

NodeRef troopFigure(const OfficerView& officer) {
  return officer.isLogistics() ? figure("village", getLang("commanderList_1082"),
                                        "+" + std::to_string(prosperityOf(officer)))
                               : figure("meeple-army", getLang("commanderList_1081"),
                                        "+" + std::to_string(capacityOf(officer)));
}

NodeRef skillRow(const OfficerView& officer, const OfficerSkill& skill) {
  const bool isTop = skill.lv >= skill.top;
  auto learn = look::button(getLang(isTop ? "common_10075" : "commander_10020"),
                            [id = officer.info.id, pos = skill.pos] {
                              open(SkillLvUpMod{id, pos});
                            },
                            {.kind = look::ButtonKind::Blue, .width = 116});
  learn->setGray(isTop);
  return infoRow({.left = skillIcon(skill, look::measure::itemInRow),
                  .title = colored(getLang(skill.cfg->name), getQualityColor3b(skill.cfg->pinzhi)),
                  .text = skillText(skill),
                  .right = learn});
}

}  // namespace

NodeRef propertiesPage(const OfficerView& officer) {
  const auto top = atQuality(atLevel(officer, highestOfficerLevel()), highestQuality());
  const auto now = propertiesOf(officer), best = propertiesOf(top);
  const auto lv = officer.info.lv, highest = highestOfficerLevel();
  std::vector<NodeRef> lines{
      row({.gap = 12}, {make<Label>(getLang("common_lv"), look::quietText(19)),
                        make<Label>(std::to_string(lv), look::titleText(40)),
                        grow(look::bar({.kind = look::BarKind::Yellow}, lv, highest)),
                        make<Label>(std::to_string(highest), look::bodyText(19))})};
  constexpr float gap = 28;
  for (std::size_t i = 0; i + 1 < now.size(); i += 2) {
    lines.push_back(row(
        {.gap = gap}, {propertyFigure(now[i], best[i]), propertyFigure(now[i + 1], best[i + 1])}));
  }
  const bool leadsFirst = strategicEffect(officer, INITIATIVE, Learned::Top) > 0;
  const auto initiative = std::to_string(strategicEffect(officer, INITIATIVE));
  lines.push_back(row({.gap = gap}, {troopFigure(officer),
                                     leadsFirst ? figure("power-lightning",
                                                         getLang("commanderList_1080"), initiative)
                                                : space()}));
  lines.push_back(
      row({make<Label>("\"" + getLang(officer.cfg->mingyan) + "\"", look::quietText())}));
  auto button = dialogButton(lv < highest ? "commanderList_1009" : "commanderList_1086",
                             [id = officer.info.id] { open(NewCommanderUpgradeMod{id}); });
  button->setGray(lv >= highest);
  return page(std::move(lines), button);
}

NodeRef qualityPage(const OfficerView& officer) {
  const auto qual = officer.info.qual;
  const bool isTop = qual >= GENERAL_MAX_QUALITY;
  const auto next = atQuality(officer, isTop ? qual : qual + 1);
  const auto line = [&](const std::string& name, std::int64_t now, std::int64_t then) {
    if (isTop) return attributeLine(name, grouped(now));
    return attributeLine(name, grouped(now), grouped(then), "+" + grouped(then - now));
  };
  std::vector<NodeRef> lines{
      row({look::stars(std::min(next.info.qual, GENERAL_MAX_QUALITY), GENERAL_MAX_QUALITY, 56)}),
      officer.isLogistics()
          ? line(getLang("commanderList_1082"), prosperityOf(officer), prosperityOf(next))
          : line(getLang("commanderList_1081"), capacityOf(officer), capacityOf(next)),
      line(getLang("officer_level_limit"), skillLimit(qual), skillLimit(next.info.qual)),
      line(getLang("attr_zhanDouLi"), ratingOf(officer), ratingOf(next))};
  auto button = dialogButton(isTop ? "commanderList_1084" : "equip_advance",
                             [id = officer.info.id] { open(NewCommanderAdvanceMod{id}); });
  button->setGray(isTop);
  return page(std::move(lines), button);
}

NodeRef skillsPage(const OfficerView& officer) {
  std::vector<NodeRef> rows;
  for (const auto& skill : skillsOf(officer)) rows.push_back(skillRow(officer, skill));
  return page(std::move(rows), nullptr);
}

}  // namespace kite
