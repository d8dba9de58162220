/*
 * An empty request, answered with the port of the chat server.
 */
#pragma once
#include <cstdint>

namespace kite {

struct ChatServerInfoReq {};

struct ChatServerInfoRsp {
  std::int32_t port = 0;
};

}  // namespace kite
