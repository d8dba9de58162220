#pragma once
#include <deque>
#include <limits>

#include "kite/game/net_socket.h"
#include "made_up.h"

namespace kite {

// The way from a server to its client, spoiled as a test likes.
class Line {
 public:
  static constexpr std::size_t never = std::numeric_limits<std::size_t>::max();
  struct Faults {
    std::size_t piece = never;        // so many bytes arrive at once
    double late = 0;                  // seconds
    int copies = 1;                   // of every message
    std::size_t lost = never;         // the number of a message, from 0, that never arrives
    std::size_t cutAfter = never;     // so many bytes
    std::size_t silentAfter = never;  // the same; then nothing travels either way
  };
  Faults faults;                      // of the connections from now on
  std::vector<std::string> messages;  // that the server sent over the last one

  Connect over(engine::Network& network) {
    return [this, &network](const std::string& host, int port,
                            engine::Socket::Handlers handlers) -> std::unique_ptr<engine::Socket> {
      // The chat connects beside the game's own connection, and is left alone.
      if (std::ranges::any_of(_calls, [](auto& each) { return !each.expired(); }))
        return engine::Socket::connect(network, host, port, std::move(handlers));
      messages.clear();
      auto call = std::make_shared<Call>(Call{faults, std::move(handlers)});
      _calls.push_back(call);
      // The socket belongs to the call, so its handlers never outlive it.
      call->socket = engine::Socket::connect(
          network, host, port,
          {.connected =
               [&call = *call] {
                 call.connecting = false;
                 const auto connected = call.handlers.connected;
                 connected();
               },
           .received = [this, &call = *call](std::string_view bytes) { take(call, bytes); },
           .closed = [this, &call = *call](auto& reason) { end(call, reason); }});
      return std::make_unique<End>(std::move(call));
    };
  }
  // Time has to wait then: connections are made in the background.
  bool connecting() const {
    return std::any_of(_calls.begin(), _calls.end(), [](const auto& each) {
      const auto call = each.lock();
      return call && call->connecting;
    });
  }
  // Hands over what is due.
  void pass(double seconds) {
    _now += seconds;
    std::erase_if(_calls, [](const auto& each) { return each.expired(); });
    for (const auto& each : std::vector(_calls)) {
      for (auto call = each.lock(); call && !call->coming.empty(); call = each.lock()) {
        if (call->coming.front().due > _now) break;
        const Parcel parcel = std::move(call->coming.front());
        call->coming.pop_front();
        const auto handlers = call->handlers;
        call.reset();  // what arrives may end the connection
        parcel.last ? handlers.closed(parcel.bytes) : handlers.received(parcel.bytes);
      }
    }
  }

 private:
  struct Parcel {
    double due;
    std::string bytes;
    bool last = false;  // the bytes are the reason
  };
  struct Call {
    const Faults faults;
    engine::Socket::Handlers handlers;
    std::unique_ptr<engine::Socket> socket = {};
    bool connecting = true, ended = false;
    std::size_t carried = 0;
    Framer framer = {};
    std::deque<Parcel> coming = {};
  };
  struct End : engine::Socket {
    explicit End(std::shared_ptr<Call> own) : call(std::move(own)) {}
    void setHandlers(Handlers handlers) override { call->handlers = std::move(handlers); }
    void send(std::string bytes) override {
      if (call->carried < call->faults.silentAfter) call->socket->send(std::move(bytes));
    }
    bool connected() const override { return !call->ended && call->socket->connected(); }
    std::size_t waiting() const override { return call->socket->waiting(); }
    void close() override { call->socket->close(); }
    std::shared_ptr<Call> call;
  };

  void take(Call& call, std::string_view bytes) {
    const Faults& spoilt = call.faults;
    bytes = bytes.substr(0, std::min(spoilt.cutAfter, spoilt.silentAfter) - call.carried);
    call.carried += bytes.size();
    std::string whole;
    call.framer.feed(bytes);
    while (auto frame = call.framer.next()) {
      const int count = messages.size() == spoilt.lost ? 0 : spoilt.copies;
      messages.push_back(bytesOf(*frame));
      for (int i = 0; i < count; ++i) whole += messages.back();
    }
    if (spoilt.copies > 1 || spoilt.lost != never) bytes = whole;
    for (; !bytes.empty(); bytes.remove_prefix(std::min(bytes.size(), spoilt.piece)))
      call.coming.push_back({_now + spoilt.late, std::string(bytes.substr(0, spoilt.piece))});
    if (call.carried == spoilt.cutAfter) end(call, "cut");
  }
  void end(Call& call, const std::string& reason) {
    call.connecting = false;
    if (!std::exchange(call.ended, true))
      call.coming.push_back({_now + call.faults.late, reason, true});
  }

  double _now = 0;
  std::vector<std::weak_ptr<Call>> _calls;
};

}  // namespace kite
