/*
 * Shows the commander's talents in two tabs: a list for units, and a tree that appears after the
 * breakthrough. Levels and points are read from the talent manager whenever a page is drawn.
 * Buttons merely send requests; the answers, gathered in one set of messages, redraw both the
 * window and the sheet of a single tree node. In the list a talent is raised in its row and
 * explained in a popup, while a node of the tree opens a sheet that shows either its unmet
 * conditions or the button to learn it.
 */
#include "kite/core/number.h"
#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

void askToReset(TalentTree tree) {
  // A lambda, because the price is needed both now and later, when it may have changed.
  const auto price = [tree] {
    return resetPrice(tree, the<CommanderManager>().talents.getTalentReset());
  };
  // The price the player was told is kept and compared with a fresh one: told 100 and now 200
  // makes still false. For units a paid and a free reset ask under separate names, while the
  // breakthrough tree has one name for both.
  ask({.name = tree == TalentTree::Breakthrough ? "SLGTalentPanel.reset"
               : price() > 0                    ? "ZHGTalentPanel.reset"
                                                : "ZHGTalentPanel.noCostGoldReset",
       .text = price() > 0 ? getLang("talent_3", price()) : getLang("talent_12"),
       .still = [price, told = price()] { return price() == told; },
       .yes = [tree] { the<CommanderManager>().talents.reqTalentResetReq(tree); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, price()}});
}

NodeRef points(const char* text, Points kind) {
  return look::pill({make<Label>(getLang(text), look::quietText()),
                     make<Label>(grouped(the<CommanderManager>().talents.getTalentPoint(kind)),
                                 look::titleText(22))},
                    44);
}

NodeRef resetButton(TalentTree tree) {
  const auto& levels = the<CommanderManager>().talents.getTalentInfo();
  // The reset is tried out on a copy, and the button is gray if that removes no entry. This relies
  // on resetTalents dropping entries and not setting them to 0.
  auto after = levels;
  resetTalents(after, tree);
  auto reset = wideButton("talent_reset", [tree] { askToReset(tree); }, look::ButtonKind::Red, 140);
  reset->setGray(after.size() == levels.size());
  return reset;
}

// Handed to scrollPage as a function, like treeBar, so the points and the state of the reset
// button are read when the bar is made.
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

// How many units more an order may have; 0: the talent is for something else.
std::int64_t talentOrders(std::int32_t talent, std::int32_t level) {
  // The skill is looked up under the talent's own id, and its first effect alone counts: 2 units
  // at level 3 give 6.
  const auto* row = talent == ADD_WEAPON_COUNT ? config<SkillCfg>().find(talent) : nullptr;
  return row && !row->xiaoguo.empty() ? row->xiaoguo.front().count * level : 0;
}

// "Tank attack 1% → 1.25%", for each thing that the talent gives.
std::string gives(std::int32_t talent, std::int32_t level) {
  // The arrow and the next value are dropped at MaxLv, so the calls below may pass a value worked
  // out for a level that does not exist.
  const auto line = [=](const std::string& name, std::string now, std::string next) {
    return name + "  " + colored(now, COLOR_1, COLOR_7) +
           (level < MaxLv ? "  →  " + colored(next, COLOR_2, COLOR_7) : "");
  };
  // Troops follow their own formula, and this talent returns before orders and bonuses are looked
  // at.
  if (talent == TroopTalent)
    return line(getLang("talent_8"), grouped(talentTroops(level)),
                grouped(talentTroops(level + 1)));
  std::string lines;
  // Asked for the next level, because level 0 gives 0 orders and would hide the line until the
  // talent is learned.
  if (const auto orders = talentOrders(talent, level + 1); orders > 0)
    lines = line(getLang("talent_orders"), "+" + grouped(talentOrders(talent, level)),
                 "+" + grouped(orders));
  // The next level is capped, so at MaxLv both lists are equal and the names still appear. They
  // are paired by position, and what the present level lacks counts as 0.
  const auto now = talentBonus(talent, level),
             next = talentBonus(talent, std::min(level + 1, MaxLv));
  for (std::size_t at = 0; at < next.size(); ++at) {
    const auto* property = config<ShuXingBiaoCfg>().find(next[at].id);
    // A property without a row leaves no blank line, as the line break is added together with the
    // text.
    if (!property) continue;
    lines += (lines.empty() ? "" : "\n") +
             line(getLang(property->attrDes),
                  propertyText(property->id, at < now.size() ? double(now[at].count) : 0),
                  propertyText(property->id, double(next[at].count)));
  }
  return lines;
}

