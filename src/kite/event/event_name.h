#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Events of the framework itself. Those of a feature stand in its own header in this folder,
// together with the load data of its screens; such a header includes no other feature's.
namespace kite::EventName {

struct LOW_FPS {};  // more than 60 slow frames in a row

// Of the three connections; the channel says which (NetSocket).
struct NET_CONNECT_OK {};
struct NET_CONNECT_ERROR {
  std::string reason;
};
struct NET_CONNECT_CLOSED {  // by the other side, or after a failure; never after close()
  std::string reason;
};
struct NET_SENT {
  std::string_view message;
};
struct NET_RECEIVED {  // before the message itself is heard
  std::uint32_t opcode;
};

}  // namespace kite::EventName
