/*
 * Holds what the corps windows share: the registry of home tiles, the conversion of corps records
 * into emblems and person rows, and the dialogs for picking a member, disbanding and typing a
 * text. A typed text passes from the field through cleanText to the question's own checks and then
 * to its `send`. The dialog then closes at once or waits for the listener that answeredBy makes,
 * which reaches it through closeText.
 */
#include "kite/module/corps_module/corps_parts.h"

#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/member_windows.h"
#include "kite/rule/bag/item.h"

namespace kite {

using namespace engine;

namespace {

// askForText opens under this name and closeText closes by it, so an answer listener needs no
// handle to the dialog.
constexpr auto textWindow = "CorpsText";

look::FieldStyle fieldStyle(const char* hintKey, std::size_t longest) {
  // A limit of exactly longestCorpsContact still gets the single-line field.
  const bool isLong = longest > longestCorpsContact;
  return {.hint = getLang(hintKey),
          .height = isLong ? 120 : look::measure::touch,
          .wraps = isLong,
          .longest = longest};
}

// CorpsEntry objects add their tiles while static objects of other source files are being set up,
// in no fixed order between files. A static inside the function exists from the first call on. The
// tiles stay in the order of adding, not sorted by `order`.
std::vector<CorpsTile>& allTiles() {
  static std::vector<CorpsTile> tiles;
  return tiles;
}

}  // namespace

const std::vector<CorpsTile>& corpsTiles() { return allTiles(); }
void addCorpsTile(CorpsTile tile) { allTiles().push_back(std::move(tile)); }

// The fallback is static because the caller gets a reference that must outlive the call.
const CorpsInfoRsp& corpsRecord() {
  static const CorpsInfoRsp none;
  return team().getMyTeamInfo() ? *team().getMyTeamInfo() : none;
}

// Both ids are looked up in the same table. An unknown id leaves its half of the emblem at the
// defaults.
look::Emblem emblemOf(std::int32_t iconId, std::int32_t borderId) {
  look::Emblem emblem;
  if (const auto* icon = CorpsEmblems::getLogoCfg(iconId)) {
    emblem.icon = icon->lujin;
    emblem.field = icon->color;
  }
  if (const auto* border = CorpsEmblems::getLogoCfg(borderId)) {
    emblem.border = border->lujin;
    emblem.metal = border->color;
  }
  return emblem;
}

NodeRef emblemPicture(std::int32_t iconId, std::int32_t borderId, float height) {
  const auto emblem = emblemOf(iconId, borderId);
  // For a height of 80 the room is 96 wide, and a winged emblem is drawn about 62 high instead of
  // 80.
  const float room = height * 1.2f;  // wings are drawn smaller, so that all stay about square
  return stack(
      {.width = room, .height = height},
      {make<Sprite>(look::emblem(emblem, emblem.border == "wings" ? room / 1.55f : height))});
}

std::string postName(std::int32_t post) {
  return getLang(post == GameDef::CORPS_POS_1   ? "team_chief"
                 : post == GameDef::CORPS_POS_2 ? "team_deputy"
                                                : "team_member");
}

PersonInfo personOf(const CorpsMember& member) {
  auto post = postName(member.corpsPost);
  if (member.isLeader != 0) post = getLang("team_post_leader", post);
  // Zero counts as online, 1 to 86399 seconds as offline without a number, and from 86400 on whole
  // days are shown: 200000 seconds give 2.
  const auto seen = member.awaySeconds < 86400
                        ? getLang(member.awaySeconds > 0 ? "team_offline" : "team_online")
                        : getLang("team_away_days", member.awaySeconds / 86400);
  return {member.roleId,
          member.name,
          member.looks,
          member.lv,
          0,
          getLang("team_member_line", post, formatNumber(double(member.power)), seen)};
}

PersonInfo personOf(const CorpsApplicant& player) {
  return {
      player.roleId, player.name, player.looks,
      player.lv,     0,           getLang("team_power_line", formatNumber(double(player.power)))};
}

// The picker works on a copy of the member list made now, so the choice is looked up again in the
// manager's list before `chosen` runs.
void pickMember(const char* buttonKey, std::function<void(const PersonInfo&)> chosen) {
  std::vector<PersonInfo> people;
  for (const auto& member : team().members.getMemberList()) people.push_back(personOf(member));
  const auto choose = [chosen = std::move(chosen)](const PersonInfo& person) {
    if (team().members.findMember(person.id)) return chosen(person);
    showTip("error_22405");  // the member has left in the meantime
  };
  personPicker(corpsPopups(), {"team_1024", buttonKey, people, choose});
}

std::string whyNoExit() {
  return TeamManager::isChief() && corpsRecord().curMemberNum > 1 ? "error_22412" : "";
}

void askToDisband(std::function<void()> leave) {
  if (const auto why = whyNoExit(); !why.empty()) return showTip(why);
  // The id is captured when the question is asked, so the check compares the corps of that moment
  // with the present one.
  ask({.name = "TeamModule:disband",
       .text = getLang("team_disband_ask"),
       .still = [id = role().junTuanId] { return TeamManager::checkIsSameTeam(id); },
       .yes = std::move(leave)});
}

NodeRef typedText(const std::string& text, const char* noneKey) {
  if (text.empty()) return make<Label>(getLang(noneKey), look::quietText(18));
  return make<Label>(text, look::quietText(18, COLOR_1));
}

Ref<look::EditField> textField(const char* hintKey, const std::string& value, std::size_t longest) {
  auto field = wordsField(fieldStyle(hintKey, longest));
  field->setValue(value);
  return field;
}

// The result can differ from what the field shows, so test this text for emptiness, not the
// field's value.
std::string cleanText(const look::EditField& field) {
  const auto text = nl2Str(field.value());
  return checkSensitiveWord(trimmed(text));
}

void closeText() { closePopup(textWindow); }

void askForText(const TextQuestion& question) {
  const auto field = question.draft ? editField(*question.draft, {onlyDrawn},
                                                fieldStyle(question.hint, question.longest))
                                    : textField(question.hint, question.value, question.longest);
  // The listener lives as long as `submit`, which the field and the button hold. It is registered
  // before anything is sent, so the answer can't come too early.
  const auto listener = std::make_shared<engine::Owner>();
  if (question.answer) question.answer(*listener);
  // The field is captured by plain reference because it stores this closure itself; an owning
  // handle would make a cycle. The question is copied, as the caller's may be a temporary.
  const auto submit = [&field = *field, question, listener] {
    const auto text = cleanText(field);
    // Emptiness is tested first, so `refuses` sees an empty text only if mayBeEmpty is set.
    if (text.empty() && !question.mayBeEmpty) return showTip(question.hint);
    if (question.refuses && question.refuses(text)) return;
    question.send(text);
    if (question.draft) emptySent(*question.draft);
    if (!question.answer) closeText();
  };
  field->setEnter(submit);
  const auto button = wideButton(question.button, submit);
  const bool isFree = question.price.count == 0;
  if (!isFree) setPrice(*button, question.price);
  popup(corpsPopups(), textWindow,
        look::dialog({.title = getLang(question.title), .closed = closeText},
                     sheet({field, question.below, isFree ? nullptr : balance({question.price.id}),
                            row({button})})),
        Close::ByButton);
}

}  // namespace kite
