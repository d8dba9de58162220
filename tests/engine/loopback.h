/*
 * Sets up a listener on the local machine and records its connections for tests. Accepted sockets
 * and the bytes from them share an index in two vectors, and an optional answer callback can
 * reply. Nothing moves unless the network is polled, which until does while it waits for a
 * condition.
 */
#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>

#include "engine/socket.h"

// A network with one listener that keeps whatever connects to it and what they say.
struct Loopback {
  Loopback() {
    std::string error;
    // Port 0 lets the system choose a free one; connect asks the listener which it was.
    listener = engine::Listener::open(
        network, 0,
        [this](std::unique_ptr<engine::Socket> socket) {
          // Handlers keep the index and not a reference, as both vectors may move their elements
          // when they grow.
          std::size_t index = accepted.size();
          heard.emplace_back();
          socket->setHandlers({.received =
                                   [=, this](auto bytes) {
                                     heard[index] += bytes;
                                     // Passes all that was heard so far, so a request that arrives
                                     // in pieces calls this several times.
                                     if (answer) answer(*accepted[index], heard[index]);
                                   },
                               .closed = [this](auto&) { ++gone; }});
          accepted.push_back(std::move(socket));
        },
        error);
    EXPECT_TRUE(listener) << error;
  }

  std::unique_ptr<engine::Socket> connect(engine::Socket::Handlers handlers = {}) {
    return engine::Socket::connect(network, "127.0.0.1", listener->port(), std::move(handlers));
  }

  template <class Condition>
  bool until(Condition condition) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end)
      if (network.poll() == 0) usleep(200);
    return condition();
  }

  // Declared first and so destroyed last, after the listener and the sockets that were made with
  // it.
  engine::Network network;
  std::unique_ptr<engine::Listener> listener;
  std::vector<std::unique_ptr<engine::Socket>> accepted;
  std::vector<std::string> heard;
  std::function<void(engine::Socket&, const std::string& heard)> answer;
  int gone = 0;
};
