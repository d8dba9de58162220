#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/ref.h"

namespace kite {

// Calls a handler with what it wants to know: everything, or nothing.
template <class Handler, class... Args>
decltype(auto) callWith(Handler& handler, Args&&... args) {
  if constexpr (std::is_invocable_v<Handler&, Args...>) {
    return handler(std::forward<Args>(args)...);
  } else {
    return handler();
  }
}

// The one event bus. An event is any struct: a message from a server or an event of the client.
// A number beside it, the channel, reaches only those who listen for the same number (one page,
// one battle). An object has at most one listener for an event and channel; the first one stays.
//
// A dispatch calls those who listened when it began, highest priority first, equal ones in the
// order of adding, and skips who stopped listening meanwhile. Handlers may do anything, also
// dispatch, end their own listening, or end the object that listens.
class EventManager {
 public:
  using Channel = std::int64_t;
  struct Key {
    const void* event;
    Channel channel;
    friend bool operator==(const Key&, const Key&) = default;
  };
  template <class Event>
  static Key keyOf(Channel channel) {
    return {&_identity<std::remove_cvref_t<Event>>, channel};
  }

  // False when the target listens already. The handler takes an Event& or nothing.
  template <class Event, class Handler>
  bool addEventListener(const engine::Owner& target, Handler func, int priority = NORMAL_PRIORITY,
                        Channel channel = 0) {
    return add(keyOf<Event>(channel), target, priority,
               [func = std::move(func)](void* event) mutable {
                 callWith(func, *static_cast<Event*>(event));
               });
  }
  bool add(const Key& key, const engine::Owner& target, int priority,
           std::function<void(void*)> func);
  template <class Event>
  void removeEventListener(const engine::Owner& target, Channel channel = 0) {
    remove(keyOf<Event>(channel), target);
  }
  void remove(const Key& key, const engine::Owner& target);
  template <class Event>
  bool hasEventListener(const engine::Owner& target, Channel channel = 0) const {
    return has(keyOf<Event>(channel), target);
  }

  // Returns when every listener has run. Listeners may write into the event.
  template <class Event>
  void dispatchEvent(Event&& event, Channel channel = 0) {
    if constexpr (std::is_const_v<std::remove_reference_t<Event>>) {
      auto copy = event;
      dispatch(keyOf<Event>(channel), &copy);
    } else {
      dispatch(keyOf<Event>(channel), &event);
    }
  }

 private:
  static constexpr int NORMAL_PRIORITY = 1;
  template <class Event>
  static inline char _identity = 0;

  struct Listener {
    int priority;
    const engine::Owner* target;
    std::weak_ptr<char> life;
    std::function<void(void*)> func;
    bool removed = false;
    bool listens() const { return !removed && !life.expired(); }
  };
  using Listeners = std::vector<std::shared_ptr<Listener>>;
  struct Hash {
    std::size_t operator()(const Key& key) const {
      return std::hash<const void*>()(key.event) ^ std::size_t(key.channel) * 0x9E3779B97F4A7C15u;
    }
  };

  bool has(const Key& key, const engine::Owner& target) const;
  void dispatch(const Key& key, void* event);

  // A running dispatch shares its list; whoever changes a shared list changes a copy.
  std::unordered_map<Key, std::shared_ptr<Listeners>, Hash> _eventListeners;
};

}  // namespace kite
