#include "kite/module/officer_module/officer_card.h"

#include "engine/sprite.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/manager/commander_list_manager.h"
#include "look/scenery/officer.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr int topQuality = 6;  // of those that have a colour; above it there are stars

NodeRef sign(const char* key, Color color) {
  auto text = make<Label>(getLang(key), look::outlinedText(15, color));
  return row({.along = Lie::End}, {text});
}

// What stands in his way, or that nothing does.
NodeRef stateOf(const OfficerView& officer) {
  if (!officer.recruit) {
    const bool ready = the<CommanderListManager>().isJGCanRecruit(officer);
    return ready ? sign("officer_ready", look::palette::green) : nullptr;
  }
  if (officer.info.status <= 0) return nullptr;
  return officer.isLogistics() ? sign("officer_post", look::palette::cyan)
                               : sign("officer_busy", look::palette::amber);
}

}  // namespace

std::string officerName(const OfficerView& officer) {
  std::string name = getLang("codeWord_132", officer.info.lv) + " " + getLang(officer.cfg->name);
  return officer.info.qual > topQuality ? name + getLang("common_star") : name;
}

NodeRef officerCard(const OfficerView& officer) {
  const auto& [width, height] = officerCardSize;
  auto nameStyle = look::outlinedText(15, getQualityColor3b(officer.info.qual));
  nameStyle.width = width - 12;
  nameStyle.lines = 2;
  nameStyle.lineGap = 0;
  nameStyle.align = Align::Centre;
  auto level = make<Label>(officer.recruit ? getLang("codeWord_132", officer.info.lv) : "",
                           look::outlinedText(16, look::palette::brass3));
  auto trait = make<Sprite>(look::icon(officer.cfg->texing, 30, {look::brassShades, 1.3f, 2}));
  auto card = stack(
      {.width = width, .height = height},
      {make<Sprite>(
           look::officerPortrait(officer.cfg->touxiang, officer.info.qual, officerCardSize)),
       column({.padding = {10, 8, 10, 8}, .across = Lie::Fill, .width = width, .height = height},
              {row({level, space(), trait}), space(), stateOf(officer),
               make<Label>(getLang(officer.cfg->name), nameStyle)})});
  if (!officer.recruit && !the<CommanderListManager>().isJGCanRecruit(officer))
    setGray(*card, true);
  return card;
}

NodeRef skillIcon(const OfficerSkill& skill, float side) {
  auto icon = look::item(skill.cfg->pinzhi, skill.cfg->icon, {}, side);
  icon->setLevel(getLang("codeWord_132", skill.lv));
  setGray(icon->icon(), skill.lv == 0);
  const auto& effect = skill.cfg->xiaoguo.front();
  const double value = double(effect.count) * std::max(1, skill.lv);
  const bool isPlain = effect.id == INITIATIVE;
  const std::string text = colored(getLang(skill.cfg->name), getQualityColor3b(skill.cfg->pinzhi)) +
                           "\n" +
                           getLang(skill.cfg->dec, plainNumber(isPlain ? value : value / 100));
  onTap(*icon, [text] { the<AlertManager>().showPureTextTipsAlert({"officerSkill", text}); });
  return icon;
}

}  // namespace kite
