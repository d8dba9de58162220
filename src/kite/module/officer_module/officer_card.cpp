#include "kite/module/officer_module/officer_card.h"

#include "engine/sprite.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/lang.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/manager/owned.h"
#include "look/scenery/officer.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

NodeRef sign(const std::string& text, Color color) {
  auto label = make<Label>("", look::outlinedText(15, color));
  label->setRich(text);
  return label;
}

// His level. Of somebody who does not serve yet, whether he would, or the medals that he asks for.
NodeRef upperSign(const OfficerView& officer, bool isReady) {
  if (officer.recruit) return sign(getLang("codeWord_132", officer.info.lv), look::palette::brass3);
  if (isReady) return sign(getLang("officer_ready"), look::palette::green);
  const auto& [medal, count] = officer.cfg->xunzhang;
  return count > 0 ? sign(costText(ownedAmount(NeedKind::Item, medal), count), COLOR_1) : nullptr;
}

NodeRef stateSign(const OfficerView& officer) {
  if (!officer.recruit || officer.info.status <= 0) return nullptr;
  return officer.isLogistics() ? sign(getLang("officer_post"), look::palette::cyan)
                               : sign(getLang("officer_busy"), look::palette::amber);
}

}  // namespace

std::string officerName(const OfficerView& officer) {
  std::string name = getLang("codeWord_132", officer.info.lv) + " " + getLang(officer.cfg->name);
  return officer.info.qual > GENERAL_MAX_QUALITY ? name + getLang("common_star") : name;
}

NodeRef officerCard(const OfficerView& officer) {
  const auto& [width, height] = officerCardSize;
  const auto qual = officer.info.qual;
  const bool isReady = officer.recruit || the<CommanderListManager>().isJGCanRecruit(officer);
  auto nameStyle = look::outlinedText(15, getQualityColor3b(qual));
  nameStyle.width = width - 12;
  nameStyle.lines = 2;
  nameStyle.lineGap = 0;
  nameStyle.align = Align::Centre;
  auto portrait = make<Sprite>(look::officerPortrait(officer.cfg->touxiang, qual, officerCardSize));
  if (!isReady) portrait->setFilter({0.42f, 0.46f, 0.54f});
  auto trait = make<Sprite>(look::icon(officer.cfg->texing, 30, {look::brassShades, 1.3f, 2}));
  auto signs =
      column({.padding = {10, 8}, .width = width, .height = height},
             {row({.across = Lie::Start, .width = width - 20},
                  {upperSign(officer, isReady), space(), trait}),
              space(), stateSign(officer), make<Label>(getLang(officer.cfg->name), nameStyle)});
  return stack({.width = width, .height = height}, {portrait, signs});
}

NodeRef officerHead(const OfficerView& officer, float side) {
  const bool isReady = officer.recruit || the<CommanderListManager>().isJGCanRecruit(officer);
  auto portrait =
      make<Sprite>(look::officerPortrait(officer.cfg->touxiang, officer.info.qual, {side, side}));
  if (!isReady) portrait->setFilter({0.42f, 0.46f, 0.54f});
  const bool showsState = officer.isLogistics() || officer.info.status == OFFICER_AWAY;
  auto signs =
      column({.padding = {8, 6}, .across = Lie::Start, .width = side, .height = side},
             {upperSign(officer, isReady), space(), showsState ? stateSign(officer) : nullptr});
  return stack({.width = side, .height = side}, {portrait, signs});
}

bool placeOfficer(const OfficerView& officer, OfficerPlace place) {
  if (officer.info.status == OFFICER_AWAY) {
    the<TipsWordManager>().showKey("officer_is_away");
    return false;
  }
  dispatchEvent(EventName::ARMY_SELECT_COMMANDER{officer.info.id, place.loc}, place.page);
  dispatchEvent(EventName::JUNGUAN_CLOSE_PAGE{});
  return true;
}

std::string skillText(const OfficerSkill& skill) {
  if (skill.cfg->xiaoguo.empty()) return getLang(skill.cfg->dec);
  const auto& [effect, each] = skill.cfg->xiaoguo.front();
  const double value = double(each) * std::max(1, skill.lv);
  return getLang(skill.cfg->dec, plainNumber(effect == INITIATIVE ? value : value / 100));
}

NodeRef skillIcon(const OfficerSkill& skill, float side) {
  auto icon = look::item(skill.cfg->pinzhi, skill.cfg->icon, {}, side);
  icon->setLevel(getLang("codeWord_132", skill.lv));
  setGray(icon->icon(), skill.lv == 0);
  const std::string text = colored(getLang(skill.cfg->name), getQualityColor3b(skill.cfg->pinzhi)) +
                           "\n" + skillText(skill);
  onTap(*icon, [text] { the<AlertManager>().showPureTextTipsAlert({"officerSkill", text}); });
  return icon;
}

}  // namespace kite
