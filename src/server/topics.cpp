/*
 * Notes in the presence of an online player which topic of a kind is watched and which tile is
 * viewed, and judges from that whether a letter is for a role. The tell templates only queue
 * letters; reaches reads the presence as it is when asked, not as it was when the letter was
 * queued.
 */
#include "server/topics.h"

namespace server {

void watch(Player& p, Topic topic) {
  auto* presence = p.world.changePresence(p.id);
  if (!presence) return;
  presence->watched[topic.kind] = topic.id;
  // The tile last viewed may belong to another map. At -1, letters around a tile don't reach the
  // player until view names one.
  if (topic.kind == TopicKind::Map) presence->viewedTile = -1;
}

void unwatch(Player& p, TopicKind kind) {
  if (auto* presence = p.world.changePresence(p.id)) presence->watched.erase(kind);
}

void view(Player& p, std::int64_t mapId, std::int64_t tile) {
  // Has to come first, as it sets viewedTile back to -1.
  watch(p, {TopicKind::Map, mapId});
  if (auto* presence = p.world.changePresence(p.id)) presence->viewedTile = tile;
}

// The area is a square with its edge included: 12034 and 32054 are near, as x and y each differ by
// 20.
static bool isNear(std::int64_t tile, std::int64_t other) {
  return std::abs(tile / 1000 - other / 1000) <= viewRadius &&
         std::abs(tile % 1000 - other % 1000) <= viewRadius;
}

bool reaches(const World& world, const World::Letter& letter, RoleId id) {
  const auto present = world.online.find(id);
  if (present == world.online.end()) return false;
  if (!letter.topic) return letter.roleId == id;
  const auto [kind, topicId] = *letter.topic;
  if (kind == TopicKind::Everyone) return true;
  if (kind == TopicKind::Server) return serverOf(look(world, id)) == topicId;
  // Without the test for 0, a topic of 0 would reach roles whose junTuanId is 0.
  if (kind == TopicKind::Corps) return topicId != 0 && roleAt(world, id).junTuanId == topicId;
  if (!watches(world, id, *letter.topic)) return false;
  const auto viewedTile = present->second.viewedTile;
  return letter.aroundTile < 0 || (viewedTile >= 0 && isNear(viewedTile, letter.aroundTile));
}

bool watches(const World& world, RoleId id, Topic topic) {
  const auto present = world.online.find(id);
  if (present == world.online.end()) return false;
  const auto watched = present->second.watched.find(topic.kind);
  return watched != present->second.watched.end() && watched->second == topic.id;
}

std::vector<RoleId> watching(const World& world, Topic topic) {
  std::vector<RoleId> ids;
  for (const auto& [id, presence] : world.online)
    if (watches(world, id, topic)) ids.push_back(id);
  return ids;
}

}  // namespace server
