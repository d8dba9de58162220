#pragma once
#include "server/player.h"

// Pushes to everybody whom something concerns. Players who are not connected get nothing, and read
// the state at the next login.
//
//   tell(world, {TopicKind::Corps, corpsId}, CorpsNoticeNotify{text});
//   tell(world, {TopicKind::Server, homeServer}, line, Line::Chat);
namespace server {

constexpr int viewRadius = 20;  // tiles

// Due for players as soon as they have come online or gone.
constexpr auto comesOrGoes = "comesOrGoes";

// A player watches one topic of a kind at a time, until the connection ends. The handler of what a
// window asks for calls this with {TopicKind::Squads, server}, say; changes then go to those who
// look at such a window.
void watch(Player& p, Topic topic);
void unwatch(Player& p, TopicKind kind);
// Watches the map, and notes where the player looks. A tile is x * 1000 + y.
void view(Player& p, std::int64_t mapId, std::int64_t tile);

template <class Message>
void tell(World& world, Topic topic, const Message& message, Line line = Line::Game) {
  world.letters.push_back({0, kite::frame(message), line, topic});
}
// Pushes to the players whose last view of the map is near the tile.
template <class Message>
void tellAround(World& world, std::int64_t mapId, std::int64_t tile, const Message& message) {
  world.letters.push_back({0, kite::frame(message), Line::Game, {{TopicKind::Map, mapId}}, tile});
}
// Pushes to one role, without marking it as changed as a Player would.
template <class Message>
void tell(World& world, RoleId id, const Message& message, Line line = Line::Game) {
  if (isHuman(id)) world.letters.push_back({id, kite::frame(message), line});
}

bool watches(const World& world, RoleId id, Topic topic);
// Who watches a topic now, for pushes that differ from one to the next.
std::vector<RoleId> watching(const World& world, Topic topic);

// Whether a letter, unless it is the answer to a request, is for this role.
bool reaches(const World& world, const World::Letter& letter, RoleId id);

}  // namespace server
