#pragma once
#include <any>
#include <cstdint>
#include <string>
#include <string_view>

// Events of the framework itself. Those of a feature stand in its own header in this folder,
// together with the load data of its screens; such a header includes no other feature's.
namespace kite::EventName {

struct LOW_FPS {};  // more than 60 slow frames in a row

// What happens to a connection. The channel says which of the three it is (NetSocket).
struct NET_CONNECT_OK {};
struct NET_CONNECT_ERROR {
  std::string reason;
};
struct NET_CONNECT_CLOSED {  // by the other side, or after a failure; never after close()
  std::string reason;
};
struct NET_SENT {
  std::string_view message, bytes;
};
struct NET_RECEIVED {  // before the message itself is heard
  std::uint32_t opcode;
};
struct NET_HEARD {};  // after it
// The server has refused a request, in any of its three ways, or its answer counts as lost. The
// event does not say which request it was.
struct REQUEST_REFUSED {};

// Each screen tells of its opening and closing, with its module name.
struct Modulable_Load {
  std::string_view moduleName;
};
struct Modulable_Loaded {
  std::string_view moduleName;
};
struct Modulable_Unload {
  std::string_view moduleName;
};
struct Modulable_Unloaded {
  std::string_view moduleName;
};

// Questions: whoever knows a reason writes it into the event.
struct MODULE_OPEN_CHECK {
  std::string_view moduleName;
  const std::any& loadData;
  bool refused = false;  // after a tip of its own
};
struct BACK_KEY {
  bool toPhone = false;  // a guide runs: the key is the phone's
  bool ignored = false;  // a fight, or a lost connection
};

// The count of a tab; 0 removes it.
struct TAB_MODULE_SET_UNREAD {
  std::string_view modName;
  int index;  // from 1
  int value;
};

struct APP_ENTER_BACKGROUND_EVENT {};
struct APP_ENTER_FOREGROUND_EVENT {};
struct APP_MEMORY_RECOVERY_EVENT {};

}  // namespace kite::EventName
