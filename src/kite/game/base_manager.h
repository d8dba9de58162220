#pragma once
#include <functional>
#include <utility>
#include <vector>

#include "kite/game/manager_table.h"
#include "kite/game/open_requests.h"
#include "kite/game/processable.h"

namespace kite {

enum class Lifetime { Login, Role, Program };

// Base of every manager: the state of one feature and its talk with the server, no drawing. A large
// manager is made of several, each with its own state and listeners. Most are no more than this:
//
//   class AmmoManager final : public BaseManager {
//     struct Session {
//       KeyedList<AmmoEntry> pieces{{.key = &AmmoEntry::index}};
//     };
//     PerLogin<Session> _session{this};
//
//    public:
//     void reqAmmoActiveReq(std::int32_t ammoId) { request(AmmoActiveReq{ammoId}); }
//
//     void registerAll() override {
//       on<AmmoInfoRsp>(merge(_session->pieces, &AmmoInfoRsp::list));
//       on<AmmoProduceSpeedUpRsp>(tip("build_speed"));
//       askAt(When::Entry, AmmoInfoReq{});
//     }
//   };
class BaseManager : public Processable {
 public:
  BaseManager();
  ~BaseManager() override;

  // State that is emptied when its lifetime ends. It keeps its place in memory.
  class State {
   public:
    State(BaseManager* manager, Lifetime ends) : lifetime(ends) {
      manager->_states.push_back(this);
    }
    virtual void renew() = 0;
    virtual std::size_t size() const = 0;
    const Lifetime lifetime;

   protected:
    ~State() = default;
  };

  void reinit(Lifetime lifetime);
  void reached(When when);
  const std::vector<State*>& states() const { return _states; }

 protected:
  // Sends these requests each time that moment comes, such as entry or midnight.
  template <Record... Requests>
  void askAt(When when, Requests... requests) {
    _asked.emplace_back(when, [=] { (request(requests), ...); });
  }
  // Timers of managers end with the login; one that outlives it belongs to the program.
  const engine::Owner& timerOwner() const override { return _login; }

 private:
  engine::Owner _login;
  std::vector<State*> _states;
  std::vector<std::pair<When, std::function<void()>>> _asked;
};

template <class T, Lifetime ends>
class Renewed final : public BaseManager::State {
 public:
  explicit Renewed(BaseManager* manager) : State(manager, ends) {}
  void renew() override { _value = T(); }
  std::size_t size() const override { return sizeof(*this); }
  T* operator->() { return &_value; }
  const T* operator->() const { return &_value; }
  T& operator*() { return _value; }
  const T& operator*() const { return _value; }

 private:
  T _value{};
};

// State of one login: `PerLogin<Session> _session{this};` is fresh after each.
template <class T>
using PerLogin = Renewed<T, Lifetime::Login>;

// State that the same role finds again after its next login, and another role does not.
template <class T>
using PerRole = Renewed<T, Lifetime::Role>;

// State that messages change and that outlives every login. Other plain members are only for what
// the constructor sets: a test fails if they keep anything of a former role.
template <class T>
using Lasting = Renewed<T, Lifetime::Program>;

}  // namespace kite