// What a talent gives now, and at its next level.
void showTalent(const engine::Owner& window, const RoleTianfuCfg& talent) {
  const bool isForTroops = talent.id == TroopTalent;
  const auto level = the<CommanderManager>().talents.getTalentInfo(talent.id);
  const auto now = talentBonus(talent.id, level),
             next = talentBonus(talent.id, std::min(level + 1, MaxLv));
  // Both lists are filled side by side whatever the level; at MaxLv the coming one is simply not
  // put into the sheet.
  Nodes current, coming;
  if (isForTroops) {
    current = {
        attributeLine(getLang("talent_8"), "+" + grouped(talentTroops(level)), {}, {}, "minions")};
    // Tells the present troops and what the next level adds: 300 now and 340 then are given as 300
    // and 40.
    coming = {note(
        getLang("talent_11", talentTroops(level), talentTroops(level + 1) - talentTroops(level)))};
  }
  if (const auto orders = talentOrders(talent.id, level + 1); orders > 0) {
    const auto have = "+" + grouped(talentOrders(talent.id, level));
    current.push_back(attributeLine(getLang("talent_orders"), have, {}, {}, "factory"));
    coming.push_back(
        attributeLine(getLang("talent_orders"), have, "+" + grouped(orders), {}, "factory"));
  }
  for (std::size_t at = 0; at < next.size(); ++at) {
    const double value = at < now.size() ? double(now[at].count) : 0;
    current.push_back(propertyLine(next[at].id, value));
    coming.push_back(propertyLine(next[at].id, value, double(next[at].count)));
  }
  if (coming.empty()) coming.push_back(note(gives(talent.id, level)));
  Nodes parts{presented(isForTroops ? 5 : 4,
                        look::item(isForTroops ? 5 : 4, talent.icon,
                                   getLang("common_10065", level, MaxLv), 120),
                        getLang(talent.name)),
              inColumns(std::move(current), 2)};
  if (level < MaxLv)
    parts.insert(parts.end(),
                 {look::sectionHead(getLang("talent_10")), inColumns(std::move(coming), 1)});
  // Being at the maximum goes before the note for troops, so the troop talent shows one or the
  // other.
  if (level >= MaxLv || isForTroops)
    parts.push_back(note(getLang(level >= MaxLv ? "common_10020" : "talent_9")));
  // The popup must be closed under the name it was opened with. The name is a string literal, so
  // the pointer kept by the callback stays valid after this function returns.
  const auto* name = isForTroops ? "TalentTroopsAlert" : "TalentWeaponAlert";
  popup(window, name,
        look::dialog({.title = getLang("talent_title"), .closed = [name] { closePopup(name); }},
                     sheet(std::move(parts))));
}

NodeRef talentRow(const engine::Owner& window, const RoleTianfuCfg& talent) {
  const auto level = the<CommanderManager>().talents.getTalentInfo(talent.id);
  constexpr std::int32_t atOnce = 10;
  const auto most = the<CommanderManager>().talents.mostPoints(talent.id);
  // The button made here outlives this call, so its own callback copies the id and the points,
  // although the helper around it works by reference.
  const auto raiseBy = [&](std::int32_t points, const char* name) {
    auto button = look::button("+" + std::to_string(points),
                               [id = talent.id, points] {
                                 the<CommanderManager>().talents.reqTalentAddPointReq(id, points);
                               },
                               {.height = 56, .width = 92});
    // The prefix tells the two buttons of a row apart: talent7 raises by one, talents7 by several.
    button->setName(name + std::to_string(talent.id));
    // With no points to spend the first button stays in place but gray, so the row keeps its
    // shape.
    button->setGray(most < points);
    return button;
  };
  // The second button spends up to 10 points at once: with 4 possible it reads +4, with 25 it
  // reads +10. With 1 or none it is left out, as it would repeat the first.
  auto raise = column(
      {.gap = 6},
      {raiseBy(1, "talent"), most > 1 ? raiseBy(std::min(most, atOnce), "talents") : nullptr});
  auto lines =
      column({.gap = 5, .across = Align::Fill},
             {richText(getLang(talent.name), look::bodyText(look::type::rowTitle, COLOR_5)),
              richText(gives(talent.id, level)),
              look::bar({.kind = look::BarKind::Blue}, level, MaxLv, outOf(level, MaxLv))});
  auto about = row({.gap = 12}, {look::item(talent.id == TroopTalent ? 5 : 4, talent.icon, {}, 100),
                                 grow(lines)});
  // The tap belongs to the left part and not to the whole row, apart from the raise buttons. The
  // talent is copied into the callback, but the window is held by reference and must outlive the
  // row.
  onTap(*about, [&window, talent] { showTalent(window, talent); },
        {.look = TapStyle::Look::Bright});
  return look::listRow({grow(about), raise}, look::picture::RowKind::Normal, 140);
}

