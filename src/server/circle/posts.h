#pragma once
#include "kite/message/circle/posts.h"
#include "kite/message/service/report.h"
#include "server/topics.h"

// The posts of the battle-report circle.
namespace server {

struct PostComment {
  RoleId author = 0;
  std::string text;
  std::int64_t time = 0;
};

struct CirclePost {
  std::int64_t id = 0;
  RoleId author = 0;
  std::int32_t server = 0;
  std::string words = {}, attachment = {};
  std::int64_t time = 0;
  std::vector<RoleId> likes = {};
  std::vector<PostComment> comments = {};  // the oldest first
  std::int32_t classicWeek = 0;            // the Monday of the week whose classic it is
  // A copy of the attached battle report, which outlasts the one in the author's mail.
  std::vector<kite::FightReportDetail> report = {};
};

// The comments on a post, without those by players whom the reader blocks.
std::vector<PostComment> commentsFor(const State& reader, const CirclePost& post);

// Others' likes and comments come again with each new connection until the author has looked at one
// of the posts, or at the list of them.
void tellOfReactions(World& world, RoleId author);
void readReactions(Player& author);

inline Topic circleWindow(std::int32_t server) { return {TopicKind::Circle, server}; }

// Stores a post and tells the server's players. With a report, `attachment` is its span.
CirclePost& addPost(Player& author, std::string words, std::string attachment,
                    const kite::FightReportDetail* report = nullptr);
// Makes the most liked posts of the week that begins on that day classics, and pays their authors.
void chooseClassics(World& world, std::int32_t monday);

}  // namespace server
