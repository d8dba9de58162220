#pragma once
#include <set>

#include "engine/log.h"

namespace kite {

// Guards against endless recursion in configuration that may name itself: screens that open each
// other, sounds that belong to each other. The second, nested time is logged and answers false.
template <class Key>
class Once {
 public:
  Once(std::set<Key>& running, const Key& key, std::string_view what)
      : _running(running), _key(key), _first(running.insert(key).second) {
    if (!_first) engine::logLine("In a circle: " + std::string(what));
  }
  ~Once() {
    if (_first) _running.erase(_key);
  }
  Once(const Once&) = delete;
  explicit operator bool() const { return _first; }

 private:
  std::set<Key>& _running;
  const Key _key;
  const bool _first;
};

}  // namespace kite
