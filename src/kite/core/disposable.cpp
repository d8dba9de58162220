#include "kite/core/disposable.h"

namespace kite {

std::string guidText(std::uint64_t n) {
  constexpr std::uint64_t round = 0xFFFFFFFF;  // the lower counter starts at 1 and never shows 0
  return std::to_string(n / round + 1) + "_" + std::to_string(n % round + 1);
}

std::string getKiteGuid() {
  static std::uint64_t given = 0;
  return guidText(given++);
}

Disposable::Disposable() : _guid(getKiteGuid()) {}

void Disposable::dispose() {
  _isDisposable = true;
  silence();
}

}  // namespace kite
