#include "kite/game/open_requests.h"

#include "kite/event/event_name.h"

namespace kite {
namespace {

constexpr double doubleTap = 0.3;  // seconds

// The server's refusals name no request, so each frees all of them.
bool refuses(std::uint32_t opcode) {
  return opcode == opcodeOf("ErrCodeNotify") || opcode == opcodeOf("ErrCodeArgNotify") ||
         opcode == opcodeOf("ErrTextNotify");
}

}  // namespace

OpenRequests::OpenRequests() {
  the<EventManager>().addEventListener<EventName::NET_RECEIVED>(
      *this, [this](auto& received_) { received(received_.opcode); });
}

bool OpenRequests::begin(std::uint32_t answer, std::int64_t key) {
  std::erase_if(_open, [](auto& open) { return getTimerS() >= open.until; });
  const auto same = [&](auto& open) { return open.answer == answer && open.key == key; };
  if (std::any_of(_open.begin(), _open.end(), same)) return false;
  _open.push_back({answer, key, getTimerS() + longestWait});
  return true;
}

void OpenRequests::received(std::uint32_t opcode) {
  if (refuses(opcode)) {
    clear();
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
