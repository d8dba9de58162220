#pragma once
#include "kite/core/number.h"

namespace kite {

// Adds what a server sends, which may be any number. The total stops at the limits of its type.
template <class T>
void addFitted(T& total, double more) {
  total = fitted<T>(double(total) + more);
}

}  // namespace kite
