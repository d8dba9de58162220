#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/ref.h"

namespace engine {

// Stream sockets for one thread. Nothing blocks, and no handler is called from within a call
// here: all of them come out of Network::poll, which the frame calls in its Network phase. A
// network outlives its sockets and listeners.
class Network {
 public:
  Network();
  ~Network();
  // Works off what is ready. Returns how many handlers ran, so that scripts can wait for silence.
  std::size_t poll();

  // Work in the background, called at every poll as long as the result is kept. It may drop
  // itself, and returns how many handlers it ran.
  using Work = std::function<std::size_t()>;
  std::shared_ptr<Work> everyPoll(Work work);

  class Impl;
  Impl& impl() { return *_impl; }

 private:
  std::unique_ptr<Impl> _impl;
};

// One end of a connection. Destroying it closes the connection and silences its handlers; a
// handler may do that to its own socket. A peer that never reads is given up at 4 MB.
class Socket {
 public:
  struct Handlers {
    std::function<void()> connected = {};
    std::function<void(std::string_view bytes)> received = {};
    std::function<void(const std::string& reason)> closed = {};  // once; by the peer or a failure
  };
  // Gives up when no connection stands after so many seconds.
  static std::unique_ptr<Socket> connect(Network& network, const std::string& host, int port,
                                         Handlers handlers, double seconds = 10);
  virtual ~Socket() = default;
  virtual void setHandlers(Handlers handlers) = 0;
  virtual void send(std::string bytes) = 0;  // kept until it can go, in order
  virtual bool connected() const = 0;
  virtual std::size_t waiting() const = 0;  // bytes not yet handed to the system
  virtual void close() = 0;  // after this no handler is called; waiting bytes still go
};

// Accepts connections on the loopback. Port 0 lets the system choose; port() tells which.
class Listener {
 public:
  static std::unique_ptr<Listener> open(Network& network, int port,
                                        std::function<void(std::unique_ptr<Socket>)> accepted,
                                        std::string& error);
  virtual ~Listener() = default;
  virtual int port() const = 0;
};

}  // namespace engine
