#pragma once
#include "kite/rule/chat/markup.h"

// The links to reports that players post in the chat and the circle.
namespace kite {

struct ReportLink {
  std::int64_t sharer = 0;
  std::int64_t report = 0;
  std::optional<std::int32_t> readType = {};  // an ArenaReadType; none: it is in the sharer's mail
};

// Reads the fields of a span with this tag; none if the span is no such link.
std::optional<ReportLink> reportLinkOf(char tag, const SpanFields& fields);
// All links in a message, which is markup or the payload of a share.
std::vector<ReportLink> reportLinksIn(std::string_view message);

}  // namespace kite
