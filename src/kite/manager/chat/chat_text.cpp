/*
 * Draws chat messages by looking up a renderer for each span of the markup in a table keyed by
 * tag. SpanRow objects fill that table, and generateWordMsgToTable() splits a text, calls the
 * renderers and joins their pieces. generateSimpleChatInfo() puts channel and sender in front of
 * that result, or of a short voice summary.
 */
#include "kite/manager/chat/chat_text.h"

#include "kite/config/chat/chat.h"
#include "kite/core/clashes.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/chat/chat.h"

namespace kite {
namespace {

using engine::RichPiece;

constexpr Color strongestColor = Color::hex(0xFFD736), systemColor = Color::hex(0xFFD249);

// The table is built at its first use, because SpanRow objects in other files may register before
// the globals of this file are initialized.
std::map<char, SpanRenderer>& renderers() {
  static std::map<char, SpanRenderer> all;
  return all;
}

Color getNomalColor(std::int64_t roleId) {
  const bool isStrongest =
      roleId != 0 && std::ranges::count(the<RoleManager>().getPowerRank3Arr(), roleId) > 0;
  return isStrongest ? strongestColor : COLOR_NORMAL_CHAT;
}

RichPiece channelLabel(const ChatMessage& message) {
  const auto label = [](const char* key, Color color) {
    return RichPiece{.text = getLang(key) + " ", .color = color};
  };
  switch (message.channel) {
    case WorldChannel:
      return label(message.mapId >= 1 ? "codeWord_37" : "codeWord_38", systemColor);
    case CorpsChannel:
      return label("codeWord_39", Color::hex(0x10C3E9));
    case PrivateChannel:
      return label("codeWord_40", Color::hex(0xC79BFF));
  }
  // A channel without a label of its own shows its number.
  return {.text = std::to_string(message.channel) + " ", .color = Color{48, 200, 214}};
}

RichPiece senderLabel(const ChatMessage& message) {
  const auto& sender = message.senderInfo;
  if (message.isFromSystem())
    return {.text = getSenderName(message.contentInfo.msg) + ": ", .color = systemColor};
  return {.text = sender.name + ": ",
          .color = look::palette::white,
          .bold = true,
          .name = "<p>" + joinFields({sender.playerId, sender.name}),
          .touchable = true};
}

}  // namespace

SpanRow::SpanRow(char tag, SpanRenderer render, std::source_location where) {
  claimName(std::string("chat span ") + tag, placeText(where));
  renderers()[tag] = std::move(render);
}

// The piece gets no name here; generateWordMsgToTable() fills in the span it came from.
std::optional<ChatText> linkText(std::string text, Color color) {
  return ChatText{{{.text = std::move(text),
                    .color = color,
                    .bold = true,
                    .underline = true,
                    .touchable = true}}};
}

std::optional<ChatText> coloredText(std::string text, Color color) {
  return ChatText{{{.text = std::move(text), .color = color}}};
}

ChatText generateWordMsgToTable(std::string_view markup, const ChatTextStyle& style) {
  ChatText text;
  // A color given by the style wins over the gold of the strongest players.
  const Color plain = style.color.value_or(getNomalColor(style.roleId));
  for (const auto& piece : splitMarkup(markup)) {
    const auto renderer = renderers().find(piece.tag);
    auto drawn = renderer == renderers().end()
                     ? std::nullopt
                     : renderer->second(SpanFields::ofSpan(piece.text), style);
    // An unknown tag and a renderer that gives nothing end alike: the raw text stays visible in
    // the plain color.
    if (!drawn) {
      text.pieces.push_back({.text = std::string(piece.text), .color = plain});
      continue;
    }
    for (auto& part : drawn->pieces) {
      // A renderer may name a piece itself, and that name is kept.
      if (part.touchable && part.name.empty()) part.name = piece.text;
      text.pieces.push_back(std::move(part));
    }
    // Spans without a special type leave an earlier one in place, while a later special span
    // replaces it: a red packet followed by a quiz makes the whole text a quiz.
    if (drawn->specialType == ChatText::Special::None) continue;
    text.specialType = drawn->specialType;
    text.questionId = drawn->questionId;
    text.npcHead = drawn->npcHead;
  }
  return text;
}

RichPieces generateSimpleChatInfo(const ChatMessage& message, ChatLinePlace place) {
  RichPieces line;
  // Only a world message in the ticker goes without its channel label.
  if (place != ChatLinePlace::Ticker || message.channel != WorldChannel)
    line.push_back(channelLabel(message));
  line.push_back(senderLabel(message));
  // A voice message ends here, so its markup is never drawn.
  if (message.isVoice()) {
    line.push_back(
        {.text = getLang("chat_voice_summary", message.contentInfo.duration), .color = COLOR_5});
    return line;
  }
  const ChatTextStyle style{.roleId = message.senderInfo.playerId, .isSummary = true};
  std::ranges::move(generateWordMsgToTable(message.shownText(), style).pieces,
                    std::back_inserter(line));
  return line;
}

std::string getSenderName(std::string_view markup) {
  // Only a notice at the very start of the text counts. Its field 1 is the key into GongGaoCfg;
  // without a matching row the general name codeWord_14 is used.
  const auto* notice = markup.starts_with("<g>")
                           ? config<GongGaoCfg>().find(SpanFields::ofSpan(markup).value(1))
                           : nullptr;
  return getLang(notice ? notice->title : "codeWord_14");
}

}  // namespace kite
