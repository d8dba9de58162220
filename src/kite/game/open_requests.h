#pragma once
#include <cstdint>
#include <vector>

#include "kite/game/game.h"

namespace kite {

// Requests that must not be sent again before their answer, so that nobody pays twice.
class OpenRequests : public Disposable {
 public:
  // Seconds until an answer counts as lost. The connection itself ends after a shorter silence, but
  // on a slow line other messages keep it alive while the answer is still on its way.
  static constexpr double longestWait = 20;

  OpenRequests();
  // False while the same key waits for the same answer, and for the second of two quick taps.
  bool begin(std::uint32_t answer, std::int64_t key);
  void clear() { _open.clear(); }

 private:
  struct Open {
    std::uint32_t answer;
    std::int64_t key;
    double until;
    bool answered = false;
  };
  void received(std::uint32_t opcode);
  std::vector<Open> _open;
};

// Sends only when no request of this key still waits for the answer (or push) `Rsp`, and not twice
// for a double tap; otherwise it answers false. Purchases and destructive steps go through here.
template <Record Rsp, Record Req>
bool requestOnce(const Req& message, std::int64_t key = 0) {
  return the<OpenRequests>().begin(opcodeOf<Rsp>(), key) && request(message);
}

}  // namespace kite
