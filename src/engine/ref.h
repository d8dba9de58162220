#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

// Base of what is shared by counting: nodes, actions, pictures. One thread only.
class Counted {
 public:
  Counted() = default;
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;
  virtual ~Counted() = default;
  int users() const { return _users; }

 private:
  template <class T>
  friend class Ref;
  mutable std::int32_t _users = 0;
};

// A counted reference. The thing it names lives at least as long.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* thing) : _thing(thing) { hold(); }
  Ref(const Ref& other) : _thing(other._thing) { hold(); }
  Ref(Ref&& other) noexcept : _thing(std::exchange(other._thing, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(Ref<U> other) : _thing(std::exchange(other._thing, nullptr)) {}
  ~Ref() { drop(); }
  Ref& operator=(Ref other) noexcept {
    std::swap(_thing, other._thing);
    return *this;
  }

  T* get() const { return _thing; }
  T* operator->() const { return _thing; }
  T& operator*() const { return *_thing; }
  explicit operator bool() const { return _thing != nullptr; }
  friend bool operator==(const Ref& a, const Ref& b) { return a._thing == b._thing; }

 private:
  template <class U>
  friend class Ref;
  void hold() {
    if (_thing) ++_thing->Counted::_users;
  }
  void drop() {
    if (_thing && --_thing->Counted::_users == 0) delete _thing;
  }
  T* _thing = nullptr;
};

template <class T, class... Args>
Ref<T> make(Args&&... args) {
  return Ref<T>(new T(std::forward<Args>(args)...));
}

// Lives in an object that is called back later; when the object ends, its callbacks fall silent.
class Owner {
 public:
  Owner() : _life(std::make_shared<char>()) {}
  Owner(const Owner&) : Owner() {}  // a copied object is an owner of its own
  Owner& operator=(const Owner&) { return *this; }

  // A callable that does nothing once the owner is gone.
  template <class F>
  auto guard(F call) const {
    return [life = std::weak_ptr<char>(_life), call = std::move(call)](auto&&... args) mutable {
      if (!life.expired()) call(std::forward<decltype(args)>(args)...);
    };
  }
  // Silences everything guarded so far; the owner goes on.
  void silence() { _life = std::make_shared<char>(); }
  std::weak_ptr<char> life() const { return _life; }

 private:
  std::shared_ptr<char> _life;
};

}  // namespace engine
