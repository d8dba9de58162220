#include "kite/game/open_requests.h"

#include "kite/event/event_name.h"
#include "kite/event/scheduler_caller.h"
#include "kite/game/answers.h"

namespace kite {
namespace {

constexpr double doubleTap = 0.4;  // seconds

}  // namespace

OpenRequests::OpenRequests() {
  the<EventManager>().addEventListener<EventName::NET_RECEIVED>(
      *this, [this](auto& received_) { received(received_.opcode); });
}

bool OpenRequests::begin(std::uint32_t answer, std::int64_t key) {
  const auto same = [=](auto& open) { return open.answer == answer && open.key == key; };
  std::erase_if(_open, [=](auto& open) {
    return getTimerS() >= open.until && (open.answered || same(open));
  });
  if (std::any_of(_open.begin(), _open.end(), same)) return false;
  _open.push_back({answer, key, getTimerS() + longestWait});
  the<Answers>().expect({answer});
  // Buttons that wait for the answer wake up when it is lost.
  const auto timer = std::to_string(answer) + "/" + std::to_string(key);
  the<SchedulerCaller>().removeCaller(*this, timer);
  the<SchedulerCaller>().addCaller(
      *this, timer,
      [=, this] {
        const auto isLost = [=](auto& open) { return same(open) && !open.answered; };
        if (std::erase_if(_open, isLost) > 0) dispatchEvent(EventName::REQUEST_REFUSED{});
      },
      1, longestWait);
  return true;
}

void OpenRequests::received(std::uint32_t opcode) {
  if (isRefusal(opcode)) {
    clear();  // it may have meant any of them
    return dispatchEvent(EventName::REQUEST_REFUSED{});
  }
  // Answers come in the order of the requests. One that comes quickly does not let the second tap
  // of a double tap through.
  const auto first = std::find_if(_open.begin(), _open.end(), [&](auto& open) {
    return open.answer == opcode && !open.answered;
  });
  if (first == _open.end()) return;
  first->answered = true;
  first->until += doubleTap - longestWait;
}

}  // namespace kite
