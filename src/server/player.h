#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "kite/data/wire.h"
#include "kite/message/role/role.h"
#include "server/state.h"

namespace server {

struct Deadline {
  double at = 0;
  std::int64_t roleId = 0;
  std::string name;
  std::int64_t id = 0;
};

enum class Doors : std::uint8_t { Open, NoRoles, Maintenance };

// Everything that the server knows. Each request changes a copy, which then takes its place; after
// a refusal the copy is dropped.
struct World {
  State shared;  // what players have in common
  std::map<std::int64_t, State> roles;
  std::vector<Deadline> deadlines;

  // Of this moment only.
  double now = 0;
  int port = 0;
  Doors doors = Doors::Open;
  struct Letter {
    std::int64_t roleId;  // 0: whoever asked
    std::string bytes;
  };
  std::vector<Letter> letters;
};

// Ends the request. Nothing of it remains, and the client gets the code.
[[noreturn]] void refuse(std::int32_t code);
struct Refusal {
  std::int32_t code;
};

// A player in the hands of a handler.
class Player {
 public:
  Player(World& everything, std::int64_t roleId);

  const std::int64_t id;
  World& world;
  kite::Role& role;

  // What one feature keeps about the player: get<Bag>().
  template <class Part>
  Part& get() {
    return world.roles.at(id).get<Part>();
  }
  template <class Message>
  void push(const Message& message) {
    world.letters.push_back({id, kite::frame(message)});
  }
  // Calls what due() named, also when the server was stopped at that time. The same name and id
  // again move the deadline.
  void later(double seconds, const std::string& name, std::int64_t subject = 0);
  void cancel(const std::string& name, std::int64_t subject = 0);
};

}  // namespace server
