// The texts that shares become. Kinds that need the tables of another feature stand with it.
#include "kite/config/chat/chat.h"
#include "kite/config/equip/commander_equip.h"
#include "kite/config/officer/officer.h"
#include "kite/kit/edition.h"
#include "kite/kit/names.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/chat/chat_text.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"

namespace kite {
namespace {

using namespace GameDef;
using Fields = const SpanFields&;
constexpr auto raw = SpanValue::raw;

// The leading values, then the payload's fields from `first` to `last` as they are.
std::string spanOf(char tag, std::vector<SpanValue> values, Fields fields, std::size_t first,
                   std::size_t last) {
  // Both ends are included, so 2 and 6 append five fields, and a `last` below `first` appends
  // none.
  for (auto at = first; at <= last; ++at) values.push_back(raw(fields.text(at)));
  return markupSpan(tag, values);
}

std::string caption(const char* key) {
  return markupSpan('s', {getLang(key), COLOR_CHAT_LIGHT_INT});
}

// id, level, own name, time, weapon slots, aptitudes, reset experience, generation, warships
std::string parseShipShare(Fields f) {
  // An id without a table row gives an empty span, and expandShare then drops the whole message.
  const auto* row = ShipManager::getShipCfgById(f.value(1));
  if (!row) return {};
  const auto name = ShipManager::getShipName(*row, f.text(3), f.value(8)) + " " +
                    getLang("codeWord_132", f.value(2));
  // Fields 4 to 6 are joined into one value with nothing between them; 7 to 9 follow as values of
  // their own.
  return spanOf('h', {row->id, f.value(2), name, f.text(3), raw(f.text(4) + f.text(5) + f.text(6))},
                f, 7, 9);
}

// id, count, properties ("&key*value" each), and perhaps counter and aura
std::string parseWuQiShare(Fields f) {
  const auto name = itemThing(f.value(1)).name;
  if (name.empty()) return {};
  // Properties begin with '&', so one inside the name would read as the start of a property. It
  // becomes '+': "A&B" with "&1*20" gives "A+B&1*20".
  const SpanValue plainName(SpanFields(name, '&').joined('+'));
  // Counter and aura are copied only as far as they exist: with three fields the range runs from 4
  // to 3 and nothing is added.
  return spanOf('w', {f.value(1), f.id(2), raw(plainName.text + f.text(3))}, f, 4,
                std::min<std::size_t>(f.size(), 5));
}

// id, level, upgrades, worn pieces, quality, own position and stones
std::string parseEquipShare(Fields f) {
  const auto* row = config<EquipTableCfg>().find(f.value(1));
  if (!row) return {};
  // The table's pinzhi is the fallback when field 5 brings no quality.
  const auto quality = f.number(5) ? f.value(5) : row->pinzhi;
  // With sanjian 1 the upgrades stand alone in the last value. Otherwise fields 4 and 6 are put
  // right behind them, so any separator has to be inside those fields.
  const auto suit = row->sanjian == 1 ? "" : f.text(4) + f.text(6);
  // The builders of 'E' spans in this file each put a different number first, such as 100 here,
  // 120 for energy cards and 160 for warships. A new one should stay distinct.
  return markupSpan('E', {100, row->id, itemThing(row->id).name, f.value(2), quality,
                          raw(std::to_string(f.value(3)) + suit)});
}

// id, refits, level, four properties
std::string parsePeiJianShare(Fields f) {
  // No table is asked here, so an unknown id still gives a span. The fields from 4 on stay
  // together in one raw value, with '|' between them.
  return markupSpan('i', {f.value(1), 0, f.value(2), f.value(3), raw(f.from(4).joined('|'))});
}

// id, level, quality, skills, tactics, adjutants
std::string parseJunGuanShare(Fields f) {
  constexpr int highestPlainQuality = 6;
  const auto* row = config<JunguanCfg>().find(f.value(1));
  if (!row) return {};
  // Quality 6 still shows the plain name; 7 and above add the star text.
  const auto star = f.value(3) > highestPlainQuality ? getLang("common_star") : "";
  return spanOf('c', {row->id, getLang(row->name) + star}, f, 2, 6);
}

// id, level, refits, unit, quality
std::string parseXiKaShare(Fields f) {
  const auto name = itemThing(f.value(1)).name;
  return name.empty() ? "" : spanOf('E', {120, f.value(1), name}, f, 2, 5);
}

// id, level, quality, slot, carrier, combinations
std::string parseBattleShipShare(Fields f) {
  const auto* row = BattleShipManager::getZhanJianCfg(f.value(1));
  return row ? spanOf('E', {160, row->id, getLang(row->name)}, f, 2, 6) : "";
}

// An entry registers itself when it is constructed, so standing in this table is enough to make a
// builder reachable. These return only the span, and expandShare puts the sharer's name with it.
const SharedThingRow things[] = {
    {SHARE_TYPE_1, parseShipShare},    {SHARE_TYPE_6, parseWuQiShare},
    {SHARE_TYPE_7, parseEquipShare},   {SHARE_TYPE_8, parsePeiJianShare},
    {SHARE_TYPE_9, parseJunGuanShare}, {SHARE_TYPE_14, parseWuQiShare},
    {SHARE_TYPE_23, parseXiKaShare},   {SHARE_TYPE_30, parseBattleShipShare},
};

// A text filled with the fields of these numbers.
std::string filled(const char* key, Fields f, std::initializer_list<std::size_t> order) {
  // `order` names the field for each place in the text and may repeat one: {1, 2, 2, 3} puts field
  // 2 into the second and third places.
  std::vector<TextPart> parts;
  for (const auto at : order) parts.emplace_back(spanField(f.text(at)));
  return formatText(getLang(key), std::span<const TextPart>(parts));
}

ShareBuilder sentence(const char* key) {
  // Only the key is held. The text is looked up when a share is built, not while the tables are
  // being set up.
  return [key](Fields f) { return filled(key, f, {1, 2, 3, 4, 5, 6}); };
}

// sharer's id, report, opponent, result, read type
ShareBuilder duelReport(const char* opening, bool hasAttacked) {
  return [=](Fields f) {
    const auto& opponent = f.text(3);
    // A leading backslash marks a list instead of a plain name: "\501" splits into an empty entry
    // and 501, and entry 2 is the id whose name is looked up.
    const auto name = opponent.starts_with('\\') ? fightNameOf(f.list(3, '\\').id(2)) : opponent;
    const bool hasWon = f.value(4) == 1;
    // An attacker's result is a single text; a defender's is two, with arena_1042 in front.
    const auto result =
        hasAttacked ? getLang(hasWon ? "arena_1036" : "arena_1037")
                    : getLang("arena_1042") + " " + getLang(hasWon ? "arena_1039" : "arena_1040");
    auto begin = getLang(opening);
    std::erase(begin, '#');
    return markupSpan('z', {3, f.id(1), f.id(2), begin + " " + name + " " + result, f.value(5)});
  };
}

std::string parseConquestShare(Fields f) {
  // Takes the same won and lost texts as share types 3 and 4, with the fixed conquest_71 in the
  // second place.
  return getLang(f.value(1) == 1 ? "team_1351" : "team_1353", f.text(2), getLang("conquest_71"),
                 f.text(3), f.text(4), f.text(5), f.text(6));
}

std::string parseTradeShare(Fields f) {
  const auto kind = f.value(1);
  // No values lead the span. Kind 2 copies fields 1 to 12, kinds 1 and 3 copy fields 1 to 5, and
  // other kinds give nothing.
  return kind >= 1 && kind <= 3 ? spanOf('m', {}, f, 1, kind == 2 ? 12 : 5) : "";
}

std::string parseTeamControlShare(Fields f) {
  constexpr const char* keys[] = {"teamControl_0032", "teamControl_0033", "teamControl_0034"};
  // The field counts from 1 and the array from 0, so 3 picks teamControl_0034.
  return f.value(1) >= 1 && f.value(1) <= 3 ? getLang(keys[f.value(1) - 1]) : "";
}

std::string parseTeamNoticeShare(Fields f) {
  // A recruitment without words of its own gets the standard invitation.
  const auto text = f.text(2).empty() ? getLang("chat_yaoqing") : nl2Str(f.text(2));
  return spanOf('g', {GongGaoCfg::recruitment, f.text(1), text}, f, 3, 7);
}

std::string parseDeviceShare(Fields f) {
  // Ordered by the value of field 7, not by key number: 4 picks armsDevice_32. A value outside 1
  // to 4 leaves the bare span without a sentence.
  constexpr const char* keys[] = {"armsDevice_31", "armsDevice_33", "armsDevice_34",
                                  "armsDevice_32"};
  const auto span = spanOf('E', {130}, f, 1, 7);
  return f.value(7) >= 1 && f.value(7) <= 4 ? getLang(keys[f.value(7) - 1], span) : span;
}

// role id, name, head, frame, cap, glasses, gift, its index
ShareBuilder gift(const char* key, std::int32_t code) {
  return [=](Fields f) {
    // Field 7 is used twice: its item name goes into the sentence, and the number itself travels
    // in the span with the other fields.
    return getLang(key, itemThing(f.value(7)).name,
                   spanOf('E', {code, getLang("activity_1869")}, f, 1, 8));
  };
}

// These builders get the fields right behind the share number, and what they return is the whole
// message, with no name added.
const ShareTypeRow messages[] = {
    {SHARE_TYPE_2, sentence("team_yanxi_25")},
    {SHARE_TYPE_3, sentence("team_1351")},
    {SHARE_TYPE_4, sentence("team_1353")},
    {SHARE_TYPE_5,
     [](Fields f) {
       return caption("troop_1016") + " " +
              markupSpan('t', {f.text(1), f.text(2), f.text(3), f.text(4), "", f.text(5)});
     }},
    {SHARE_TYPE_10,
     [](Fields f) {
       return caption("kf_warlord_45") + " " +
              markupSpan('t', {f.text(1), f.text(2), f.text(3), 0, 1003, ""});
     }},
    {SHARE_TYPE_11, duelReport("arena_1038", true)},
    {SHARE_TYPE_12, duelReport("arena_1041", false)},
    {SHARE_TYPE_15, parseConquestShare},
    {SHARE_TYPE_16, [](Fields f) { return filled("luckBox_18", f, {1, 2, 2, 3}); }},
    {SHARE_TYPE_17, sentence("luckBox_17")},
    {SHARE_TYPE_18, parseTradeShare},
    {SHARE_TYPE_19, parseTeamControlShare},
    {SHARE_TYPE_20,
     [](Fields f) {
       // With a language code below 100 the text takes three values, field 2 both first and last;
       // otherwise it takes fields 1 and 2 once each.
       return languageCode() < 100 ? filled("team_1296", f, {2, 1, 2})
                                   : filled("team_1296", f, {1, 2});
     }},
    {SHARE_TYPE_21, parseTeamNoticeShare},
    {SHARE_TYPE_22,
     [](Fields f) {
       // The second value is a fixed text, so the payload's field 2 lands in the third place.
       return caption("siege_20") + " " +
              markupSpan('t', {f.text(1), getLang("siege_21"), f.text(2)});
     }},
    {SHARE_TYPE_24, duelReport("fair_42", true)},
    {SHARE_TYPE_25, duelReport("fair_43", false)},
    {SHARE_TYPE_26, parseDeviceShare},
    {SHARE_TYPE_27, gift("activity_1868", 140)},
    {SHARE_TYPE_31,
     [](Fields f) {
       return getLang("activity_1967", spanOf('E', {150, getLang("activity_1968")}, f, 1, 6));
     }},
    {SHARE_TYPE_32, gift("activity_2055", 170)},
};

}  // namespace
}  // namespace kite
