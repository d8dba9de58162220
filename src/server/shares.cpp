/*
 * Passes every report link in a posted message to all registered handlers, and keeps
 * duplicate-free lists of the audiences that may read something.
 */
#include "server/shares.h"

#include <algorithm>

#include "server/topics.h"

namespace server {
namespace {

auto& handlers() {
  static std::vector<std::function<void(Player&, const kite::ReportLink&, const Audience&)>> all;
  return all;
}

}  // namespace

void admit(Audiences& audiences, const Audience& more) {
  if (std::ranges::count(audiences, more) == 0) audiences.push_back(more);
}

bool isAmong(const World& world, RoleId reader, const Audiences& audiences) {
  return std::ranges::any_of(audiences, [&](const Audience& each) {
    // A named role is compared directly; a topic is resolved when asked, so it follows whom the
    // topic reaches at that time.
    if (each.role != 0) return each.role == reader;
    return reaches(world, {.roleId = 0, .topic = Topic{TopicKind(each.kind), each.id}}, reader);
  });
}

void posted(Player& author, std::string_view message, const Audience& readers) {
  for (const auto& link : kite::reportLinksIn(message))
    for (const auto& handler : handlers()) handler(author, link, readers);
}

void onShare(std::function<void(Player&, const kite::ReportLink&, const Audience&)> handler) {
  handlers().push_back(std::move(handler));
}

}  // namespace server
