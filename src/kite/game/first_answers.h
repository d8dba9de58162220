#pragma once
#include <cstdint>
#include <set>
#include <string_view>
#include <vector>

#include "kite/core/disposable.h"
#include "kite/event/event_manager.h"

namespace kite {

// Knows which requests are waiting for their first answer in this login. Until it comes, nothing is
// known of what they ask about, so a window that opens waits for it. When a request is repeated,
// the window shows the earlier answer in the meantime.
class FirstAnswers : public Disposable {
 public:
  FirstAnswers();
  // Whether a first answer to a request that was sent since this time, in seconds, is still to
  // come.
  bool areAwaited(double since) const;
  // Call this after dropping what the answers brought, so that windows wait for new ones.
  void forget() { _answered.clear(); }
  void clear();

 private:
  // Seconds after which a window opens without an answer, since some requests have none. By then
  // the player reads that the connection is weak.
  static constexpr double longestWait = 3;
  struct Question {
    std::size_t content;
    std::uint32_t answer;
    EventManager::Channel channel;
    double time;
  };
  void asked(std::string_view message, std::string_view bytes, EventManager::Channel channel);
  void received(std::uint32_t opcode, EventManager::Channel channel);

  std::vector<Question> _questions;
  std::size_t _timesAsked = 0;
  std::set<std::size_t> _answered;  // their contents
};

}  // namespace kite
