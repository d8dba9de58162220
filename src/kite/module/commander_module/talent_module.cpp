#include "kite/core/number.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/build/build.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

void askToReset(TalentTree tree) {
  const auto price = [tree] {
    return resetPrice(tree, the<CommanderManager>().talents.getTalentReset());
  };
  const bool isTree = tree == TalentTree::Breakthrough;
  ask({.name = isTree        ? "SLGTalentPanel.reset"
               : price() > 0 ? "ZHGTalentPanel.reset"
                             : "ZHGTalentPanel.noCostGoldReset",
       .text = price() > 0 ? getLang("talent_3", price()) : getLang("talent_12"),
       .still = [price, told = price()] { return price() == told; },
       .yes = [tree] { the<CommanderManager>().talents.reqTalentResetReq(tree); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

NodeRef points(const char* text, Points kind) {
  return look::pill({make<Label>(getLang(text), look::quietText()),
                     make<Label>(grouped(the<CommanderManager>().talents.getTalentPoint(kind)),
                                 look::titleText(22))},
                    44);
}

NodeRef resetButton(TalentTree tree) {
  return wideButton(
      "talent_reset", [tree] { askToReset(tree); }, look::ButtonKind::Red, 140);
}

NodeRef unitsBar() {
  return look::bottomBar({helpButton("ZHGTalentPanel:onClickTips", "rwtianfutips"),
                          points("talent_troopPoints", TroopPoints),
                          points("talent_unitPoints", UnitPoints), space(),
                          resetButton(TalentTree::Units)});
}

NodeRef treeBar() {
  return look::bottomBar({helpButton("SLGTalentPanel:onClickTips", "silingtianfutips"),
                          points("talent_2", TreePoints), space(),
                          resetButton(TalentTree::Breakthrough)});
}

// "Tank attack 1% > 1.25%", for each thing that the talent gives.
std::string gives(std::int32_t talent, std::int32_t level) {
  const auto line = [=](const std::string& name, std::string now, std::string next) {
    return name + "  " + colored(now, COLOR_1, COLOR_7) +
           (level < MaxLv ? "  >  " + colored(next, COLOR_2, COLOR_7) : "");
  };
  if (talent == TroopTalent)
    return line(getLang("talent_8"), grouped(talentTroops(level)),
                grouped(talentTroops(level + 1)));
  std::string lines;
  const auto* orders = talent == ADD_WEAPON_COUNT ? config<SkillCfg>().find(talent) : nullptr;
  if (orders && !orders->xiaoguo.empty()) {
    const auto each = orders->xiaoguo.front().count;
    lines = line(getLang("talent_orders"), "+" + grouped(each * level),
                 "+" + grouped(each * (level + 1)));
  }
  const auto now = talentBonus(talent, level),
             next = talentBonus(talent, std::min(level + 1, MaxLv));
  for (std::size_t at = 0; at < next.size(); ++at) {
    const auto* property = config<ShuXingBiaoCfg>().find(next[at].id);
    if (!property) continue;
    lines += (lines.empty() ? "" : "\n") +
             line(getLang(property->attrDes),
                  propertyText(property->id, at < now.size() ? double(now[at].count) : 0),
                  propertyText(property->id, double(next[at].count)));
  }
  return lines;
}

NodeRef talentRow(const RoleTianfuCfg& talent) {
  const auto level = the<CommanderManager>().talents.getTalentInfo(talent.id);
  auto raise = look::button(
      "+1", [id = talent.id] { the<CommanderManager>().talents.reqTalentAddPointReq(id); },
      {.height = look::measure::largeButton, .width = 92});
  raise->setName("talent" + grouped(talent.id));
  raise->setGray(!the<CommanderManager>().talents.canRaise(talent.id));
  auto lines =
      column({.gap = 5, .across = Lie::Fill},
             {richText(getLang(talent.name), look::bodyText(look::type::rowTitle, COLOR_5)),
              richText(gives(talent.id, level)),
              look::bar({.kind = look::BarKind::Blue}, level, MaxLv,
                        getLang("common_10065", level, MaxLv))});
  return look::listRow(
      {look::item(talent.id == TroopTalent ? 5 : 4, talent.icon, {}, 100), grow(lines), raise},
      look::picture::RowKind::Normal, 140);
}

NodeRef talents() {
  Nodes rows;
  for (const auto& talent : config<RoleTianfuCfg>()) rows.push_back(talentRow(talent));
  return section(std::move(rows));
}

NodeRef nodeIcon(const SkillCfg& skill, float side) {
  const auto level = the<CommanderManager>().talents.getTalentInfo(skill.id);
  auto icon =
      look::item(skill.pinzhi, skill.icon, getLang("common_10065", level, skill.lv_max), side);
  setGray(*icon,
          level == 0 &&
              !canRaiseTalent(skill.id, the<CommanderManager>().talents.getTalentInfo(), role()));
  return icon;
}

NodeRef nodeCard(const SkillCfg& skill) {
  auto card =
      column({.gap = 4, .width = 140},
             {withDot(nodeIcon(skill, 84), the<CommanderManager>().talents.canRaise(skill.id)),
              make<Label>(getLang(skill.name), look::bodyText(16))});
  onTap(*card, [id = skill.id] { open(SlgTalentMod{id}); });
  return card;
}

NodeRef tree() {
  std::map<std::int32_t, Nodes> layers;
  for (const auto& node : config<SilingTianfuCfg>())
    if (const auto* skill = config<SkillCfg>().find(node.id))
      layers[node.cengji].push_back(nodeCard(*skill));
  Nodes lines;
  for (auto& [layer, cards] : layers) {
    if (!lines.empty()) lines.push_back(row({brassIcon("plain-arrow", 24)}));
    lines.push_back(row({.gap = 8}, std::move(cards)));
  }
  return section(std::move(lines), 9);
}

NodeRef nodeSheet(const SlgTalentMod& mod) {
  const auto* node = config<SilingTianfuCfg>().find(mod.id);
  const auto* skill = config<SkillCfg>().find(mod.id);
  if (!node || !skill) return nullptr;
  const auto& manager = the<CommanderManager>();
  const auto level = manager.talents.getTalentInfo(mod.id);
  Nodes parts{presented(skill->pinzhi, nodeIcon(*skill, 120), getLang(skill->name))};
  if (level > 0) parts.push_back(centred(skillText(mod.id, level), look::bodyText()));
  if (level >= skill->lv_max) return sheet(std::move(parts));
  parts.push_back(
      centred(getLang("talent_next", skillText(mod.id, level + 1)), look::bodyText(18, COLOR_2)));
  for (const auto& [first, needed] : unmetTalents(mod.id, manager.talents.getTalentInfo()))
    if (const auto* before = config<SkillCfg>().find(first))
      parts.push_back(
          condition(getLang("prosperity_needsBuilding", getLang(before->name), needed), false));
  if (role().SilingDengJi < node->lv_kaiqi)
    parts.push_back(condition(getLang("commander_10252", node->lv_kaiqi), false));
  auto learn = wideButton(
      "talent_learn", [id = mod.id] { the<CommanderManager>().talents.reqTalentAddPointReq(id); });
  learn->setGray(!manager.talents.canRaise(mod.id));
  parts.push_back(row({.gap = 12}, {points("talent_2", TreePoints), learn}));
  return sheet(std::move(parts));
}

bool isTreeOpen() {
  if (the<CommanderTuPoManager>().getTaskStateByType(Chain::Talents)) return true;
  the<TipsWordManager>().showKey("talent_treeClosed");
  return false;
}

const auto changes =
    messages<TalentInfoRsp, TalentAddPointRsp, TalentResetRsp, TalentStatusNotify>();

const auto window = dataWindow<TalentMod>(
    {.title = "talent_1",
     .tabs = {{"commander_10247", scrollPage(talents, unitsBar)},
              {.label = "commander_10248", .page = scrollPage(tree, treeBar), .gate = isTreeOpen}},
     .refreshOn = changes});
const auto learn = sheetWindow<SlgTalentMod>(
    {.title = "talent_title", .content = nodeSheet, .refreshOn = changes});

}  // namespace
}  // namespace kite
