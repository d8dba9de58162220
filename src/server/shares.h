#pragma once
#include "kite/rule/chat/report_link.h"
#include "server/player.h"

// Reports are private until their owner posts a link. Whatever is shown to others passes through
// posted(), and each kind of report notes with onShare() who may read it from then on.
namespace server {

// A topic, or a single role. It can be stored.
struct Audience {
  RoleId role = 0;        // 0: the topic
  std::int32_t kind = 0;  // a TopicKind
  std::int64_t id = 0;

  static Audience of(Topic topic) { return {0, std::int32_t(topic.kind), topic.id}; }
  friend bool operator==(const Audience&, const Audience&) = default;
};
using Audiences = std::vector<Audience>;

void admit(Audiences& audiences, const Audience& more);
bool isAmong(const World& world, RoleId reader, const Audiences& audiences);

// Call this for whatever a player shows to others: markup, or the payload of a share. The readers
// may then open the player's reports that it links to.
void posted(Player& author, std::string_view message, const Audience& readers);
// A link can be forged, so the handler opens only what its author holds, whomever the link names.
void onShare(std::function<void(Player& owner, const kite::ReportLink&, const Audience&)> handler);

}  // namespace server
