#pragma once
#include "kite/config/table.h"
#include "kite/message/error.h"
#include "server/player.h"

namespace server {

// The table row that a request names. An id without a row refuses the request.
template <class Row>
const Row& requiredRow(const decltype(Row::id)& id) {
  const auto* row = kite::config<Row>().find(id);
  if (!row) refuse(kite::Code::Impossible);
  return *row;
}

// What a request names in a map by its key, or in a list by its index. If there is nothing, the
// request is refused; `at` is for what has to be there.
template <class Held, class Key>
auto& required(Held& held, const Key& key) {
  if constexpr (requires { typename Held::mapped_type; }) {
    const auto found = held.find(typename Held::key_type(key));
    if (found == held.end()) refuse(kite::Code::Impossible);
    return found->second;
  } else {
    if (std::size_t(key) >= held.size()) refuse(kite::Code::Impossible);
    return held[std::size_t(key)];
  }
}

}  // namespace server
