// Precompiled for the server and all above it. A change of one of these headers builds nearly
// everything anew, so only what most files include belongs here, and nothing of a single feature.
#pragma once
#include "kite/config/table_check.h"
#include "kite/config/table_index.h"
#include "kite/core/item_count.h"
#include "kite/data/serialize.h"
#include "kite/data/wire.h"
#include "kite/message/records.h"
#include "standard.h"

namespace precompiled {

template <class... T>
void columns() {
  (void(&kite::detail::readAny<T>), ...);
  (void(&kite::detail::readAny<std::vector<T>>), ...);
}

inline void data() {
  using namespace kite;
  columns<std::int32_t, std::int64_t, double, std::string, ItemCount, std::vector<int>>();
  void(detail::idType<std::int32_t>.get);
  list<ItemCount>();
  list<KeyInt32>();
}

}  // namespace precompiled
