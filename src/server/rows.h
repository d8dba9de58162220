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

}  // namespace server
