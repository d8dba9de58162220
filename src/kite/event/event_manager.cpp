/*
 * Keeps a list of listeners for each key, sorted by falling priority. Adding and removing swap in
 * a new list, but old and new share the Listener records, so a removal mark reaches a dispatch
 * still walking the old one. A target that has ended falls silent through its expired life, and a
 * later change under that key drops its record.
 */
#include "kite/event/event_manager.h"

#include <algorithm>

namespace kite {

bool EventManager::add(const Key& key, const engine::Owner& target, int priority,
                       std::function<void(void*)> func) {
  if (has(key, target)) return false;
  auto& list = _eventListeners[key];
  auto changed = list ? *list : Listeners();
  std::erase_if(changed, [](auto& listener) { return !listener->listens(); });
  // Stops at the first strictly lower priority: with 100, 1, 1, a new 100 goes second and a new 1
  // last.
  auto next = std::find_if(changed.begin(), changed.end(),
                           [&](auto& listener) { return listener->priority < priority; });
  changed.insert(next, std::make_shared<Listener>(
                           Listener{priority, &target, target.life(), std::move(func)}));
  list = std::make_shared<Listeners>(std::move(changed));
  return true;
}

void EventManager::remove(const Key& key, const engine::Owner& target) {
  const auto found = _eventListeners.find(key);
  if (found == _eventListeners.end()) return;
  auto left = *found->second;
  std::erase_if(left, [&](auto& listener) {
    if (listener->target == &target) listener->removed = true;  // for a dispatch that is running
    return !listener->listens();
  });
  if (left.empty()) {
    _eventListeners.erase(found);
  } else {
    found->second = std::make_shared<Listeners>(std::move(left));
  }
}

bool EventManager::has(const Key& key, const engine::Owner& target) const {
  const auto found = _eventListeners.find(key);
  return found != _eventListeners.end() &&
         std::any_of(found->second->begin(), found->second->end(), [&](auto& listener) {
           // The address alone is not enough: a new object may sit where an ended one was.
           return listener->target == &target && listener->listens();
         });
}

void EventManager::dispatch(const Key& key, void* event) {
  const auto found = _eventListeners.find(key);
  if (found == _eventListeners.end()) return;
  // Holds the list by its own pointer, since a handler may replace or erase the map's entry during
  // the loop.
  const auto listeners = found->second;
  for (const auto& listener : *listeners) {
    if (listener->listens()) listener->func(event);
  }
}

}  // namespace kite
