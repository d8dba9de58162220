/*
 * Fills the window of chips with three tabs: the skills as cards in sections, the auras, and the
 * modifications. A card derives its look from the chip skill held by the commander manager, and a
 * tap leads to the window for chips or for levels, in some cases after a presentation. Changes are
 * not written into the cards; the messages named in `registerAll` refresh the window, which builds
 * them anew. Parts without access to the window, such as the mark in the corner of a card, reach
 * it through events that it listens for.
 */
#include "kite/event/commander/commander.h"
#include "kite/event/service/mall.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/role.h"
#include "kite/module/commander_module/chip_alerts.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/commander_module/unit_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Below the name: how many of its chips a skill has, or what it gives.
NodeRef progress(const ChipSkill& skill, const SkillCfg& row) {
  if (needsChips(skill)) {
    Nodes chips;
    for (std::int32_t position = 1; position <= chipPositions; ++position) {
      chips.push_back(brassIcon("microchip", 20));
      // A chip still lacking stays visible but faint, so the row also tells how many are needed.
      chips.back()->setOpacity(hasChip(skill, position) ? 255 : 90);
    }
    return engine::row({.gap = 2}, std::move(chips));
  }
  // Reached once no chips are lacking: level 0 is then a skill that is complete but not yet
  // learned.
  if (skill.lv == 0) return richText(getLang("commander_notLearned"), look::quietText(15));
  if (row.xiaoguo.empty()) return richText(getLang("chip_learned"), look::bodyText(17, COLOR_2));
  // Just the first property fits on the card. Its value is per level: 5 at level 3 is shown from
  // 15.
  const auto& [property, value] = row.xiaoguo.front();
  return richText("+" + propertyText(property, double(value * skill.lv)),
                  look::bodyText(17, COLOR_2));
}

// A chip can be set, or the next level paid for.
bool canAdvance(const ChipSkill& skill) {
  // An empty list counts as not payable. Nothing is missing from it either, so without the first
  // test a skill with no next level to pay for would get a dot.
  const auto canPay = [](const Needs& needs) {
    return !needs.empty() && missing(needs, ownedAmount).empty();
  };
  if (!needsChips(skill)) return canPay(nextLevelOf(skill));
  const auto* chips = config<XinPianSkillCfg>().find(skill.id);
  // One free position that can be paid for is enough, and each is priced by itself, not together
  // with the others. A skill without a row of chips ends the loop at once and gives false.
  for (std::size_t at = 0; chips && at < chips->newcost.size(); ++at)
    if (!hasChip(skill, std::int32_t(at) + 1) && canPay(needsOf({chips->newcost[at]}))) return true;
  return false;
}

// A skill that has all its chips but no level yet is presented before it is learned.
void chooseSkill(const engine::Owner& window, std::int32_t id) {
  // Goes straight to the skill when it has a level, still lacks chips, or belongs to the general
  // group. What remains gets the presentation first, which receives openSkill as its next step.
  const auto skill = the<CommanderManager>().chips.getChipSkill(id);
  if (skill.lv > 0 || !hasAllChips(skill) || chipGroup(id) == ChipGroup::General)
    return openSkill(id);
  showChipActiveAlert(window, id, [id] { openSkill(id); });
}

// In the corner of a card: what the chips of its skill unlock.
NodeRef unlockMark(std::int32_t id) {
  const auto* chips = config<XinPianSkillCfg>().find(id);
  // No mark appears for a skill without a row of chips or whose row has no picture. The mark stays
  // gray until the manager reports the skill as active.
  auto icon = chips ? unlockIcon(*chips, 40) : nullptr;
  if (!icon) return nullptr;
  setGray(*icon, !the<CommanderManager>().chips.checkSkillIsActive(id));
  icon->setName("unlocks" + std::to_string(id));
  // The card has no way to open the explanation from here, so it sends an event, which
  // SkillChipModule answers with showChipAuraAlert.
  onTap(*icon, [id] { dispatchEvent(EventName::SKILL_CHIP_AURA_TIPS{id}); });
  return grow(column({.padding = -10, .along = Align::End, .across = Align::End}, {icon}));
}

NodeRef skillCard(const engine::Owner& window, const SkillCfg& row) {
  const auto skill = the<CommanderManager>().chips.getChipSkill(row.id);
  const auto name = getLang(row.name);
  const auto style = look::fitted(name, look::bodyText(16, getQualityColor3b(row.pinzhi)), 132);
  // skillIcon grays a skill at level 0. The next call overrides that, so a complete but unlearned
  // skill appears in color here, unlike elsewhere.
  auto icon = skillIcon(skill, 96);
  setGray(*icon, needsChips(skill));  // one that can be learned shows its color
  auto card =
      look::panel({.gap = 6, .height = 186},
                  {stack({withDot(icon, canAdvance(skill)), unlockMark(row.id)}),
                   make<Label>(name, style), stack({.height = 22}, {progress(skill, row)})});
  onTap(*card, [&window, id = row.id] { chooseSkill(window, id); });
  return card;
}

