/*
 * Drives named timers from the frame loop. On each tick() timers whose owner is gone are erased,
 * then update() counts down a timer's first delay, then its interval, and runs the handler when
 * due. The walk goes over a copy of the list, so handlers may add and remove timers, their own
 * included. The same tick measures frame times and regularly calls collectMemory().
 */
#include "kite/event/scheduler_caller.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>

#include "engine/log.h"
#include "kite/event/event_name.h"

namespace kite {
namespace {

constexpr double SLOW_FRAME = 0.08;
constexpr int SLOW_FRAMES = 60;
constexpr int FRAMES_AVERAGED = 60;
constexpr double MEMORY_CHECK = 30;
constexpr double ROUNDING = 1e-9;  // ten frames of a tenth are a second

}  // namespace

// An expired owner does not match, so a new owner at the same address can use the name at once.
SchedulerCaller::CallerRef SchedulerCaller::find(const engine::Owner* owner,
                                                 std::string_view name) const {
  for (const auto& caller : _callers) {
    if (caller->owner == owner && caller->name == name && !caller->life.expired()) return caller;
  }
  return nullptr;
}

void SchedulerCaller::drop(const CallerRef& caller) { std::erase(_callers, caller); }

void SchedulerCaller::add(const engine::Owner* owner, std::string_view name, Handler handler,
                          int callCount, double interval, std::optional<double> delay) {
  if (find(owner, name)) return;
  const auto caller =
      std::make_shared<Caller>(Caller{owner, owner->life(), std::string(name), std::move(handler),
                                      callCount, interval, delay.value_or(interval)});
  _callers.push_back(caller);
  if (delay == 0.0) {
    // A full interval lets update() call the handler right now, with dt 0 and count 1.
    caller->currTime = interval;
    update(caller, 0);
  }
}

void SchedulerCaller::removeCaller(const engine::Owner& owner, std::string_view name) {
  if (const auto caller = find(&owner, name)) drop(caller);
}

bool SchedulerCaller::hasCaller(const engine::Owner& owner, std::string_view name) const {
  return find(&owner, name) != nullptr;
}

void SchedulerCaller::tick(double dt) {
  _lastFrame = getTimerS();
  watchFrames(dt);
  std::erase_if(_callers, [](auto& caller) { return caller->life.expired(); });
  for (const auto& listed : std::vector(_callers)) {
    // Whoever was removed and added again by an earlier handler is updated under its new terms.
    if (const auto caller = find(listed->owner, listed->name)) update(caller, dt);
  }
  _sinceMemoryCheck += dt;
  if (_sinceMemoryCheck > MEMORY_CHECK) {
    _sinceMemoryCheck = 0;
    collectMemory();
  }
}

void SchedulerCaller::update(const CallerRef& caller, double dt) {
  if (caller->delay > 0) {
    caller->delay -= dt;
    if (caller->delay > ROUNDING) return;
    caller->delay = 0;
    // With a delay of 0.25 and frames of 0.1 the first call comes on the third frame.
    caller->currTime = caller->interval;  // what the frame has beyond the delay is not carried on
  } else {
    caller->currTime += dt;
  }
  if (caller->currTime < caller->interval - ROUNDING) return;
  // The excess stays: with an interval of 1 and frames of 0.3 a call comes at 1.2, and 0.2 counts
  // towards the next.
  caller->currTime -= caller->interval;
  ++caller->currCount;
  // Before the handler runs, so that it can add its own name again.
  if (caller->callCount != 0 && caller->currCount >= caller->callCount) drop(caller);
  // Drops this very object, not its name, so a timer that the handler has added anew under that
  // name stays.
  if (caller->handler(dt, caller->currCount)) drop(caller);
}

void SchedulerCaller::watchFrames(double dt) {
  _lowFrameCount = dt > SLOW_FRAME ? _lowFrameCount + 1 : 0;
  // True on the 61st slow frame in a row; one frame of 0.08 seconds or less restarts the count.
  if (_lowFrameCount > SLOW_FRAMES) {
    _lowFrameCount = 0;
    _events.dispatchEvent(EventName::LOW_FPS{});
  }
  _totalFrameTime += dt;
  if (++_totalCount == FRAMES_AVERAGED) {
    _avgFrameTime = _totalFrameTime / FRAMES_AVERAGED;
    _totalFrameTime = 0;
    _totalCount = 0;
  }
}

void collectMemory() {
#ifdef __GLIBC__
  // In KB, so the limit of 32768 below is 32 MB.
  const auto held = [] { return mallinfo2().uordblks / 1024; };
  const auto log = [&] { engine::logRoutine("Memory: " + std::to_string(held() / 1024) + " MB"); };
  log();
  if (held() <= 32768) return;
  // Painting soon needs what it has freed, and would have to fetch it anew.
  if (constexpr std::size_t forPictures = 64 << 20; mallinfo2().fordblks > forPictures)
    malloc_trim(forPictures);
  log();
#endif
}

}  // namespace kite
