#pragma once
#include <vector>

#include "engine/storage.h"
#include "kite/data/serialize.h"
#include "kite/game/role_key.h"

namespace kite {

// Messages that the player has yet to read, the oldest first. The device keeps them for each role,
// also when the connection is lost or the program ends.
template <Record Message>
class Unread {
 public:
  std::vector<Message> all() const {
    std::vector<Message> list;
    readStored(the<engine::Storage>().text(key()), list);
    return list;
  }
  void add(const Message& message) {
    auto list = all();
    list.push_back(message);
    keep(list);
  }
  void dropFirst() {
    auto list = all();
    if (list.empty()) return;
    list.erase(list.begin());
    keep(list);
  }
  void clear() { the<engine::Storage>().remove(key()); }

 private:
  static std::string key() { return keyOfRole("Unread" + std::string(typeName<Message>())); }
  void keep(const std::vector<Message>& list) {
    list.empty() ? clear() : void(the<engine::Storage>().setText(key(), storedText(list)));
  }
};

// What comes again until the player has read it, such as the results of a war, which the server
// tells at each login until their reward is claimed. The device keeps for each role what was read
// last under this name.
class LastRead {
 public:
  explicit LastRead(std::string_view name) : _key(keyOfRole("LastRead" + std::string(name))) {}
  template <class What>
  bool is(const What& what) const {
    return the<engine::Storage>().text(_key) == storedText(what);
  }
  // Call this when its window closes. A lost connection closes it as well, and then it comes again.
  template <class What>
  void note(const What& what) const {
    if (the<Net>().isConnected()) the<engine::Storage>().setText(_key, storedText(what));
  }

 private:
  const std::string _key;
};

}  // namespace kite
