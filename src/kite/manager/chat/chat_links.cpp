/*
 * Maps a tag, alone or with a kind, to the action that a tap on its span runs. Row objects fill
 * the map as they are constructed, and chatInfoLinkto looks the tapped span up in it. A span
 * without a matching row does nothing.
 */
#include "kite/manager/chat/chat_links.h"

#include "kite/core/clashes.h"

namespace kite {
namespace {

using Key = std::pair<char, std::optional<std::int64_t>>;

// Built on first use, because rows in other files may be constructed before this file's own
// statics.
std::map<Key, ChatLinkAction>& actions() {
  static std::map<Key, ChatLinkAction> all;
  return all;
}

}  // namespace

ChatLinkRow::ChatLinkRow(char tag, ChatLinkAction action, std::source_location where) {
  claimName(std::string("chat link ") + tag, placeText(where));
  actions()[{tag, std::nullopt}] = std::move(action);
}

ChatLinkRow::ChatLinkRow(char tag, std::int64_t kind, ChatLinkAction action,
                         std::source_location where) {
  claimName(std::string("chat link ") + tag + std::to_string(kind), placeText(where));
  actions()[{tag, kind}] = std::move(action);
}

std::int32_t linkIndex(const SpanFields& link, std::int32_t otherwise) {
  const auto target = link.list(2, '|');
  return target.number(2) ? target.value(2) : otherwise;
}

void chatInfoLinkto(const std::string& tagText, const LinkContext& context) {
  const auto pieces = splitMarkup(tagText);
  if (pieces.empty() || pieces[0].tag == 0) return;
  const char tag = pieces[0].tag;
  const ChatLink link{SpanFields::ofSpan(pieces[0].text), context};
  const auto kind = tag == 'l' ? link.list(2, '|').number(1) : link.number(1);
  // Without a readable kind, this is already the key of the whole tag's row.
  auto action = actions().find({tag, kind});
  if (action == actions().end()) action = actions().find({tag, std::nullopt});
  if (action != actions().end()) action->second(link);
}

}  // namespace kite
