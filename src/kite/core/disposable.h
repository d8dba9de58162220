#pragma once
#include <cstdint>
#include <string>

#include "engine/ref.h"

namespace kite {

// Base class of long-lived objects that receive callbacks. Whatever was registered through it
// (listeners, timers, guarded callbacks) falls silent when it is disposed or destroyed.
class Disposable : public engine::Owner {
 public:
  Disposable();
  Disposable(const Disposable&) = delete;
  Disposable& operator=(const Disposable&) = delete;
  virtual ~Disposable() = default;

  // Ends the object's work. Its memory may last until the running handlers have returned.
  virtual void dispose();
  bool isDisposed() const { return _isDisposable; }
  const std::string& getGuid() const { return _guid; }

 private:
  const std::string _guid;
  bool _isDisposable = false;
};

// The text of the n-th object id of a run, n from 0: "1_1", ..., "1_4294967295", "2_1".
std::string guidText(std::uint64_t n);
std::string getKiteGuid();

}  // namespace kite
