#pragma once
#include <cstdint>
#include <vector>

#include "kite/core/disposable.h"

namespace kite {

// Requests that must not be sent again before their answer, so that nobody pays twice.
class OpenRequests : public Disposable {
 public:
  OpenRequests();
  // False while the same key waits for the same answer.
  bool begin(std::uint32_t answer, std::int64_t key);
  void clear() { _open.clear(); }

 private:
  struct Open {
    std::uint32_t answer;
    std::int64_t key;
    double until;
  };
  void received(std::uint32_t opcode);
  std::vector<Open> _open;
};

}  // namespace kite
