#pragma once
#include <functional>

#include "kite/message/error.h"
#include "kite/message/login/login.h"
#include "server/player.h"

// How a feature answers. Its file says so once, in a Feature, and nothing else has to know:
//
//   const Feature bag([] {
//     answer<BagUseItemReq>([](Player& p, auto& m) {
//       auto& item = p.get<Bag>().items.at(m.pos);
//       if (item.count < m.count) refuse(Code::TooFew);
//       item.count -= m.count;
//       return BagUseItemRsp{1};
//     });
//   });
namespace server {

using namespace kite;

struct Feature {
  explicit Feature(void (*describe)()) { describe(); }
};

// What a connection has said of itself. Only the login answers guests.
struct Guest {
  std::string account;
  std::int64_t roleId = 0;  // 0: not logged in
  bool quiet = false;       // hears chat or reports, and is never told the time
};

namespace detail {

struct Rules {
  std::map<std::uint32_t, std::function<void(World&, Guest&, std::string_view fields)>> answers;
  std::multimap<std::string, std::function<void(Player&, std::int64_t id)>> due;
  std::vector<std::function<void(const World& before, World& now, std::int64_t roleId)>> changes;
  std::vector<std::function<void(Player&, PlayerLoginRes&)>> logins;
  std::vector<std::function<std::int64_t(const State&)>> power;
};
Rules& rules();
void addAnswer(const kite::detail::Layout& request,
               std::function<void(World&, Guest&, std::string_view fields)> handle);
void post(World& world, std::string bytes);

template <class Handler, class... Args>
void reply(World& world, const Handler& handler, Args&... args) {
  if constexpr (std::is_void_v<decltype(handler(args...))>) {
    handler(args...);
  } else {
    post(world, frame(handler(args...)));
  }
}

}  // namespace detail

// What the handler returns is the answer; what it pushed goes first. Where there is nothing to say
// it returns nothing. For guests: [](World& world, Guest& guest, auto& m).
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
  detail::addAnswer(kite::detail::layout<Req>, handle);
}

// Answers with the fields that both messages have; all others are as new.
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

// Called after a request that changed this part of a player's state; what it pushes goes before
// everything else.
template <class Part, class Handler>
void changed(Handler handler) {
  detail::rules().changes.push_back([handler](const World& before, World& now, std::int64_t id) {
    const auto found = before.roles.find(id);
    if (found == before.roles.end()) return;
    const Part& was = found->second.get<Part>();
    const Part& is = std::as_const(now.roles.at(id)).template get<Part>();
    if (&was == &is || sameFields(was, is)) return;
    Player player(now, id);
    handler(player, was);
  });
}

// What a feature adds to the player's power. It is counted anew after each request.
void addsPower(std::function<std::int64_t(const State& role)> count);

// Fills the feature's fields of the login record.
void atLogin(std::function<void(Player& p, PlayerLoginRes& record)> handler);

}  // namespace server
