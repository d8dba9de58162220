#pragma once
#include <cstdint>
#include <functional>
#include <limits>
#include <set>
#include <string_view>
#include <vector>

#include "kite/core/clock.h"
#include "kite/core/disposable.h"
#include "kite/game/game.h"

namespace kite {

// Knows which requests are still waiting for their answer, and when the one was sent whose answer
// has just come: answers come in the order of the requests.
class Answers : public Disposable {
 public:
  Answers();
  // Whether a first answer to a request that was sent since this time, in seconds, is still to
  // come. Until then nothing is known of what it asks about, so a window that opens waits for it.
  // When a request is repeated, the window shows the earlier answer in the meantime.
  bool areAwaited(double since) const;
  // When the request was sent that this message answers. Call it while the message is being heard.
  // One that nobody has asked for came for everybody: its time is infinite.
  template <Record Message>
  double askedAt(const Message&) const {
    return askedAt(opcodeOf<Message>());
  }
  double askedAt(std::uint32_t message) const;
  // Whether a message is being heard that the player has not caused.
  bool isHearingPush() const;

  // BagUseItemReq is answered by BagUseItemRsp. Call this before a request whose answer has another
  // name, or one of several; requestOnce() does it by itself.
  void expect(std::vector<std::uint32_t> messages) { _expected = std::move(messages); }
  // Call this right after a request; it is false if none was sent. `told` hears whether the server
  // has accepted it. After a refusal, which may have meant another request, that can still follow.
  bool follow(std::function<void(bool isAccepted)> told);
  // Call this after dropping what the answers brought, so that windows wait for new ones.
  void forget() { _answered.clear(); }
  // Call this after the requests of a window that keeps nothing while it is closed.
  void forgetAskedNow();
  void clear();

 private:
  // Seconds after which a window opens without an answer, since some requests have none. By then
  // the player reads that the connection is weak.
  static constexpr double longestWait = 3;
  static constexpr double moment = 0.1;  // what was asked within it was asked "now"
  static constexpr double never = std::numeric_limits<double>::infinity();
  struct Question {
    std::size_t content;
    std::vector<std::uint32_t> answers;  // one of these messages
    EventManager::Channel channel;
    double time;
    bool isNotice = false;  // the server says nothing to it but the time
    bool mayBeRefused = false;
    std::vector<std::function<void(bool)>> followers = {};
  };
  static void doubt(Question& question);
  void asked(std::string_view message, std::string_view bytes, EventManager::Channel channel);
  void received(std::uint32_t message, EventManager::Channel channel);

  std::vector<Question> _questions;
  std::vector<std::uint32_t> _expected;
  std::set<std::size_t> _answered;  // their contents
  std::uint32_t _lastMessage = 0;
  double _lastAskedAt = never;
  bool _isHearing = false;
};

// Whether the message refuses a request. It does not say which.
bool isRefusal(std::uint32_t message);

// A step for the registerAll() of a window, before all that closes it, fills it or opens another:
//   on<SendMailRsp>(ifAskedHere([this] { close(); }));
// It goes on only with the answer to a request that was sent since the window opened. An earlier
// one belongs to what the player did before, perhaps in the same window.
template <class... Then>
auto ifAskedHere(Then... steps) {
  return [since = getTimerS(), ... steps = std::move(steps)](auto& answer) mutable {
    if (the<Answers>().askedAt(answer) >= since) (callWith(steps, answer), ...);
  };
}

}  // namespace kite
