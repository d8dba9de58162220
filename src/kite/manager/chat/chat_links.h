#pragma once
#include <functional>
#include <source_location>

#include "kite/event/chat/chat.h"
#include "kite/rule/chat/markup.h"

// What a tap on a span does. Each feature adds the rows for its own spans, in its own file. Every
// field may be forged, so check ids and clamp numbers before showing anything.
namespace kite {

struct LinkContext {
  ChatRef chatData = {};                      // the message that holds the span, if there is one
  bool lookReq = false;                       // a player's span opens the player card at once
  std::optional<ChatShowType> headType = {};  // else it opens the menu of this place
  std::function<void()> share = {};  // the sheet of the player's own thing offers to share it
};

// `tagText` is the name of the tapped piece: the span without its closing tag.
void chatInfoLinkto(const std::string& tagText, const LinkContext& context = {});

// Rows take the spans of a tag, or only those of one kind: the module number of a link <l>, or the
// first field of any other span. A row for the kind comes before the row for the whole tag.
//   const ChatLinkRow officer{'c', [](auto& fields) { open(...); }};
//   const ChatLinkRow achievement{'E', 110, [](auto& fields) { ... }};
struct ChatLink : SpanFields {
  const LinkContext& context;
};
using ChatLinkAction = std::function<void(const ChatLink& fields)>;
struct ChatLinkRow {
  ChatLinkRow(char tag, ChatLinkAction action,
              std::source_location where = std::source_location::current());
  ChatLinkRow(char tag, std::int64_t kind, ChatLinkAction action,
              std::source_location where = std::source_location::current());
};

// Field 2 of a link <l> is "module|index|subIndex". This is the index, or `otherwise`.
std::int32_t linkIndex(const SpanFields& link, std::int32_t otherwise = 1);

}  // namespace kite
