#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "kite/game/net_socket.h"

namespace kite {

struct WrittenMessage {
  std::string name, fields;  // the second as they travel
};

// A written message travels under the name that it holds, not under that of its type.
template <>
bool NetSocket::send(const WrittenMessage& message);

// Reads a message that a developer wrote as a table: its name, then its fields in their order.
// Those missing at the end keep their defaults. Nothing when the text is not well formed.
//
//   {"PlayerAttrNotify", {list = {{long = 301, long = 5000}}}}
//
// A bare number has 32 bits. Other fields say what they are: {long = 5} for 64 bits and countdowns,
// {short = 5}, {list = {...}}. true and false are flags, and a plain table is a nested struct.
std::optional<WrittenMessage> readWrittenMessage(std::string_view text);

}  // namespace kite
