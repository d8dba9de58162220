#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/stage.h"
#include "kite/event/event_manager.h"
#include "kite/event/scheduler_caller.h"
#include "kite/game/net_socket.h"

namespace kite {

class BaseManager;

// Moments at which managers request their data without the player asking for it.
enum class When : std::uint8_t { Entry, Midnight, CorpsJoined };

// Owns everything that lives as long as the program, each reached by its type: the<BagManager>().
// Things are made in the order of adding and end in reverse. A test makes a Game of its own.
class Game {
 public:
  Game(engine::Stage& stage, Connect connect);
  ~Game();
  Game(const Game&) = delete;
  Game& operator=(const Game&) = delete;

  template <class T, class... Args>
  T& add(Args&&... args) {
    T* thing = new T(std::forward<Args>(args)...);
    own(thing, [](void* ended) { delete static_cast<T*>(ended); }, typeName<T>(), sizeof(T));
    lend(*thing);
    return *thing;
  }
  // Registers a service that is owned elsewhere and outlives the game, such as the storage.
  template <class T>
  void lend(T& thing) {
    place(slotOf<T>()) = &thing;
  }
  template <class T>
  T* find() {
    return static_cast<T*>(place(slotOf<T>()));
  }

  // All managers begin to listen, in their order. Call it again after adding managers.
  void start();
  // A new login: every PerLogin is fresh, the timers of managers have ended. Listeners stay.
  void reinitAll();
  // Sets the role that is logged in. A different role than before resets every PerRole.
  void setRoleId(std::int64_t roleId);
  std::int64_t roleId() const { return _roleId; }
  void reached(When when);

  // Keeps an object alive until the frame ends, because its own code may still be running.
  void retire(std::unique_ptr<Disposable> thing) { _retired.push_back(std::move(thing)); }

  struct Thing {
    std::shared_ptr<void> held;
    std::string_view name;
    std::size_t size;
  };
  const std::vector<Thing>& things() const { return _things; }
  const std::vector<BaseManager*>& managers() const { return _managers; }

  static Game& current();
  [[noreturn]] static void missing(std::string_view type);

 private:
  friend class BaseManager;
  void own(void* thing, void (*end)(void*), std::string_view name, std::size_t size);
  static std::size_t nextSlot();
  template <class T>
  static std::size_t slotOf() {
    static const std::size_t slot = nextSlot();
    return slot;
  }
  void*& place(std::size_t slot) {
    if (slot >= _byType.size()) _byType.resize(slot + 1);
    return _byType[slot];
  }

  engine::Owner _owner;
  Game* const _outer;  // current again when this one ends
  std::vector<void*> _byType;
  std::vector<Thing> _things;
  std::vector<BaseManager*> _managers;
  std::vector<std::unique_ptr<Disposable>> _retired;
  std::int64_t _roleId = 0;
};

// The running game's manager or service of this type.
template <class T>
T& the() {
  T* thing = Game::current().find<T>();
  if (!thing) Game::missing(typeName<T>());
  return *thing;
}

template <class Event>
void dispatchEvent(Event&& event, EventManager::Channel channel = 0) {
  the<EventManager>().dispatchEvent(std::forward<Event>(event), channel);
}

// Sends to the game server. Nothing waits for an answer.
template <Record Message>
bool request(const Message& message) {
  return the<Net>().send(message);
}

// Ends an object at once and frees it when no code of it can run anymore.
inline void retire(std::unique_ptr<Disposable> thing) {
  if (!thing) return;
  thing->dispose();
  Game::current().retire(std::move(thing));
}

}  // namespace kite
