#pragma once
#include <gtest/gtest.h>

#include <chrono>
#include <optional>

#include "engine/temporary_folder.h"
#include "kite/core/clock.h"
#include "kite/data/layout.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"
#include "kite/message/service/cheat.h"
#include "server/server.h"

// A local server on a clock that only the test moves, and phones that talk to it:
//
//   LocalServer server;
//   Phone anna(server, "anna");                      // has logged in
//   anna.ask(NamingReq{"Anna"}).get<NamingRsp>();    // what came back; fails when there is none
//   EXPECT_EQ(anna.ask(NamingReq{"A"}).refusal(), Code::NameUnfit);
//   anna.cheat("addItem 20000001 100");              // a command of the console
//   server.pass(3600);
//   anna.heard().get<TimeTriggerNotify>();           // what came unasked
namespace server {

class LocalServer {
 public:
  explicit LocalServer(double now) : clock(engine::Clock::Mode::Manual, now) {
    kite::useClock(&clock);
  }
  LocalServer() : LocalServer(1'800'000'000) {}
  ~LocalServer() { kite::useClock(nullptr); }

  Server& operator*() { return *_server; }
  Server* operator->() { return &*_server; }
  void step() {
    _server->poll();
    network.poll();
  }
  // Sets the scene: changes a role as a request would, and tells its phone.
  void change(RoleId id, const std::function<void(Player&)>& handler) {
    const auto refusal = _server->change([&](World& world) {
      Player player(world, id);
      handler(player);
    });
    EXPECT_EQ(refusal, 0);
  }
  const World& world() const { return _server->world(); }
  void pass(double seconds) {
    clock.advance(seconds);
    step();
  }
  // As if the program had ended and started again, with some time between.
  void restart(double seconds = 0) {
    _server.reset();
    clock.advance(seconds);
    _server.emplace(clock, settings);
    step();
  }

  TemporaryFolder folder;
  engine::Clock clock;
  Server::Settings settings{.file = folder / "world"};
  engine::Network network;  // of the phones

 private:
  std::optional<Server> _server{std::in_place, clock, settings};
};

// Messages in the order in which they came.
class Heard : public std::vector<kite::Framer::Frame> {
 public:
  template <class Message>
  std::vector<Message> all() const {
    std::vector<Message> found;
    for (const auto& frame : *this) {
      if (frame.opcode != kite::opcodeOf<Message>()) continue;
      EXPECT_TRUE(kite::decode(frame.fields, found.emplace_back()));
    }
    return found;
  }
  // The only one of its kind.
  template <class Message>
  Message get() const {
    auto found = all<Message>();
    EXPECT_EQ(found.size(), 1) << kite::typeName<Message>() << " among " << size()
                               << " messages; refusal " << refusal();
    return found.empty() ? Message{} : found[0];
  }
  // Throws when there is none, which ends only this test.
  template <class Message>
  Message last() const {
    auto found = all<Message>();
    if (found.empty()) throw std::runtime_error("no " + std::string(kite::typeName<Message>()));
    return std::move(found.back());
  }
  // The last value that was told of a player's attribute, by its id in ShuXingBiaoCfg.
  std::optional<std::int64_t> attribute(std::int32_t id) const {
    std::optional<std::int64_t> last;
    for (const auto& change : all<kite::PlayerAttrNotify>())
      for (const auto& [key, value] : change.attrList)
        if (key == id) last = value;
    return last;
  }
  std::int32_t refusal() const {  // 0: none
    const auto refusals = all<kite::ErrCodeNotify>();
    return refusals.empty() ? 0 : refusals[0].code;
  }
};

// Its answer is the last thing that the server had to say.
struct MarkReq {};
struct MarkRsp {};
inline const Feature mark([] { answer<MarkReq>([](World&, Guest&, auto&) { return MarkRsp{}; }); });

class Phone {
 public:
  explicit Phone(LocalServer& server) : _server(server) {
    _socket = engine::Socket::connect(
        server.network, "127.0.0.1", server->port(),
        {.received = [this](std::string_view bytes) { _framer.feed(bytes); }});
    until([this] { return _socket->connected(); });
  }
  Phone(LocalServer& server, const std::string& account) : Phone(server) {
    const auto roles = ask(kite::FetchRoleListReq{account}).get<kite::FetchRoleListRes>().roleList;
    if (roles.empty()) return;
    id = roles[0].roleId;
    record = ask(kite::PlayerLoginReq{id}).get<kite::PlayerLoginRes>();
  }

  Phone(const Phone&) = delete;

  template <class Req>
  Heard ask(const Req& request) {
    send(kite::frame(request));
    return heard();
  }
  // Enters a command of the console, which must not be refused.
  Heard cheat(const std::string& line) {
    Heard heard = ask(kite::CheatReq{line});
    EXPECT_EQ(heard.refusal(), 0) << line;
    return heard;
  }
  void send(std::string bytes) { _socket->send(std::move(bytes)); }
  // All that has come since the last question, or is on its way.
  Heard heard() {
    send(kite::frame(MarkReq{}));
    Heard heard;
    until([&] {
      while (auto frame = _framer.next()) {
        if (frame->opcode == kite::opcodeOf<MarkRsp>()) return true;
        heard.push_back(std::move(*frame));
      }
      return !_socket->connected();
    });
    return heard;
  }
  bool connected() {
    heard();
    return _socket->connected();
  }

  std::int64_t id = 0;
  kite::PlayerLoginRes record;

 private:
  template <class Condition>
  void until(Condition condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end) _server.step();
  }

  LocalServer& _server;
  kite::Framer _framer;
  std::unique_ptr<engine::Socket> _socket;
};

}  // namespace server
