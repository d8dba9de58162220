#pragma once
#include <source_location>

#include "engine/text.h"
#include "kite/event/chat/chat.h"
#include "kite/rule/chat/markup.h"
#include "look/theme.h"

// Turns chat markup into the pieces of a rich label. A piece that can be tapped is named by its
// span, which is what chatInfoLinkto() takes.
namespace kite {

inline constexpr engine::Color COLOR_NORMAL_CHAT = look::palette::ice;
inline constexpr engine::Color COLOR_CHAT_LINK = look::palette::cyan;
inline constexpr std::int32_t COLOR_CHAT_LIGHT_INT = 0xF7DC92;
inline constexpr float chatContentSize = 20;

using RichPieces = std::vector<engine::RichPiece>;

struct ChatText {
  enum class Special : std::uint8_t { None, RedPacket, Quiz, FestivePacket };

  RichPieces pieces = {};
  Special specialType = Special::None;
  std::int32_t questionId = 0;  // of a quiz
  bool npcHead = false;         // the red packet comes from the quiz master

  bool isRedPacket() const {
    return specialType == Special::RedPacket || specialType == Special::FestivePacket;
  }
};

struct ChatTextStyle {
  std::int64_t roleId = 0;                  // the strongest players write in gold
  std::optional<engine::Color> color = {};  // of plain and of colored text
  bool isSummary = false;                   // for one line: a red packet is only named
  int depth = 0;                            // of notices inside notices
};
ChatText generateWordMsgToTable(std::string_view markup, const ChatTextStyle& style = {});

// Draws a span, or gives nothing if it is malformed; its raw text is then shown.
using SpanRenderer =
    std::function<std::optional<ChatText>(const SpanFields&, const ChatTextStyle&)>;
// Adds a kind of span, in any file:
//   const SpanRow webLink{'u', [](auto& fields, auto&) { return linkText(fields.text(1)); }};
struct SpanRow {
  SpanRow(char tag, SpanRenderer render,
          std::source_location where = std::source_location::current());
};
// What most renderers give: underlined and tappable, or just colored.
std::optional<ChatText> linkText(std::string text, engine::Color color = COLOR_CHAT_LINK);
std::optional<ChatText> coloredText(std::string text, engine::Color color = COLOR_NORMAL_CHAT);

// A message on one line: its channel, its sender and its content.
enum class ChatLinePlace : std::uint8_t { List, Ticker };
RichPieces generateSimpleChatInfo(const ChatMessage& message,
                                  ChatLinePlace place = ChatLinePlace::List);
// Under which name the system sends this text.
std::string getSenderName(std::string_view markup);

}  // namespace kite
