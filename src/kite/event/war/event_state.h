#pragma once
#include <cstdint>

namespace kite::EventName {

// A cross-server event has entered another state or season. A repeated notice does not raise it.
struct EVENT_STATE_CHANGED {
  std::int32_t id, state;
};

}  // namespace kite::EventName
