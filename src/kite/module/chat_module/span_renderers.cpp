// How each kind of span is drawn. Reports have a file of their own.
#include "engine/files.h"
#include "kite/config/chat/chat.h"
#include "kite/config/officer/officer.h"
#include "kite/kit/names.h"
#include "kite/manager/armory/equip_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/bag/red_packet_manager.h"
#include "kite/manager/chat/chat_text.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/world/troop_kind.h"
#include "kite/rule/role/ids.h"
#include "kite/rule/world/world_util.h"
#include "look/chat.h"
#include "look/icons.h"

namespace kite {
namespace {

using Fields = const SpanFields&;
using Style = const ChatTextStyle&;
using Drawn = std::optional<ChatText>;
using engine::RichPiece;

constexpr int deepestNotice = 3, highestShownLevel = 999, partsBag = 2;
constexpr float emojiSide = 30, emojiInSummary = 22, largestImage = 160;

// A field that is absent or not a number fails, and so does one outside 0 to 999; both ends are
// allowed.
bool isLevel(Fields fields, std::size_t at) {
  const auto level = fields.number(at);
  return level && *level >= 0 && *level <= highestShownLevel;
}

std::string levelText(Fields fields, std::size_t at) {
  return " " + getLang("codeWord_132", fields.value(at));
}

std::string plusText(std::int32_t value) { return value == 0 ? "" : " +" + std::to_string(value); }

Drawn inQuality(std::string text, std::int32_t quality) {
  return linkText(std::move(text), getQualityColor3b(quality));
}

// Field 1, or what a look-up makes of it, in the color of field 2.
Drawn lookedUp(Fields fields, const std::string& found) {
  // The look-up wins over the text that was sent. If both are empty there is no result, and a
  // color that can't be parsed falls back to the normal chat color.
  const auto& text = found.empty() ? fields.text(1) : found;
  if (text.empty()) return {};
  return coloredText(text, parseColor3b(fields.text(2)).value_or(COLOR_NORMAL_CHAT));
}

// Empty names are dropped before the separator is added, so a gap in the middle never leaves two
// separators in a row.
std::string listed(const std::vector<std::string>& names) {
  std::string all;
  for (const auto& name : names)
    if (!name.empty()) all += (all.empty() ? "" : getLang("chat_list_separator") + " ") + name;
  return all;
}

// A configured text with the span's values in its places, read as markup again.
RichPieces filledIn(std::string_view format, Fields values, Style style) {
  // A filled-in text can itself contain notices that lead back here. Depth grows by one each time,
  // so texts at depths 0, 1 and 2 are filled in and one at depth 3 becomes empty, which stops a
  // notice that contains itself.
  if (style.depth >= deepestNotice) return {};
  std::vector<TextPart> parts;
  // Values lose their markup first, so that only the configured text can bring in spans, not a
  // value put into it.
  for (const auto& value : values.all()) parts.emplace_back(withoutMarkup(value));
  // Without values the text skips formatText and is used exactly as it stands.
  const auto markup =
      parts.empty() ? std::string(format) : formatText(format, std::span<const TextPart>(parts));
  return generateWordMsgToTable(markup, {.isSummary = style.isSummary, .depth = style.depth + 1})
      .pieces;
}

Drawn decodePlayer(Fields fields, Style) {
  constexpr std::int64_t lowestNamedId = 1000;
  if (fields.size() < 2) return {};
  auto name = fields.text(2);
  // Ids below 1000 are not taken as players: the name comes from fightNameOf, or is the id itself
  // if that knows none. From 1000 on, or if field 1 is no number, the name in field 2 is kept.
  if (const auto id = fields.number(1); id && *id < lowestNamedId)
    name = fightNameOf(*id).empty() ? fields.text(1) : fightNameOf(*id);
  // A color in field 3 decides the form too: with one the name becomes a link, without one it is
  // plain text.
  const auto color = parseColor3b(fields.text(3));
  return color ? linkText(name, *color) : coloredText(name);
}

Drawn decodeItem(Fields fields, Style) {
  const auto id = fields.value(1);
  const auto thing = itemThing(id);
  if (thing.name.empty()) return {};
  auto name = thing.name;
  // Parts are items of bag 2 sent with at least four fields. Their name depends on field 3 (diy)
  // and field 4 (level), so both must be in range; with fewer fields the plain item name is used.
  if (const auto* row = BagManager::getItemConfig(id);
      row && row->bag_type == partsBag && fields.size() >= 4) {
    if (!isLevel(fields, 3) || !isLevel(fields, 4)) return {};
    name = subColorStr(EquipManager::getEquipName(
        {.itemId = id, .level = fields.value(4), .diy = fields.value(3)}));
  }
  // Added after the name is settled, so parts and other items show their count in the same way.
  // Zero or less shows no count.
  if (fields.id(2) > 0) name += " ×" + grouped(fields.id(2));
  return inQuality(name, thing.quality);
}

Drawn decodeBuild(Fields fields, Style) { return lookedUp(fields, fightNameOf(fields.id(1))); }

Drawn decodePZdesName(Fields fields, Style) {
  std::vector<std::string> names;
  // Ids are separated by spaces. Those without a name are skipped later, and if none has one,
  // lookedUp shows field 1 as it came.
  for (const auto id : fields.list(1, ' ').values()) names.push_back(nameOf(id));
  return lookedUp(fields, listed(names));
}

Drawn decodeMoreItems(Fields fields, Style) {
  const auto pairs = fields.list(1, ' ');
  std::vector<std::string> names;
  // Odd places hold ids and even ones counts, and a missing count means 1: "11 3 12" is three of
  // item 11 and one of item 12.
  for (std::size_t at = 1; at <= pairs.size(); at += 2) {
    if (const auto name = itemThing(pairs.value(at)).name; !name.empty())
      names.push_back(name + " ×" + grouped(pairs.number(at + 1).value_or(1)));
  }
  return lookedUp(fields, listed(names));
}

Drawn decodeString(Fields fields, Style style) {
  // A color given by the surrounding style goes before the one in field 2.
  if (style.color && !fields.text(1).empty()) return coloredText(fields.text(1), *style.color);
  return lookedUp(fields, {});
}

Drawn decodeNumber(Fields fields, Style) {
  constexpr std::size_t codeLength = 7;
  // The color starts with the same sign that separates fields, so the fields are joined again
  // before it is looked for. In "#ff0000150" the first seven characters are the color and "150" is
  // left. If they don't parse, the whole text stays.
  auto text = fields.joined('#');
  const auto color =
      text.starts_with('#') ? parseColor3b(text.substr(0, codeLength)) : std::nullopt;
  if (color) text.erase(0, codeLength);
  if (text.empty()) return {};
  return coloredText(text, color.value_or(Color{255, 247, 221}));
}

Drawn decodeLanguage(Fields fields, Style) {
  const auto key = fields.joined('#');
  // An unknown key is shown itself, so the reader sees something rather than a blank.
  return coloredText(findLang(key).empty() ? key : getLang(key));
}

Drawn decodeLink(Fields fields, Style) {
  if (fields.size() < 2) return {};
  return linkText(nameOf(fields.id(1), fields.text(1)));
}

Drawn decodeGongGao(Fields fields, Style style) {
  // Free text has two forms. With a positive field 2, field 3 is read as markup, and the empty
  // list from beyond the last field means that no values are put in. Otherwise everything from
  // field 3 on is joined again and shown as plain text.
  if (fields.value(1) == GongGaoCfg::freeText) {
    if (fields.size() <= 2) return ChatText{};
    if (fields.id(2) > 0)
      return ChatText{filledIn(fields.text(3), fields.from(fields.size() + 1), style)};
    return coloredText(fields.from(3).joined('#'), Color::hex(0xFEDA6E));
  }
  const auto* notice = config<GongGaoCfg>().find(fields.value(1));
  if (!notice) return {};
  // Field 1 picks the notice, so the values for its places start at field 2.
  return ChatText{filledIn(getLang(notice->content), fields.from(2), style)};
}

Drawn decodeQuestion(Fields fields, Style style) {
  const auto* question = config<qiangdaCfg>().find(fields.value(1));
  // An unknown question still returns a text, though an empty one, whereas an unknown notice above
  // returns none.
  if (!question) return ChatText{};
  return ChatText{filledIn(getLang(question->neirong), fields.from(2), style),
                  ChatText::Special::Quiz, question->id};
}

// The piece's text is not drawn; it stands for the emoji where only text can be shown.
Drawn decodeEmoji(Fields fields, Style style) {
  const auto* emoji = config<EmojiCfg>().find(fields.value(1));
  // An emoji span has its id and nothing else; further fields make it invalid.
  if (!emoji || fields.size() > 1) return {};
  const float side = style.isSummary ? emojiInSummary : emojiSide;
  // The node is made later, so the closure copies the row and the size instead of pointing at the
  // arguments.
  const auto make = [row = *emoji, side]() -> engine::NodeRef {
    using namespace engine;
    auto face = engine::make<Sprite>(look::chat::emoji(row.file, row.color, side));
    // The face swells to 1.2 and shrinks back pinlv times; with 0 it stands still.
    if (row.pinlv > 0)
      face->run(repeat(row.pinlv, sequence({scaleTo(0.15, 1.2f), scaleTo(0.15, 1)})));
    return face;
  };
  return ChatText{{{.kind = RichPiece::Kind::Node, .text = "[" + emoji->word + "]", .make = make}}};
}

// "#name" is an icon; anything else is a picture inside the resource folder.
Drawn decodeImage(Fields fields, Style) {
  const auto path = fields.joined('#');
  // The test for empty comes first because the next one reads the first character. Icon names skip
  // the folder test, since they are looked up and not opened as a path.
  if (path.empty() || (path[0] != '#' && !engine::staysInside(path))) return {};
  const auto make = [path]() -> engine::NodeRef {
    auto image = engine::make<engine::Sprite>(path[0] == '#' ? look::icon(path.substr(1), emojiSide)
                                                             : engine::pictureFile(path));
    const auto [width, height] = image->size();
    // The limit is itself among the values compared, so the scale never exceeds 1 and the divisor
    // is never 0. A picture of 320 by 80 shrinks to 160 by 40, and one of 100 by 50 keeps its
    // size.
    const float scale = largestImage / std::max({width, height, largestImage});
    image->setSize({width * scale, height * scale});
    return image;
  };
  return ChatText{{{.kind = RichPiece::Kind::Node, .make = make}}};
}

Drawn decodePos(Fields fields, Style) {
  if (fields.size() < 3 || fields.size() > 7) return {};
  // Three or four fields are the short form, with the object in field 1. Five to seven are the
  // long one, with the tile there and the object in field 6. The name in field 2 is used if the
  // object is not a configured one.
  const bool isShort = fields.size() <= 4;
  const auto object = fields.id(isShort ? 1 : 6);
  const auto name = isConfiguredId(object) ? nameOf(object, fields.text(2)) : fields.text(2);
  if (isShort) return linkText(name);
  if (!isLevel(fields, 3)) return {};
  const auto text = name + levelText(fields, 3) + " " + tileText(fields.value(1));
  // Quality 0 means no color of its own, so the link keeps its default look.
  return fields.value(4) == 0 ? linkText(text) : inQuality(text, fields.value(4));
}

Drawn decodeShip(Fields fields, Style) {
  const auto* ship = ShipManager::getShipCfgById(fields.value(1));
  if (fields.size() < 3 || !ship || !isLevel(fields, 2)) return {};
  // The name is the one that was sent, but the color comes from the ship's configured row.
  return inQuality(fields.text(3), ship->color);
}

Drawn decodeWeapon(Fields fields, Style) {
  const auto thing = itemThing(fields.value(1));
  if (thing.name.empty()) return {};
  return inQuality(thing.name, thing.quality);
}

Drawn decodeJunguan(Fields fields, Style) {
  if (fields.size() < 5 || !isLevel(fields, 3) || !config<JunguanCfg>().find(fields.value(1)))
    return {};
  return inQuality(fields.text(2), fields.value(4));
}

Drawn decodeCommanderEquip(Fields fields, Style) {
  // Field 1 tells which kind of thing this is, and the meaning of every later field depends on it.
  switch (fields.value(1)) {
    case 100:  // commander equipment
      if (!isLevel(fields, 4) || !isLevel(fields, 6)) return {};
      return inQuality(fields.text(3) +
                           (fields.value(4) == 0 ? "" : formatText("(%d)", fields.value(4))) +
                           levelText(fields, 6),
                       fields.value(5));
    case 110:  // achievement
      return linkText(fields.text(4), COLOR_NORMAL_CHAT);
    case 120: {  // energy card
      // The card's name is looked up by its id, so the name that was sent is not used and an
      // unknown card gives no result.
      const auto name = itemThing(fields.value(2)).name;
      if (name.empty() || !isLevel(fields, 4) || !isLevel(fields, 5)) return {};
      return inQuality(name + plusText(fields.value(5)) + levelText(fields, 4), fields.value(7));
    }
    case 130:  // weapon device
      if (!isLevel(fields, 5) || !isLevel(fields, 6)) return {};
      // With a 1 in field 8 the name stands alone; otherwise it is set into a text together with
      // fields 6 and 5.
      return inQuality(fields.value(8) == 1 ? fields.text(4)
                                            : getLang("armsDevice_35", fields.text(4),
                                                      fields.value(6), fields.value(5)),
                       fields.value(7));
    case 140:  // gifts of activities
    case 150:
    case 170:
      return linkText(fields.text(2), Color{109, 219, 242});
    case 160:  // warship
      if (!isLevel(fields, 4)) return {};
      return inQuality(fields.text(3) + levelText(fields, 4), fields.value(5));
  }
  // Numbers that no case knows give no result.
  return {};
}

Drawn decodeTrade(Fields fields, Style) {
  constexpr int harbor = 1, lastKind = 3;
  const auto kind = fields.value(1), type = fields.value(2);
  if (kind < harbor || kind > lastKind) return {};
  // A harbor is told by its name, level and tile. For the other kinds field 2 is a state instead,
  // and states that are not named here fall to "trade_38".
  if (kind == harbor) {
    return linkText(getLang("chat_harbor", fields.text(2)) + levelText(fields, 5) + " " +
                    tileText(fields.value(4)));
  }
  const auto state = getLang(type == GameDef::TROOP_IN_TRADE     ? "trade_39"
                             : type == GameDef::TROOP_TRADE_BACK ? "trade_40"
                                                                 : "trade_38");
  const auto tile = WorldUtil::numToTile(fields.value(4));
  return linkText(getLang("trade_45", fields.text(3), state, fields.value(5), tile.x, tile.y));
}

Drawn decodeURL(Fields fields, Style) {
  // The link shows field 1. Exactly two fields are required, so an address that was split further
  // gives no result.
  return fields.size() == 2 ? linkText(fields.text(1)) : std::nullopt;
}

Drawn decodeHongbao(Fields fields, Style style) {
  constexpr int fromQuiz = 2, festive = 4;
  // Both words must be there, spelled exactly so, or the span is no packet at all.
  if (fields.text(2) != "zhende" || fields.text(3) != "hongbao") return {};
  const auto kind = fields.value(4);
  RichPiece piece{.text = getLang(kind == festive ? "chat_0038" : "chat_0024"),
                  .color = Color{255, 79, 79},
                  .touchable = true};
  // A summary keeps the one-line text; elsewhere the same piece becomes a node that draws the
  // packet.
  if (!style.isSummary) {
    piece.kind = RichPiece::Kind::Node;
    piece.make = [kind, id = fields.id(1)] {
      const auto* title = kind == fromQuiz  ? "chat_packet_quiz"
                          : kind == festive ? "chat_packet_festive"
                                            : "chat_packet";
      // The caption is a function and not a text, so each call reads the packet's state afresh.
      // Opened is asked before expired, so a packet that is both reads as opened.
      return look::chat::redPacket(getLang(title), [id] {
        const auto& packets = the<RedPacketManager>();
        return getLang(packets.isOpened(id)     ? "chat_packet_opened"
                       : packets.hasExpired(id) ? "chat_packet_expired"
                                                : "chat_packet_tap");
      });
    };
  }
  return ChatText{.pieces = {std::move(piece)},
                  .specialType = kind == festive ? ChatText::Special::FestivePacket
                                                 : ChatText::Special::RedPacket,
                  .npcHead = kind == fromQuiz};
}

// Case matters in the letters: 'i' is one item and 'I' a list of them, and 'h' is a ship while 'H'
// is a packet.
const SpanRow rows[] = {
    {'p', decodePlayer},    {'i', decodeItem},      {'b', decodeBuild},
    {'B', decodePZdesName}, {'I', decodeMoreItems}, {'s', decodeString},
    {'n', decodeNumber},    {'y', decodeLanguage},  {'l', decodeLink},
    {'g', decodeGongGao},   {'a', decodeQuestion},  {'e', decodeEmoji},
    {'j', decodeImage},     {'t', decodePos},       {'h', decodeShip},
    {'w', decodeWeapon},    {'c', decodeJunguan},   {'E', decodeCommanderEquip},
    {'m', decodeTrade},     {'u', decodeURL},       {'H', decodeHongbao},
};

}  // namespace
}  // namespace kite