// Follows the order of the section table. An id without a skill row is skipped, while the heading
// is added even if no card is left below it.
NodeRef skillSections(const engine::Owner& window) {
  Nodes parts;
  for (const auto& list : config<ChipSkillListCfg>()) {
    Nodes cards;
    for (const auto id : list.list)
      if (const auto* skill = config<SkillCfg>().find(id))
        cards.push_back(skillCard(window, *skill));
    parts.push_back(look::sectionHead(getLang("commander_section_" + std::to_string(list.id))));
    parts.push_back(inColumns(std::move(cards), 4));
  }
  return section(std::move(parts), 12);
}

void openSkillList() {
  open(SkillListMod{.junguanNum = the<CommanderListManager>().checkHasCommanderNot()});
}

NodeRef skillBar() {
  // Read once and copied into the question, so the price asked about is the one on the button.
  const auto price = commonCfg("cost_jinbi");
  const auto askToReset = [price] {
    ask({.name = "ChipSkillPanel:onClickBtnRest",
         .text = getLang("commander_10026", price),
         .yes = [] { the<CommanderManager>().chips.reqResetAllSkill(); }});
  };
  auto reset = wideButton("common_10010", askToReset, look::ButtonKind::Red, 130);
  setPrice(*reset, {GameDef::ITEM_GOLD, price});
  // Gray while the manager counts no skills, as there is nothing to reset.
  reset->setGray(the<CommanderManager>().chips.countSkills() == 0);
  const Thing books = itemThing(GameDef::ITEM_SKILL);
  return look::bottomBar(
      {look::item(books.quality, books.icon, {}, 52),
       grow(richText(getLang("commander_10019", books.owned), look::bodyText(17))),
       sideButton("checklist", "chip_skillList", openSkillList),
       wideButton(
           "common_10011", [] { open(StoreMod{3}); }, look::ButtonKind::Yellow, 110),
       reset});
}

// Serves as the gate of the aura tab. A refusal also shows the tip with the needed level, so
// calling this just to look would put a message on the screen.
bool hasAuras() {
  if (the<RoleManager>().getLevel() >= auraLevel) return true;
  showTip("commander_10217", auraLevel);
  return false;
}

}  // namespace

// All that the commander raises with chips: his skills, and the auras and modifications of units.
class SkillChipModule final : public TabUIModule {
 public:
  SkillChipModule() { setTitle(getLang("commander_skillList")); }

 private:
  std::vector<Tab> getTabs() override {
    // Chips are counted once for each position that takes them: no number for players.
    return {{.label = "commander_menuTab_text2",
             .page = scrollPage([this] { return skillSections(*this); }, skillBar),
             .dotOnly = true},
            {.label = "commander_menuTab_text3",
             .page = [this] { return auraPage(_auraMenu); },
             .gate = hasAuras},
            {"modification_tab", modificationPage}};
  }
  // Tabs count from 1. An index of 2 opens the auras; other values, including 3, open the skills.
  int firstTab() const override { return loadData<SkillChipMod>().index == 2 ? 2 : 1; }
  void registerAll() override {
    // Includes the bag and the player's attributes, because the dots and the number of skill books
    // depend on what is owned, not just on the chips.
    refreshOn<ChipSkillInfoRsp, ChipSkillActivateRsp, ChipSkillUpgradeRsp, PlayerSkillResetRsp,
              ChipAuraActivateRsp, ChipExInfoRsp, ChipExUpgradeRsp, BagChangeNotify,
              WeaponInfoNotify, PlayerAttrNotify>();
    addEvent<EventName::SKILL_CHIP_AURA_TIPS>(
        [this](auto& asked) { showChipAuraAlert(*this, asked.skillId); });
    addEvent<EventName::FLY_AURA_EFFECT>([](auto& effect) { flyAuraIcon(effect.kind); });
    addEvent<EventName::CHANGE_AURA_TAB>([this](auto& wanted) {
      // Set before the tab is selected, because the aura page takes its menu from this field when
      // it is built.
      _auraMenu = wanted.param1;
      tabs().setSelectedIndex(2);
      refresh();
    });
  }

  // After the base class has unloaded, announces the closing with the same event that declining a
  // won chip sends.
  void doUnLoad(Reopen reopen) override {
    TabUIModule::doUnLoad(reopen);
    dispatchEvent(EventName::CLOSE_CHIPMOD_NOTIFY{});
  }
  void doLoad() override {
    auto& manager = the<CommanderManager>();
    // Must precede the loading of the tabs, since a window opened on the auras builds their page
    // from it. `param1` counts as a menu just for that tab; otherwise the menu starts at 0.
    _auraMenu = firstTab() == 2 ? loadData<SkillChipMod>().param1 : 0;
    // The window does not wait for the answer: it loads with what the manager holds, and
    // ChipSkillInfoRsp refreshes it later.
    manager.chips.reqChipSkillInfoReq();
    TabUIModule::doLoad();
    manager.chips.checkChipActive();
    manager.auras.checkAuraActive();
  }

  std::int32_t _auraMenu = 0;
};
const ModuleRow<SkillChipModule, SkillChipMod> row{{.number = 711}};

}  // namespace kite
