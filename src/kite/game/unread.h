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

}  // namespace kite
