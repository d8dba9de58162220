/*
 * Draws officers and their skills for other windows: cards, small heads, the large stage, names
 * and buttons. Small helpers turn an OfficerView into signs and return null where there is nothing
 * to tell, and the public functions lay these over a portrait. Besides drawing, the code announces
 * the choice of an officer through events and opens the pop-up that explains a skill.
 */
#include "kite/module/officer_module/officer_card.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/list_text.h"
#include "kite/kit/things.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/showcase.h"
#include "look/scenery/officer.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

NodeRef sign(const std::string& text, Color color) {
  return richText(text, look::outlinedText(15, color));
}

// His level. Of somebody who does not serve yet, whether he would, or the medals that he asks for.
NodeRef upperSign(const OfficerView& officer) {
  // The order matters: a serving officer shows his level, one who could be recruited a green sign,
  // and only the rest the medals owned against those needed. If no medals are asked for, the sign
  // is left out.
  if (officer.recruit) return sign(getLang("codeWord_132", officer.info.lv), look::palette::brass3);
  if (CommanderListManager::isJGCanRecruit(officer))
    return sign(getLang("officer_ready"), look::palette::green);
  const auto& [medal, count] = officer.cfg->xunzhang;
  return count > 0 ? sign(costText(ownedAmount(NeedKind::Item, medal), count), COLOR_1) : nullptr;
}

NodeRef stateSign(const OfficerView& officer) {
  // A status of 0 or below means he is free. Above that it is a post for logistics officers and
  // some other duty for the rest.
  if (!officer.recruit || officer.info.status <= 0) return nullptr;
  return officer.isLogistics() ? sign(getLang("officer_post"), look::palette::cyan)
                               : sign(getLang("officer_busy"), look::palette::amber);
}

NodeRef meritSign(const OfficerView& officer) {
  // The preview has the same id as the officer himself, so only its higher quality tells them
  // apart.
  const bool collects = the<CommanderListManager>().getTuPoInfo().id == officer.info.id &&
                        officer.info.qual <= GENERAL_MAX_QUALITY;  // and not the preview
  return collects ? sign(getLang("officer_collects"), look::palette::brass3) : nullptr;
}

NodeRef tacticSign(const OfficerView& officer) {
  return isLearningTactic(officer) ? sign(getLang("officer_tactic"), look::palette::cyan) : nullptr;
}

bool isReady(const OfficerView& officer) {
  return officer.recruit || CommanderListManager::isJGCanRecruit(officer);
}

NodeRef portraitOf(const OfficerView& officer, Size size) {
  auto portrait =
      make<Sprite>(look::officerPortrait(officer.cfg->touxiang, officer.info.qual, size));
  if (officer.recruit) return portrait;
  // Officers who don't serve are darkened, those who could be recruited less than the others. Blue
  // is lowered least, which makes the picture cooler: 0.42 gives 0.42, 0.46 and 0.54.
  const float light = isReady(officer) ? 0.72f : 0.42f;
  portrait->setFilter({light, light + 0.04f, light + 0.12f});
  return portrait;
}

NodeRef traitOf(const OfficerView& officer) {
  const auto& icon = officer.cfg->texing;
  // The icon's name is also the end of the text key, so a new value needs both a picture and a
  // text "officer_" plus that name.
  const auto name = getLang("officer_" + icon);
  return row({.gap = 8},
             {look::item(5, icon, {}, 58),
              column({.gap = 2, .across = Align::Start},
                     {make<Label>(name, look::outlinedText(17, look::palette::brass3)),
                      make<Label>(getLang("officer_specialist"), look::outlinedText(15))})});
}

}  // namespace

bool hasPlainLogistics() { return isFanti() || isJapan(); }

bool awaitsBreakthrough(const OfficerView& officer) {
  // Exactly this quality: below it ordinary promotions remain, and above it the breakthrough is
  // already done. The language decides whether there is one at all.
  return officer.info.qual == GENERAL_MAX_QUALITY && !officer.isLogistics() &&
         hasFinalPromotion(languageCode());
}

std::string starredName(const OfficerView& officer) {
  const auto name = getLang(officer.cfg->name);
  // The highest ordinary quality itself gets no star.
  return officer.info.qual > GENERAL_MAX_QUALITY ? name + getLang("common_star") : name;
}

std::string officerName(const OfficerView& officer) {
  return getLang("codeWord_132", officer.info.lv) + " " + starredName(officer);
}

NodeRef officerCard(const OfficerView& officer) {
  const auto& [width, height] = officerCardSize;
  auto nameStyle = look::outlinedText(15, getQualityColor3b(officer.info.qual));
  // Leaves 6 on each side of the card: of 147, the name may use 135, in at most two lines.
  nameStyle.width = width - 12;
  nameStyle.lines = 2;
  nameStyle.lineGap = 0;
  nameStyle.align = TextAlign::Centre;
  auto top = row({.across = Align::Start, .width = width - 24},
                 {upperSign(officer), space(), brassIcon(officer.cfg->texing, 28)});
  // The space takes up the free height, so the level stays at the top while the signs and the name
  // gather at the bottom.
  auto signs = column({.padding = {10, 10}, .width = width, .height = height},
                      {top, space(), tacticSign(officer), meritSign(officer), stateSign(officer),
                       make<Label>(starredName(officer), nameStyle)});
  return stack({.width = width, .height = height}, {portraitOf(officer, officerCardSize), signs});
}

