/*
 * Shows two pop-ups about the chips of a skill, and an icon that flies off by itself. The pop-ups
 * look the skill up in the config, give up silently if there is nothing to show, and are opened
 * and closed by name. Confirming the first may send the aura event with the unit type.
 */
#include "kite/module/commander_module/chip_alerts.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/showcase.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

void showChipActiveAlert(const engine::Owner& owner, std::int32_t skillId,
                         std::function<void()> confirmed) {
  static constexpr auto name = "ChipActiveAlert";
  const auto* skill = config<SkillCfg>().find(skillId);
  const auto* chips = config<XinPianSkillCfg>().find(skillId);
  // Both tables use the skill's id as key. If either lacks it, nothing opens and confirmed is not
  // called.
  if (!skill || !chips) return;
  // Runs after this function has returned, so it holds copies. The pop-up closes before confirmed
  // runs, which may thus open another window.
  const auto sure = [confirmed, kind = chips->type,
                     opensAuras = Opens(chips->kaiqileixing) == Opens::Auras] {
    closePopup(name);
    confirmed();
    if (opensAuras) dispatchEvent(EventName::FLY_AURA_EFFECT{kind});
  };
  const auto side = [](NodeRef icon, std::string text) -> NodeRef {
    // Without an icon the text goes, too, so a skill whose chips have no unlock icon shows only
    // the other side.
    return icon ? column({.gap = 10}, {icon, richText(text, look::bodyText())}) : NodeRef();
  };
  the<AudioManager>().playAudio(3073);
  popup(owner, name,
        look::dialog({.title = getLang("commander_10080")},
                     sheet({row({.gap = 40, .padding = 12},
                                {side(unlockIcon(*chips, 112),
                                      getLang("commander_10081", getLang(chips->jihuoname))),
                                 side(look::item(skill->pinzhi, skill->icon, {}, 112),
                                      getLang("commander_10082", getLang(skill->name)))}),
                            dialogButton("common_sure", sure)})),
        Close::ByButton);
}

void showChipAuraAlert(const engine::Owner& owner, std::int32_t skillId) {
  static constexpr auto name = "ChipAuraAlert";
  const auto* chips = config<XinPianSkillCfg>().find(skillId);
  // The last test keeps a second tap from stacking the same pop-up.
  if (!chips || chips->jihuoname.empty() || the<Popups>().isOpen(name)) return;
  const bool isComplete = the<CommanderManager>().chips.checkSkillIsActive(skillId);
  auto content =
      look::panel({.width = 612},
                  {sheet({presented(5, unlockIcon(*chips, 120), getLang(chips->jihuoname)),
                          note(getLang(chips->activeDesc)),
                          centred(getLang(isComplete ? "research_9" : "commander_10078"),
                                  look::bodyText(20, isComplete ? COLOR_2 : COLOR_6))})},
                  look::picture::PanelKind::Brackets);
  // This pop-up has no button; a tap on the panel itself closes it.
  onTap(*content, [] { closePopup(name); }, {.look = TapStyle::Look::None});
  popup(owner, name, content);
}

void flyAuraIcon(std::int32_t unitKind) {
  const auto& auras = aurasOfKind(unitKind);
  if (auras.empty()) return;
  auto icon = look::item(5, auras.front()->icon, {}, 72);
  icon->run(bezierBy(0.7, {-100, 50}, {-100, 50}, {-50, 375}));
  auto flight = stack({icon});
  // Waits as long as the flight above takes, then removes the whole stack with the icon in it. The
  // two durations belong together: a shorter wait cuts the flight off, a longer one leaves the
  // icon hanging at its end.
  flight->run(sequence({wait(0.7), removeSelf()}));
  the<LayerManager>().getLayer(ALERT_LAYER)->add(grow(flight));
}

}  // namespace kite
