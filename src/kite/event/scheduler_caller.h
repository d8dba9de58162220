#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kite/core/clock.h"
#include "kite/event/event_manager.h"

namespace kite {

// The one timer service. A timer is known by a name: of its owner, with whom it ends, or, without
// an owner, of the whole program. A name that runs already is left alone; remove it to restart.
class SchedulerCaller : public engine::Owner {
 public:
  using Handler = std::function<bool(double dt, int count)>;  // true ends the timer

  explicit SchedulerCaller(EventManager& events) : _events(events) {}

  // `callCount` calls, 0 for no end, one every `interval` seconds, one a frame at most. The first
  // comes after `delay` seconds, without one after an interval; 0 calls at once, before this
  // returns. The handler takes (dt, count) or nothing, and may answer true to end the timer.
  template <class Call>
  void addCaller(const engine::Owner& owner, std::string_view name, Call handler, int callCount,
                 double interval, std::optional<double> delay = {}) {
    add(&owner, name, wrap(std::move(handler)), callCount, interval, delay);
  }
  template <class Call>
  void addCaller(std::string_view name, Call handler, int callCount, double interval,
                 std::optional<double> delay = {}) {
    add(this, name, wrap(std::move(handler)), callCount, interval, delay);
  }
  void removeCaller(const engine::Owner& owner, std::string_view name);
  void removeCaller(std::string_view name) { removeCaller(*this, name); }
  bool hasCaller(const engine::Owner& owner, std::string_view name) const;
  bool hasCaller(std::string_view name) const { return hasCaller(*this, name); }

  void tick(double dt);                                            // once a frame
  double getNextTick() const { return getTimerS() - _lastFrame; }  // since the tick began
  double getAvgFrameTime() const { return _avgFrameTime; }
  double getAvgFrameRate() const { return 1 / _avgFrameTime; }

 private:
  struct Caller {
    const engine::Owner* owner;
    std::weak_ptr<char> life;
    std::string name;
    Handler handler;
    int callCount;
    double interval, delay;
    double currTime = 0;
    int currCount = 0;
  };
  using CallerRef = std::shared_ptr<Caller>;

  template <class Call>
  static Handler wrap(Call call) {
    return [call = std::move(call)](double dt, int count) mutable {
      if constexpr (std::is_void_v<decltype(callWith(call, dt, count))>) {
        callWith(call, dt, count);
        return false;
      } else {
        return bool(callWith(call, dt, count));
      }
    };
  }
  void add(const engine::Owner* owner, std::string_view name, Handler handler, int callCount,
           double interval, std::optional<double> delay);
  CallerRef find(const engine::Owner* owner, std::string_view name) const;
  void drop(const CallerRef& caller);
  void update(const CallerRef& caller, double dt);
  void watchFrames(double dt);

  EventManager& _events;
  std::vector<CallerRef> _callers;  // in the order of adding
  double _lastFrame = 0;
  double _avgFrameTime = 1.0 / 30, _totalFrameTime = 0;
  int _totalCount = 0, _lowFrameCount = 0;
  double _sinceMemoryCheck = 0;
};

// Hands unused memory back to the system when more than 32 MB are held.
void collectMemory();

}  // namespace kite
