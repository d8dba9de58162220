#pragma once
#include <functional>

#include "kite/message/error.h"
#include "kite/message/login/login.h"
#include "server/command.h"
#include "server/player.h"

// A feature registers its request handlers in a Feature in its own source file:
//
//   const Feature bag([] {
//     answer<BagUseItemReq>([](Player& p, auto& m) {
//       auto& item = required(p.get<Bag>().items, m.pos);  // see rows.h
//       if (item.count < m.count) refuse(Code::TooFew);
//       item.count -= m.count;
//       return BagUseItemRsp{1};
//     });
//   });
namespace server {

struct Feature {
  explicit Feature(void (*describe)()) { describe(); }
};

// The identity of a connection. Only login requests are answered before it has one.
struct Guest {
  std::string account;
  RoleId roleId = 0;  // 0: not logged in
  Line line = Line::Game;
};
// Makes the guest the chat or circle connection of a role; refuses unless that role is logged in.
void joinLine(const World& world, Guest& guest, RoleId id, Line line);

namespace detail {

using Hook = std::function<void(Player&, const void* partAsItWas)>;
constexpr std::string_view anyPart = "";

struct Rules {
  std::map<std::uint32_t, std::function<void(World&, Guest&, std::string_view fields)>> answers;
  std::map<std::uint32_t, std::string_view> names;  // of the requests
  std::multimap<std::string, std::function<void(World&, RoleId, std::int64_t id)>> due;
  std::multimap<std::string_view, Hook> hooks[State::Listeners];
  std::vector<std::function<void(World&)>> starts;
  std::vector<std::function<void(Player&, PlayerLoginRes&)>> logins;
  std::vector<std::function<std::int64_t(const State&)>> power;
};
Rules& rules();
void addAnswer(const kite::detail::Layout& request,
               std::function<void(World&, Guest&, std::string_view fields)> handle);
void post(World& world, std::string bytes);
void addHook(State::Listener listener, std::string_view part, Hook hook);
void actAs(Player& p, std::uint32_t opcode, std::string_view fields);

template <class Part, class Handler>
void addHook(State::Listener listener, Handler handler) {
  addHook(listener, typeName<Part>(),
          [handler](Player& p, const void* was) { handler(p, *static_cast<const Part*>(was)); });
}

template <class Handler, class... Args>
void reply(World& world, const Handler& handler, Args&... args) {
  if constexpr (std::is_void_v<decltype(handler(args...))>) {
    handler(args...);
  } else {
    post(world, frame(handler(args...)));
  }
}

}  // namespace detail

// Registers the handler of a request. What it returns is the answer, which follows everything that
// it has pushed; a handler without an answer returns nothing. Requests before the login take a
// handler [](World& world, Guest& guest, auto& m).
template <class Req, class Handler>
void answer(Handler handler) {
  auto handle = [handler](World& world, Guest& guest, std::string_view fields) {
    Req message;
    if (!decode(fields, message)) refuse(Code::Unreadable);
    if constexpr (std::is_invocable_v<Handler, World&, Guest&, Req&>) {
      detail::reply(world, handler, world, guest, message);
    } else {
      if (guest.roleId == 0) refuse(Code::NotLoggedIn);
      Player player(world, guest.roleId);
      detail::reply(world, handler, player, message);
    }
  };
  detail::addAnswer(kite::detail::LayoutOf<Req>::get(), handle);
}

// Answers with the fields that both messages have; the others keep their defaults.
template <class Req, class Rsp>
void echo() {
  answer<Req>([](Player&, Req& request) {
    Rsp response;
    forEachField(response, [&](std::string_view name, auto& to) {
      forEachField(request, [&](std::string_view other, auto& from) {
        if constexpr (std::is_same_v<decltype(to), decltype(from)>)
          if (name == other) to = from;
      });
    });
    return response;
  });
}

// What happens when a deadline set by Player::later() has come. Several features may share a name.
void due(const std::string& name, std::function<void(Player& p, std::int64_t id)> handler);
// What happens when a deadline set by World::later() has come.
void due(const std::string& name, std::function<void(World& world, std::int64_t id)> handler);

// Called after a request or deadline that changed this part of a role: [](Player& p, const Bag&
// before). What it pushes is sent before everything else.
template <class Part, class Handler>
void changed(Handler handler) {
  detail::addHook<Part>(State::Changed, handler);
}
// Like changed(), but called last: what it pushes follows the answer.
template <class Part, class Handler>
void afterwards(Handler handler) {
  detail::addHook<Part>(State::Afterwards, handler);
}
// Like afterwards(), but for every part: for progress that is read from deeds and levels. If the
// handler changes the role itself, it is called once more.
void afterChange(std::function<void(Player& p)> handler);

// Carries out a request as if this role's client had sent it, and drops the answer. A refusal also
// ends the caller's request. This is how stand-in players do things.
template <class Req>
void act(Player& p, const Req& request) {
  detail::actAs(p, opcodeOf<Req>(), encode(request));
}

// Called each time the server starts, before the first request.
void atStart(std::function<void(World& world)> handler);

// What a feature adds to the player's power. It is counted anew after each change.
void addsPower(std::function<std::int64_t(const State& role)> count);

// Fills the feature's fields of the login record.
void atLogin(std::function<void(Player& p, PlayerLoginRes& record)> handler);

}  // namespace server
