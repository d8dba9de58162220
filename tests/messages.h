#pragma once
#include "kite/game/messages.h"

namespace kite {

inline std::string bytesOf(const Framer::Frame& frame) {
  ByteBuffer bytes;
  bytes.writeUInt32(std::uint32_t(frame.fields.size() + 8));
  bytes.writeUInt32(frame.opcode);
  bytes.writeBytes(frame.fields);
  return std::move(bytes).getPack();
}

// A message of every kind that any code listens for, with all fields as new.
inline std::vector<Framer::Frame> blankMessages() {
  std::vector<Framer::Frame> all;
  EventManager nobody;
  for (const auto& [opcode, type] : messageTypes())
    type.arrive(nobody, [&](const void* message) {
      all.push_back({opcode, detail::encodeFields(message, *type.layout)});
      return false;
    });
  return all;
}

}  // namespace kite
