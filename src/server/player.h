#pragma once
#include "kite/message/error.h"
#include "kite/message/role/role.h"
#include "server/days.h"
#include "server/world.h"

namespace server {

using namespace kite;

// Gives a handler write access to a role. It can wrap any role: Player other(p.world, id).
class Player {
  State& _state;

 public:
  Player(World& everything, RoleId roleId);

  const RoleId id;
  World& world;
  kite::Role& role;

  // What one feature keeps about the player: get<Bag>().
  template <class Part>
  Part& get() {
    return _state.get<Part>();
  }
  // The same part, but only to read: it is neither copied nor saved.
  template <class Part>
  const Part& read() const {
    return state().get<Part>();
  }
  const State& state() const { return _state; }

  // Sends a message to the player. It is dropped if the player is not connected.
  template <class Message>
  void push(const Message& message, Line line = Line::Game) {
    if (!isStandIn(id)) world.letters.push_back({id, kite::frame(message), line});
  }
  // Runs the due() handler of this name after so many seconds. If the server is stopped by then,
  // the next start makes up for it: `world.now` is the time at which it was due, and everything
  // happens in its order. The same name and subject again move the deadline.
  void later(double seconds, const std::string& name, std::int64_t subject = 0);
  // For what happens again and again and may wait for the player, such as the notice of each hour:
  // the turns that were missed while the server was stopped become a single one, at the present
  // time.
  void again(double seconds, const std::string& name, std::int64_t subject = 0);
  void cancel(const std::string& name, std::int64_t subject = 0);
};

inline bool isStandIn(const Player& p) { return isStandIn(p.id); }

// The record of another role, only to read. Refuses, as look() does, when there is no such role.
inline const kite::Role& roleAt(const World& world, RoleId id) {
  return look(world, id).get<kite::Role>();
}

// A part that starts anew each day. It needs a field `day`. Whoever looks back at yesterday is
// refused once the part belongs to today.
template <class Part>
Part& ofToday(Player& p) {
  auto& part = p.get<Part>();
  const auto day = dayOf(p.world);
  if (part.day > day) refuse(Code::Impossible);
  if (part.day < day) part = Part{.day = day};
  return part;
}
template <class Part>
Part readToday(const Player& p) {
  return p.read<Part>().day == dayOf(p.world) ? p.read<Part>() : Part();
}

}  // namespace server
