#pragma once
#include "kite/game/game.h"
#include "server/answer.h"
#include "server/command.h"
#include "server/phone.h"

namespace server {

// A change of a player's state, mostly by a request.
struct Step {
  template <class Change>
    requires std::invocable<Change, Player&>
  Step(Change change) : make(change) {}
  Step() = default;
  void operator()(Player& p) const { make(p); }
  explicit operator bool() const { return bool(make); }

  std::function<void(Player&)> make;
  std::function<void()> send;  // the same from a client; none where it takes more than a request
};

template <class Request>
Step asks(Request request) {
  Step step([request](Player& p) { act(p, request); });
  step.send = [request] { kite::request(request); };
  return step;
}
inline Step console(std::string line) {
  return [line](Player& p) { runCommand(p, line); };
}

enum Sides { Pays = 1, Earns = 2, Trades = Pays | Earns };

// Something that has a price or can be claimed.
struct Deal {
  const char* name;
  Sides sides;
  Step make;
  std::int32_t refusal = 0;  // the answer when it has been made too often; 0: it has no limit
  int times = 0;             // how often it can be made; 0: as often as some rule says
  Step prepare = {};
  bool isForEveryone = false;  // otherwise it has to be earned first
};
const std::vector<Deal>& deals();

// Makes the role of an account reach everything and own a lot of everything.
void makeVeteran(LocalServer& server, RoleId id);
// A part of a player's saved game.
void save(LocalServer& server, RoleId id, const std::string& part, const std::string& text);

}  // namespace server