NodeRef talents(const engine::Owner& window) {
  Nodes rows;
  // The order of the rows is that of the config table.
  for (const auto& talent : config<RoleTianfuCfg>()) rows.push_back(talentRow(window, talent));
  return section(std::move(rows));
}

NodeRef nodeIcon(const SkillCfg& skill, float side) {
  const auto level = the<CommanderManager>().talents.getTalentInfo(skill.id);
  auto icon =
      look::item(skill.pinzhi, skill.icon, getLang("common_10065", level, skill.lv_max), side);
  // A learned node keeps its color even if it cannot be raised now; gray is for level 0 while
  // raising is not possible.
  setGray(*icon,
          level == 0 &&
              !canRaiseTalent(skill.id, the<CommanderManager>().talents.getTalentInfo(), role()));
  return icon;
}

NodeRef nodeCard(const SkillCfg& skill) {
  // This width of 140 and the gap of 8 between the cards in tree() make up the step of 148 in
  // connector(), so the three numbers have to change together.
  auto card =
      column({.gap = 4, .width = 140},
             {withDot(nodeIcon(skill, 84), the<CommanderManager>().talents.canRaise(skill.id)),
              make<Label>(getLang(skill.name), look::bodyText(16))});
  onTap(*card, [id = skill.id] { open(SlgTalentMod{id}); });
  return card;
}

// Joins a layer of the tree to the next one; it is lit once that layer can be reached.
NodeRef connector(std::size_t above, std::size_t below, bool isLit) {
  constexpr float step = 148, thickness = 3, half = 12;
  const Color color = isLit ? look::palette::brass4 : look::palette::steel5;
  const auto stems = [=](std::size_t count) {
    // The gap leaves out the stem's own thickness, 148 - 3 = 145, so that stems start as far apart
    // as the cards do.
    auto all = row({.gap = step - thickness}, {});
    for (std::size_t at = 0; at < count; ++at) all->add(make<Fill>(Size{thickness, half}, color));
    return all;
  };
  // Reaches from the first stem to the last one of the wider layer: 3 cards give 148 * 2 + 3 =
  // 299. One card above and one below give 3, and the line just runs on. The larger count must be
  // at least 1, which tree() sees to.
  const float width = step * float(std::max(above, below) - 1) + thickness;
  return column({stems(above), make<Fill>(Size{width, thickness}, color), stems(below)});
}

NodeRef tree() {
  // The map sorts the layers by number, whatever the order of the table. A layer comes into being
  // with its first skill that has a config row, so none is empty and front() below is valid.
  std::map<std::int32_t, std::vector<const SkillCfg*>> layers;
  for (const auto& node : config<SilingTianfuCfg>())
    if (const auto* skill = config<SkillCfg>().find(node.id)) layers[node.cengji].push_back(skill);
  Nodes lines;
  std::size_t above = 0;
  for (const auto& [layer, skills] : layers) {
    // The count is 0 before the first layer, which has nothing above to be joined to. The first
    // skill of a layer speaks for the whole layer when the line is lit or not.
    if (above > 0)
      lines.push_back(connector(above, skills.size(),
                                CommanderTuPoManager::getIsActivityTianFuById(skills.front()->id)));
    Nodes cards;
    for (const auto* skill : skills) cards.push_back(nodeCard(*skill));
    lines.push_back(row({.gap = 8}, std::move(cards)));
    above = skills.size();
  }
  return section(std::move(lines), 4);
}

