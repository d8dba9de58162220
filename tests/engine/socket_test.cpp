/*
 * Drives sockets against a loopback peer, or against a plain system socket where the other side
 * has to misbehave, and checks what arrives, which handlers run and when. The tests advance the
 * network themselves, by calling poll directly or by waiting in loopback.until for a condition.
 * Handlers mostly just write into local strings, and the expectations then compare those strings
 * or the bytes that the loopback has heard.
 */
#include "engine/socket.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/loopback.h"

namespace {

using engine::Socket;

// A plain system socket, for peers that behave as ours never would.
struct PlainSocket {
  // Fills in the address only, in network byte order; the test itself calls bind or connect. With
  // port 0 the system picks a free port at bind.
  explicit PlainSocket(int port) {
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  }
  ~PlainSocket() { ::close(file); }
  sockaddr* where() { return reinterpret_cast<sockaddr*>(&address); }

  // These initialisers run before the constructor's body, so the body adds to an address that is
  // already zeroed.
  int file = ::socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  socklen_t size = sizeof(address);
};

// Part i is its number and then 7 * i letters, so lengths vary and a swapped or lost part changes
// the text. All 300 parts come to 314,740 bytes for each connection.
TEST(Socket, KeepsOrderOnManyConnectionsAtOnceAlsoForWhatIsSentBeforeConnecting) {
  Loopback loopback;
  std::vector<std::unique_ptr<Socket>> sockets;
  std::string expected;
  for (int i = 0; i < 20; ++i) sockets.push_back(loopback.connect());
  for (int i = 0; i < 300; ++i) {
    std::string part = std::to_string(i) + std::string(std::size_t(i) * 7, 'x');
    for (auto& socket : sockets) socket->send(part);
    expected += part;
    // Round 0 is sent before this loop first polls, and later rounds go out ten at a time between
    // polls.
    if (i % 10 == 0) loopback.network.poll();
  }
  EXPECT_TRUE(loopback.until([&] {
    return loopback.heard.size() == 20 &&
           std::all_of(loopback.heard.begin(), loopback.heard.end(),
                       [&](auto& heard) { return heard.size() == expected.size(); });
  }));
  // Compared as a bool, because EXPECT_EQ would print both long texts on failure.
  for (auto& heard : loopback.heard) EXPECT_TRUE(heard == expected);
}

// Neither socket gets a poll between send and its end, so the three million bytes must still leave
// afterwards. Closing it oneself must not call the closed handler.
TEST(Socket, SendsWhatWaitsWhenItIsClosedOrDestroyed) {
  Loopback loopback;
  const std::string large(3'000'000, 'x');
  auto closed = loopback.connect({.closed = [](auto&) { FAIL() << "called after close"; }});
  auto destroyed = loopback.connect();
  closed->send(large);
  destroyed->send(large);
  closed->close();
  destroyed.reset();
  EXPECT_TRUE(loopback.until([&] { return loopback.gone == 2; }));
  for (auto& heard : loopback.heard) EXPECT_EQ(heard.size(), large.size());
}

TEST(Socket, LetsEveryHandlerDestroyItsOwnSocket) {
  for (std::string when : {"connected", "received", "closed"}) {
    Loopback loopback;
    std::unique_ptr<Socket> socket;
    std::string calls;
    // The name is noted before the reset, since the reset may destroy the very closure that is
    // running. Nothing may be used after it.
    auto note = [&](std::string name) {
      calls += name + " ";
      if (name == when) socket.reset();
    };
    socket = loopback.connect({.connected = [&, note] { note("connected"); },
                               .received = [&, note](auto) { note("received"); },
                               .closed = [&, note](auto&) { note("closed"); }});
    // A handler that ran inside connect would reset a pointer not yet assigned, and the assignment
    // would then bring the socket back.
    EXPECT_EQ(calls, "") << "a handler ran inside connect";
    EXPECT_TRUE(loopback.until([&] { return loopback.accepted.size() == 1; }));
    loopback.accepted[0]->send("hello");
    loopback.accepted[0]->close();
    EXPECT_TRUE(loopback.until([&] { return !socket; }));
    // Further polls give a late handler the chance to run. With "received" chosen, a later "closed
    // " would spoil the ending.
    for (int i = 0; i < 10; ++i) loopback.network.poll();
    EXPECT_TRUE(calls.ends_with(when + " ")) << calls;
  }
}

TEST(Socket, ReportsOnceWhyThereIsNoConnection) {
  Loopback loopback;
  PlainSocket deaf(0);  // the system answers one or two callers for it and ignores the rest
  ::bind(deaf.file, deaf.where(), deaf.size);
  ::listen(deaf.file, 0);
  ::getsockname(deaf.file, deaf.where(), &deaf.size);
  int deafPort = ntohs(deaf.address.sin_port);
  // These two take up the places in the deaf socket's queue, so that the first case below finds no
  // answer.
  auto first = Socket::connect(loopback.network, "127.0.0.1", deafPort, {});
  auto second = Socket::connect(loopback.network, "127.0.0.1", deafPort, {});

  struct Case {
    const char* host;
    int port;
    std::string expected, reported = "";
  };
  std::vector<Case> cases = {{"127.0.0.1", deafPort, "no answer in time"},
                             {"127.0.0.1", 1, "Connection refused"},
                             {"127.0.0.1", 70000, "no such port"}};
  std::vector<std::unique_ptr<Socket>> sockets;
  // Each handler keeps a reference to its element of cases, so that vector must not grow from here
  // on. Reports are appended, so a second one would show up as doubled text.
  for (auto& each : cases)
    sockets.push_back(Socket::connect(loopback.network, each.host, each.port,
                                      {.closed = [&](auto& why) { each.reported += why; }}, 0.3));
  for (auto& each : cases) {
    EXPECT_TRUE(loopback.until([&] { return each.reported != ""; }));
    EXPECT_EQ(each.reported, each.expected);
  }
}

TEST(Socket, LeavesTheRestForTheNextPollWhenHandlersTakeLong) {
  Loopback loopback;
  constexpr std::size_t count = 50;
  // Set before any connection is made. One call for each of the 50 sockets takes 250 ms in all,
  // too long for a single poll.
  loopback.answer = [](auto&, auto&) { usleep(5000); };
  std::vector<std::unique_ptr<Socket>> sockets;
  for (std::size_t i = 0; i < count; ++i) sockets.push_back(loopback.connect());
  EXPECT_TRUE(loopback.until([&] { return loopback.accepted.size() == count; }));
  for (auto& socket : sockets) socket->send("x");
  const auto isHeard = [](auto& heard) { return heard == "x"; };
  // Counts only the polls that return more than zero, so idle ones cannot help to pass the test.
  int polls = 0;
  while (!std::ranges::all_of(loopback.heard, isHeard)) polls += loopback.network.poll() > 0;
  EXPECT_GT(polls, 2);
}

TEST(Socket, GivesUpAPeerThatNeverReads) {
  Loopback loopback;
  PlainSocket deaf(loopback.listener->port());
  ASSERT_EQ(::connect(deaf.file, deaf.where(), deaf.size), 0);
  ASSERT_TRUE(loopback.until([&] { return loopback.accepted.size() == 1; }));
  auto& socket = *loopback.accepted[0];
  std::string reason;
  socket.setHandlers({.closed = [&](auto& why) { reason += why; }});
  std::size_t most = 0;
  // Offers up to 200 million bytes, far more than may wait. The backlog is read between send and
  // poll, where it is highest: 41 parts of 100,000 fit below the limit of 4,194,304 bytes.
  for (int i = 0; i < 2000 && socket.connected(); ++i) {
    socket.send(std::string(100'000, 'x'));
    most = std::max(most, socket.waiting());
    loopback.network.poll();
  }
  EXPECT_TRUE(loopback.until([&] { return reason != ""; }));
  EXPECT_EQ(reason, "the peer does not read");
  EXPECT_LE(most, std::size_t(4) << 20);
}

}  // namespace
