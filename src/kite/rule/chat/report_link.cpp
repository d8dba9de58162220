/*
 * Turns chat text into links to reports. splitMarkup cuts a message into pieces; one with a tag
 * goes to reportLinkOf, one without is tried as a share payload with fields parted by '|'. A
 * message can thus give several links, in the order of its pieces, and a piece of no known shape
 * is skipped.
 */
#include "kite/rule/chat/report_link.h"

#include <algorithm>

namespace kite {
namespace {

constexpr std::int32_t arenaLink = 3;  // the first field of such a span

// Shares of arena reports: type, sharer, report, opponent, result, read type.
std::optional<ReportLink> arenaShareOf(const SpanFields& payload) {
  constexpr std::int32_t arenaShares[] = {11, 12, 24, 25};
  if (payload.size() != 6 || std::ranges::count(arenaShares, payload.value(1)) == 0) return {};
  return ReportLink{payload.id(2), payload.id(3), payload.value(6)};
}

}  // namespace

std::optional<ReportLink> reportLinkOf(char tag, const SpanFields& fields) {
  const auto size = fields.size();
  // Has to come before the next test, which also takes five fields and would lose the read type.
  if (tag == 'z' && size == 5 && fields.value(1) == arenaLink)
    return ReportLink{fields.id(2), fields.id(3), fields.value(5)};
  if (tag == 'z' && (size == 5 || size == 6 || size == 11 || size == 12))
    return ReportLink{fields.id(2), fields.id(3)};
  if (tag == 'x' && size >= 5 && size <= 7) {
    // With six fields the sharer comes first; with five or seven another field precedes it.
    const std::size_t first = size == 6 ? 1 : 2;
    return ReportLink{fields.id(first), fields.id(first + 1)};
  }
  return {};
}

std::vector<ReportLink> reportLinksIn(std::string_view message) {
  std::vector<ReportLink> links;
  for (const auto& piece : splitMarkup(message)) {
    const auto link = piece.tag == 0 ? arenaShareOf({piece.text, '|'})
                                     : reportLinkOf(piece.tag, SpanFields::ofSpan(piece.text));
    if (link) links.push_back(*link);
  }
  return links;
}

}  // namespace kite
