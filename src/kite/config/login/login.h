#pragma once
#include <cstdint>
#include <string>

#include "kite/config/table.h"

namespace kite {

// A game server. The one chosen last is kept on the device in this form.
struct ServerCfg {
  std::int32_t id = 0;
  std::string name;    // shown to the player
  std::string server;  // host; empty, with port 0: as the program was started
  std::int32_t port = 0;
  std::int32_t sid = 0;  // by which its accounts are found; 0: by the area
  std::int32_t area_id = 0;
  std::string server_id;  // known to the publisher's services, as is this:
  std::string name_info;
  std::int32_t practiceStore = 0;  // 1: it hands out what costs money, and nothing is paid
  std::int32_t ps_type = 0;        // 1 a test server, 2 a preview server
};

}  // namespace kite
