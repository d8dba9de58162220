#pragma once
#include <string_view>
#include <vector>

#include "engine/log.h"
#include "kite/event/event_level.h"
#include "kite/game/game.h"
#include "kite/game/steps.h"

namespace kite {

struct Hearing {
  std::optional<int> priority = {};
  EventManager::Channel channel = 0;
};

// Something that listens while it is loaded: a manager from the start, a screen while it is open.
class Processable : public Disposable, protected Steps {
 public:
  explicit Processable(int level = NORMAL_LEVEL) : _level(level) {}

  virtual void load();
  virtual void unload();
  bool isLoaded() const { return _isLoaded; }
  void dispose() override;

 protected:
  // Adds all listeners of the object. They end when it unloads.
  virtual void registerAll() {}
  // `handler` takes the event, or nothing; it may be a member function. False: the object already
  // has a handler for this event.
  template <class Event, class Handler>
  bool addEvent(Handler handler, Hearing hearing = {}) {
    return listen(heard<Event>(hearing.channel), hearing.priority,
                  [handler = bound(std::move(handler))](void* event) mutable {
                    callWith(handler, *static_cast<Event*>(event));
                  });
  }
  // What to do with a message or event, step by step (Steps). One line for each.
  template <class Event, class... Step>
  void on(Step... steps) {
    const bool first =
        listen(heard<Event>(), {}, [... steps = bound(std::move(steps))](void* event) mutable {
          (callWith(steps, *static_cast<Event*>(event)), ...);
        });
    if (!first) logSecondLine(typeName<Event>());
  }
  // The two halves of addEvent: only the first is compiled for each event.
  template <class Event>
  static EventManager::Key heard(EventManager::Channel channel = 0) {
    if constexpr (isMessage<Event>) static_cast<void>(detail::known<Event>);
    return EventManager::keyOf<Event>(channel);
  }
  bool listen(EventManager::Key key, std::optional<int> priority,
              std::function<void(void*)> handler);

  // A timer that ends with the object (SchedulerCaller).
  template <class Call>
  void addCaller(std::string_view name, Call handler, int callCount, double interval,
                 std::optional<double> delay = {}) {
    the<SchedulerCaller>().addCaller(timerOwner(), name, std::move(handler), callCount, interval,
                                     delay);
  }
  void removeCaller(std::string_view name) {
    the<SchedulerCaller>().removeCaller(timerOwner(), name);
  }
  virtual const engine::Owner& timerOwner() const { return *this; }

 private:
  static void logSecondLine(std::string_view event);
  template <class Handler>
  auto bound(Handler handler) {
    return handler;
  }
  template <class Object, class... Args>
  auto bound(void (Object::*handler)(Args...)) {
    return [object = static_cast<Object*>(this), handler](Args... args) {
      (object->*handler)(std::forward<Args>(args)...);
    };
  }

  const int _level;
  bool _isLoaded = false;
  std::vector<EventManager::Key> _heard;
};

}  // namespace kite