NodeRef nodeSheet(const SlgTalentMod& mod) {
  const auto* node = config<SilingTianfuCfg>().find(mod.id);
  const auto* skill = config<SkillCfg>().find(mod.id);
  // A node takes its conditions from one table and its name, icon and levels from the other, so
  // both rows are needed.
  if (!node || !skill) return nullptr;
  const auto& manager = the<CommanderManager>();
  const auto level = manager.talents.getTalentInfo(mod.id);
  Nodes parts{presented(skill->pinzhi, nodeIcon(*skill, 120), getLang(skill->name))};
  parts.push_back(note(getLang(skill->dec)));
  if (level > 0) parts.push_back(centred(skillText(mod.id, level), look::bodyText()));
  // At the highest level the sheet ends here, before the text of a level beyond it is asked for.
  if (level >= skill->lv_max) {
    parts.push_back(centred(getLang("commanderList_1034"), look::bodyText(19, COLOR_6)));
    return sheet(std::move(parts));
  }
  parts.push_back(
      centred(getLang("talent_next", skillText(mod.id, level + 1)), look::bodyText(18, COLOR_2)));
  Nodes unmet;
  // Each entry gives a talent that has to come first and the level it needs.
  for (const auto& [first, needed] : unmetTalents(mod.id, manager.talents.getTalentInfo()))
    if (const auto* before = config<SkillCfg>().find(first))
      unmet.push_back(
          condition(getLang(before->name) + " " + getLang("common_role_level", needed), false));
  // This condition stands beside the talents: with 12 where the node opens at 15, the line names
  // 15.
  if (role().SilingDengJi < node->lv_kaiqi)
    unmet.push_back(condition(getLang("commander_10252", node->lv_kaiqi), false));
  // Unmet conditions take the place of the points and the button, so no request goes out from the
  // sheet while one is listed.
  if (!unmet.empty()) {
    parts.insert(parts.end(),
                 {look::sectionHead(getLang("commander_10104")), inColumns(std::move(unmet), 2)});
    return sheet(std::move(parts));
  }
  auto learn = wideButton(
      "smallGame_6", [id = mod.id] { the<CommanderManager>().talents.reqTalentAddPointReq(id); });
  learn->setGrayLook(manager.talents.getTalentPoint(TreePoints) <= 0);
  parts.push_back(row({.gap = 12}, {points("talent_2", TreePoints), learn}));
  return sheet(std::move(parts));
}

// Shared by the tab window and the node sheet, so both follow the same messages. It has to stay
// above learnWindow, which reads it while being initialized: within one file such objects are
// initialized in the order of their definitions.
const auto changes =
    messages<TalentInfoRsp, TalentAddPointRsp, TalentResetRsp, TalentStatusNotify>();

// The talents for unit types, and after the breakthrough the tree of advanced ones.
class TalentModule final : public TabUIModule {
 public:
  TalentModule() { setTitle(getLang("talent_1")); }

 private:
  std::vector<Tab> getTabs() override {
    std::vector<Tab> tabs{
        {"commander_10247", scrollPage([this] { return talents(*this); }, unitsBar)}};
    // The tree needs both the breakthrough and the task state of the Talents chain; if one is
    // lacking, the window has a single tab.
    if (CommanderTuPoManager::getIsCommanderTuPo() &&
        the<CommanderTuPoManager>().getTaskStateByType(Chain::Talents))
      tabs.push_back({.label = "commander_10248", .page = scrollPage(tree, treeBar), .chosen = [] {
                        dispatchEvent(EventName::COMMANDER_TUPO_GUIDE_4{});
                      }});
    return tabs;
  }

  int firstTab() const override { return loadData<TalentMod>().index; }
  void registerAll() override { changes(*this); }

  void doLoad() override {
    constexpr int talentGuide = 20001;
    // Loading comes first, because the selected tab is read right after it.
    TabUIModule::doLoad();
    if (tabs().getSelectedIndex() == 1)
      dispatchEvent(EventName::ADD_GUIDE{.id = talentGuide, .checkComplete = true});
  }
};

const ModuleRow<TalentModule, TalentMod> window;
// After a point is added nodeSheet runs again, so the level, the next text and the remaining
// points move on while the sheet stays open.
const auto learnWindow = sheetWindow<SlgTalentMod>(
    {.title = "commander_10248", .content = nodeSheet, .refreshOn = changes});

}  // namespace
}  // namespace kite
