/*
 * Shows the next level of a commander skill in a step window and sends the upgrade request. The
 * load data carries the skill id and a type, and step() builds the content from the skill's config
 * row and the player's present level. The type picks one of three panels: one adds what the chips
 * unlock, another a use button or a cooldown once the skill is learned. The class keeps no state
 * of its own, so each refresh after an answer or notification reads the managers afresh.
 */
#include "kite/event/commander/commander.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/step_window.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Gold makes up for missing books only; for anything else the player is told what is short.
std::function<void()> tipForShortage(const Needs& needs) {
  for (const auto& need : missing(needs, ownedAmount)) {
    // Missing items are passed over, so the result is empty when nothing but items is short, and
    // step() then names a purchase instead.
    if (need.kind == NeedKind::Item) continue;
    const auto* key = need.kind == NeedKind::Weapon  ? "commander_10038"
                      : need.kind == NeedKind::Skill ? "commander_10037"
                                                     : "commander_10036";
    // The first need that is not an item decides the tip. Its name is looked up now and kept in
    // the callback, which runs after the loop is gone.
    return [key, name = the<Things>().find(need.kind, need.id).name] { showTip(key, name); };
  }
  return {};
}

// The next level of a skill. One for a unit type also shows what its chips unlock, and one that is
// used can be used from here.
class SkillChipUpgradeModule final : public StepModule {
 public:
  SkillChipUpgradeModule() : StepModule("commander_upgrade_title", "common_upgrade_text") {}

 private:
  enum Panel { General = 1, ForUnitType, Used };

  std::int32_t skillId() const { return loadData<SkillChipUpgradeMod>().skillId; }
  const XinPianSkillCfg* chips() const { return config<XinPianSkillCfg>().find(skillId()); }
  Panel panel() const {
    const auto type = loadData<SkillChipUpgradeMod>().type;
    // Types other than 1 and 2 count as Used, so 3 and 0 both end up there.
    return type == General || type == ForUnitType ? Panel(type) : Used;
  }

  void registerAll() override {
    // In the mandatory guide the answer to an upgrade asked for here closes the window.
    on<ChipSkillUpgradeRsp>(&View::refresh, ifAskedHere([this] {
      if (isMandatoryGuide()) close();
    }));
    refreshOn<PlayerSkillUseRsp, PlayerBuffAddNotify, PlayerBuffRemoveNotify,
              PlayerBuffChangeNotify, BagChangeNotify, PlayerAttrNotify>();
  }

  void doLoad() override {
    // Without a config row the title from the constructor stays.
    if (const auto* row = config<SkillCfg>().find(skillId())) setTitle(getLang(row->name));
    StepModule::doLoad();
  }

  void outsideClick() override { close(); }
  void send(Pay pay) override {
    the<CommanderManager>().chips.reqChipSkillUpgradeReq(skillId(), pay);
  }

  void tapped() override {
    if (panel() != ForUnitType) return;
    dispatchEvent(EventName::STOP_UPSKILL_ARROWEFFECT{});
    // The chip row can be null, so it is tested before its opening type is read.
    if (chips() && Opens(chips()->kaiqileixing) == Opens::Counter)
      dispatchEvent(EventName::UPGRADE_SKILL_ON_TOUCH{});
  }

  std::optional<Step> step() const override {
    const auto* row = config<SkillCfg>().find(skillId());
    // A copy, because its level is raised below to draw the next icon and the manager's data must
    // not change with it.
    auto skill = the<CommanderManager>().chips.getChipSkill(skillId());
    if (!row || needsChips(skill)) return {};
    Step step{.now = skillIcon(skill, 104),
              .needs = nextLevelOf(skill),
              .buyQuestion = "commander_10027"};
    // No needs stands for no further level; the comparison lines and the next icon below depend on
    // this.
    step.isLast = step.needs.empty();
    step.whenShort = tipForShortage(step.needs);
    // A tip and a purchase exclude each other. For panel 2 the name becomes
    // SkillType2Panel:doBuyItems.
    if (!step.whenShort) step.buyAlert = "SkillType" + std::to_string(panel()) + "Panel:doBuyItems";
    step.lines = {centred(getLang(row->name) + " " + getLang("codeWord_132", skill.lv),
                          look::bodyText(22, getQualityColor3b(row->pinzhi))),
                  note(getLang(row->dec))};
    if (skill.lv > 0 && !row->xiaoguo.empty())
      step.lines.push_back(centred(skillText(row->id, skill.lv), look::bodyText(18, COLOR_2)));
    // Effects grow by their value with each level: a value of 5 at level 3 gives a line from 15 to
    // 20.
    if (!step.isLast)
      for (const auto& [property, value] : row->xiaoguo)
        step.lines.push_back(
            propertyLine(property, double(value * skill.lv), double(value * (skill.lv + 1))));
    if (panel() == ForUnitType && chips()) step.lines.push_back(unlocked(*chips()));
    if (panel() == Used && skill.lv > 0) step.lines.push_back(usage(skill.lv));
    if (step.isLast) {
      step.lines.push_back(centred(getLang("commander_10025"), look::bodyText(19, COLOR_5)));
    } else {
      // Raised last, since the lines above read the present level.
      ++skill.lv;
      step.next = skillIcon(skill, 104);
    }
    return step;
  }

  static NodeRef unlocked(const XinPianSkillCfg& chips) {
    // The menu is worked out now, so the callback does not depend on the chip row. The tab change
    // is sent before the window closes.
    const auto toAuras = [menu = auraMenuOf(chips.type)] {
      dispatchEvent(EventName::STOP_UPSKILL_ARROWEFFECT{});
      dispatchEvent(EventName::CHANGE_AURA_TAB{menu});
      closeModule<SkillChipUpgradeMod>();
    };
    NodeRef link;
    if (Opens(chips.kaiqileixing) == Opens::Auras)
      link = look::button(getLang("protTrade_1032"), toAuras,
                          {.kind = look::ButtonKind::Blue, .width = 110});
    return infoRow({.left = unlockIcon(chips, 72),
                    .title = getLang("commander_10211", getLang(chips.jihuoname)),
                    .text = getLang(chips.activeDesc),
                    .right = link});
  }

  NodeRef usage(std::int32_t level) const {
    // There is no bar for a skill that is ready, and the use button takes its place. When the
    // cooldown ends, the callback redraws the window and so brings the button back.
    auto state = cooldownBar(skillId(), refreshScreen<SkillChipUpgradeMod>);
    if (!state)
      state = row({look::button(getLang("bag_btn_useItem"), [id = skillId()] { useSkill(id); },
                                {.kind = look::ButtonKind::Blue, .width = 160})});
    // step() has already returned for a skill without a config row, which is why the row is used
    // here unchecked.
    const bool isBoost = !config<SkillCfg>().find(skillId())->xiaoguo.empty();
    return look::inset({.gap = 6, .padding = 10, .across = Align::Fill},
                       {note(skillDurations(skillId(), level)),
                        isBoost ? note(getLang("commander_boostTroopsOut")) : nullptr, state});
  }
};

const ModuleRow<SkillChipUpgradeModule, SkillChipUpgradeMod> window;

}  // namespace
}  // namespace kite
