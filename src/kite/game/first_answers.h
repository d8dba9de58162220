#pragma once
#include <cstdint>
#include <set>
#include <string_view>
#include <vector>

#include "kite/core/disposable.h"
#include "kite/event/event_manager.h"

namespace kite {

// Requests whose answer has not come yet, each only the first time that it is sent in a login: what
// it asks about isn't known, so a window that opens says nothing until the answer is there. When
// the same is asked again, the window shows what was known before.
class FirstAnswers : public Disposable {
 public:
  FirstAnswers();
  // Whether an answer to something that was asked since this time, in seconds, is still to come.
  bool areAwaited(double since) const;
  // For whoever drops what was answered.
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
  std::set<std::size_t> _answered;  // their contents
};

}  // namespace kite