NodeRef officerHead(const OfficerView& officer, float side) {
  // Narrower than on the full card: a combat officer gets the sign only if he is away, not for any
  // other status above 0.
  const bool showsState = officer.isLogistics() || officer.info.status == OFFICER_AWAY;
  auto signs = column({.padding = {8, 6}, .across = Align::Start, .width = side, .height = side},
                      {upperSign(officer), space(), showsState ? stateSign(officer) : nullptr});
  return stack({.width = side, .height = side}, {portraitOf(officer, {side, side}), signs});
}

void showFace(look::ItemFrame& frame, std::int32_t face) {
  // The bust is sized by the frame itself and then enlarged, so the face fills more of it.
  frame.setPicture(look::officerBust(face, frame.size().width));
  frame.icon().setScale(1.28f);
}

BoxRef officerStage(const OfficerView& officer, Size size, NodeRef aptitude) {
  const auto quality = officer.info.qual;
  // Bust and stars follow the height of the stage: at 500 they are 465 and 40 high.
  auto bust = make<Sprite>(look::officerBust(officer.cfg->touxiang, size.height * 0.93f));
  auto corner = column({.gap = 10, .padding = 14, .along = Align::Start, .across = Align::Start},
                       {traitOf(officer), std::move(aptitude)});
  auto name = column(
      {.gap = 8, .padding = {0, 0, 0, 10}, .along = Align::End},
      {look::honour(officerName(officer), quality), officerStars(quality, size.height * 0.08f)});
  return showcase(quality, size, column({.along = Align::End}, {bust}), {corner, name});
}

NodeRef aptitudeBadge(std::int64_t total) {
  return look::pill({make<Label>(getLang("commanderList_1069"), look::bodyText(16, COLOR_7)),
                     make<Label>(grouped(total), look::titleText(20))},
                    36);
}

NodeRef officerStars(std::int32_t qual, float size) {
  // The total never falls below the ordinary maximum. Beyond that it grows with the quality, which
  // makes room for the extra star.
  return row({look::stars(qual, std::max(qual, GENERAL_MAX_QUALITY), size)});
}

NodeRef motto(const OfficerView& officer) {
  return note('"' + getLang(officer.cfg->mingyan) + '"');
}

bool placeOfficer(const OfficerView& officer, OfficerPlace place) {
  // Tested before any event goes out, so a refusal leaves the formation and the open page as they
  // were.
  if (officer.info.status == OFFICER_AWAY) {
    showTip("officer_is_away");
    return false;
  }
  // The choice is announced before the page is told to close.
  dispatchEvent(EventName::ARMY_SELECT_COMMANDER{officer.info.id, place});
  dispatchEvent(EventName::JUNGUAN_CLOSE_PAGE{});
  return true;
}

NodeRef fightButton(const OfficerView& officer, OfficerPlace place, std::function<void()> close,
                    look::ButtonStyle style) {
  const bool isAway = officer.info.status == OFFICER_AWAY;
  auto button = look::button(
      getLang(isAway ? "officer_busy" : "ship_fight"),
      [=] {
        if (placeOfficer(officer, place)) close();
      },
      style);
  button->setGray(isAway);
  return button;
}

std::string skillText(const OfficerSkill& skill) {
  // Level 0 reads the effect of level 1, as there is none for 0, but effectAt still gets the real
  // level. `cfg` must not be null.
  return effectAt(skill.lv, skillEffectText(*skill.cfg, std::max(1, skill.lv)));
}

void showOfficerSkillTipsAlert(const OfficerSkillTips& tips) {
  OfficerSkill skill{};
  skill.cfg = config<SkillCfg>().find(tips.skillId);
  skill.lv = tips.skillLv;
  // An unknown skill id opens nothing; the lines below need the row.
  if (!skill.cfg) return;
  auto title = colored(getLang(skill.cfg->name), getQualityColor3b(skill.cfg->pinzhi));
  // A skill not learned yet has no level in its title.
  if (skill.lv > 0) title += " " + getLang("codeWord_132", skill.lv);
  the<AlertManager>().showPureTextTipsAlert({tips.alertType, title + "\n" + skillText(skill)});
}

NodeRef skillIcon(const OfficerSkill& skill, float side) {
  auto icon = look::item(skill.cfg->pinzhi, skill.cfg->icon, {}, side);
  icon->setLevel(getLang("codeWord_132", skill.lv));
  // Grey marks a skill at level 0.
  setGray(icon->icon(), skill.lv == 0);
  // Keeps id and level, not the reference to the skill, which may be gone by the time of the tap.
  // The pop-up finds the row again by its id.
  onTap(*icon, [id = skill.cfg->id, lv = skill.lv] {
    showOfficerSkillTipsAlert({.skillId = id, .skillLv = lv});
  });
  return icon;
}

}  // namespace kite
