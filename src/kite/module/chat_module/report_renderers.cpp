// The one-line descriptions of shared fight and scout reports.
#include "kite/kit/names.h"
#include "kite/manager/chat/chat_text.h"
#include "kite/message/world/troop_kind.h"
#include "kite/rule/role/ids.h"

namespace kite {
namespace {

using namespace GameDef;
using Fields = const SpanFields&;
using Drawn = std::optional<ChatText>;

// A text and the letters of what fills it: attacker, defender, place, losses, merit.
struct Sentence {
  // Null means that there is no wording for the case, and the reader gets the plain text instead.
  const char* key = nullptr;
  // The order of the letters is the order in which the values fill the text: "adl" gives attacker,
  // defender, losses.
  std::string_view values = {};
};

// By troop type, what a report says when the sharer attacked, defended, or only saw either side.
// An attack that met no player is worded by the `unmanned` sentences, where there are any.
struct Wording {
  // A type should stand in one row only, since the first row that lists it is used.
  std::vector<std::int32_t> troopTypes;
  Sentence attacked, defended, sawAttack, sawDefense;
  // Set both or neither: sentenceOf looks only at attackedUnmanned to decide whether the row has
  // such sentences.
  Sentence attackedUnmanned = {}, sawAttackUnmanned = {};
};

// Shared by several rows below, which word an attack on a bare place alike.
constexpr Sentence attackedPlace{"mail_1091", "pl"}, sawPlaceAttacked{"mail_1100", "apl"};

// clang-format off
const Wording wordings[] = {
    {{TROOP_RES, TROOP_MANOR_KUANG},
     {"mail_1090", "dl"}, {"mail_1094", "al"}, {"mail_1098", "adl"}, {"mail_1103", "dal"},
     attackedPlace, {"mail_1099", "ap"}},
    {{TROOP_MONSTER, TROOP_YANXI},
     {"mail_1091", "dl"}, {}, {"mail_1100", "adl"}, {}},
    {{TROOP_CITY, TROOP_FIGHT_CITY, TROOP_CONGRESS_FIGHT, TROOP_JUDIAN, TROOP_MANOR},
     attackedPlace, {"mail_1095", "pal"}, sawPlaceAttacked, {"mail_1104", "pal"}},
    {{TROOP_PLAYER},
     {"mail_1092", "dl"}, {"mail_1096", "al"}, {"mail_1101", "adl"}, {"mail_1105", "dal"}},
    {{TROOP_PIRATE},
     {"mail_1093", "dl"}, {"mail_1097", "al"}, {"mail_1102", "adl"}, {"mail_1106", "dal"},
     attackedPlace, sawPlaceAttacked},
    {{TROOP_ROBBER},
     {"mail_1151", "dl"}, {}, {"mail_1153", "adl"}, {},
     attackedPlace, sawPlaceAttacked},
    {{TROOP_ROBBER_FIGHT},
     {"mail_1151", "dl"}, {"mail_1152", "al"}, {"mail_1153", "adl"}, {"mail_1154", "dal"},
     attackedPlace, sawPlaceAttacked},
    {{TROOP_TRADE_ATTACK, 17, 18, 19},  // raids on convoys
     {"mail_1115", "dl"}, {"mail_1116", "al"}, {"mail_1117", "adl"}, {"mail_1118", "dal"}},
    {{TROOP_SIEGE_ATTACK},
     {}, {"mail_1156", "m"}, {"mail_1157", "dm"}, {"mail_1157", "dm"}},
};
// clang-format on

// A backslash and an id stand for a configured object, which each reader names in their language.
std::string resolved(const std::string& name) {
  // In "\1200" the part before the backslash is empty, so the id is the second field. Other names
  // are shown as they are.
  return name.starts_with('\\') ? nameOf(SpanFields(name, '\\').id(2)) : name;
}

// Kind 1 is the sharer's attack and 2 the sharer's defense; 4 and 5 are the same two seen from
// outside. Another kind or an unlisted troop type gives an empty sentence.
Sentence sentenceOf(std::int32_t kind, std::int32_t troopType, bool metPlayer) {
  for (const auto& wording : wordings) {
    if (std::ranges::count(wording.troopTypes, troopType) == 0) continue;
    // A row without unmanned sentences keeps its usual one even if no player was met.
    const bool isUnmanned = !metPlayer && wording.attackedUnmanned.key;
    if (kind == 1) return isUnmanned ? wording.attackedUnmanned : wording.attacked;
    if (kind == 2) return wording.defended;
    if (kind == 4) return isUnmanned ? wording.sawAttackUnmanned : wording.sawAttack;
    if (kind == 5) return wording.sawDefense;
  }
  return {};
}

// The short form of a report. Field 4 is the text, and field 1 decides which words go around it: 1
// and 2 have their own, and any other value leaves the text bare. Field 5 is formatted if it is a
// number and used as written if not. Field 6 is the color, with the link color when it is missing
// or unreadable.
Drawn getFightReportFive(Fields fields) {
  const auto amount = fields.number(5);
  const auto value = amount ? formatNumber(double(*amount)) : fields.text(5);
  auto text = fields.text(4);
  if (fields.value(1) == 1)
    text = getLang("property_gongji") + " " + text + getLang("codeWord_42", value);
  if (fields.value(1) == 2)
    text = getLang("codeWord_43") + " " + text + getLang("codeWord_44", value);
  return linkText(text, parseColor3b(fields.text(6)).value_or(COLOR_CHAT_LINK));
}

// The number of fields tells the form: 5 or 6 is the short one, 11 or more the full one, and
// anything else is not drawn as a report.
Drawn decodeFightReport(Fields fields, const ChatTextStyle&) {
  if (fields.size() == 5 || fields.size() == 6) return getFightReportFive(fields);
  if (fields.size() < 11) return {};
  const auto kind = fields.value(1);
  // Reports of other players' fights name both sides, which moves the later fields.
  const bool isOwn = kind <= 2;
  // In reports of others this field lies beyond the 11 that are required, so a shorter one shows
  // 0.
  const auto merit = fields.text(isOwn ? 10 : 12);
  // The sharer's own report names only the opponent, in field 4, so 'd' and 'a' both read it and
  // the sentence uses whichever fits. In other reports field 4 is the defender and field 5 the
  // attacker; this moves the troop type and the place by one field, and the losses, the player id
  // and the merit by two.
  const std::map<char, std::string> values{{'d', resolved(fields.text(4))},
                                           {'a', resolved(fields.text(isOwn ? 4 : 5))},
                                           {'p', resolved(fields.text(isOwn ? 6 : 7))},
                                           {'l', fields.text(isOwn ? 8 : 10)},
                                           {'m', merit.empty() ? "0" : merit}};
  // Kind 4 with TROOP_PLAYER in field 6 gives "mail_1101" with "adl", which is filled from fields
  // 5, 4 and 10.
  const auto sentence =
      sentenceOf(kind, fields.value(isOwn ? 5 : 6), isPlayerId(fields.id(isOwn ? 9 : 11)));
  if (!sentence.key) return linkText(getLang("chat_report_plain"));
  std::vector<TextPart> parts;
  // at() throws for an unknown letter, so the wordings may use only the letters in the map above.
  for (const char letter : sentence.values) parts.emplace_back(values.at(letter));
  return linkText(formatText(getLang(sentence.key), std::span<const TextPart>(parts)));
}

// Field 2 is the finished text; tapReplay reads the number of the fight from field 1 of the same
// two.
Drawn decodeFightReportEx(Fields fields, const ChatTextStyle&) {
  return fields.size() == 2 ? linkText(fields.text(2)) : std::nullopt;
}

Drawn decodeSpyReport(Fields fields, const ChatTextStyle&) {
  if (fields.size() < 5 || fields.size() > 7) return {};
  // Six fields mean that the kind is left out. It then counts as 1, and the target begins one
  // field earlier, at 3 instead of 4.
  const bool hasKind = fields.size() != 6;
  const auto kind = hasKind ? fields.value(1) : 1;
  // With five fields only the name and the level are there, so the type does not mark a convoy.
  const auto target = fields.from(hasKind ? 4 : 3);  // name, level, place, type
  const auto type = target.value(4);
  // Three types in a row, beginning with TROOP_IN_TRADE, count as convoys, and so does
  // TROOP_TRADE_BACK.
  const bool isConvoy =
      (type >= TROOP_IN_TRADE && type <= TROOP_IN_TRADE + 2) || type == TROOP_TRADE_BACK;
  if (kind != 1 && kind != 2) return linkText(getLang("chat_report_plain"));
  // The kind chooses the pair of texts, and the convoy test chooses within it: kind 2 with a
  // convoy gives "mail_1124".
  const auto* key =
      kind == 1 ? (isConvoy ? "mail_1122" : "mail_1123") : (isConvoy ? "mail_1124" : "mail_1125");
  return linkText(getLang(key, resolved(target.text(1)), target.value(2), target.text(3)));
}

// 'z' and 'r' have the same fields and share a decoder.
const SpanRow rows[] = {{'z', decodeFightReport},
                        {'r', decodeFightReport},
                        {'f', decodeFightReportEx},
                        {'x', decodeSpyReport}};

}  // namespace
}  // namespace kite
