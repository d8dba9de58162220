#pragma once
#include "kite/data/layout.h"
#include "kite/game/messages.h"

namespace kite {

// Fills every field of a message with something that is not its default, as if it had come over
// the wire.
inline bool makeUp(void* message, const detail::Layout& layout) {
  const std::string ones("\1\0\0\0\0\0\0\0", 8);       // a small number, a list of one
  const std::string seven("\0\0\0\0\0\0\x1C\x40", 8);  // what 64 bits travel as
  for (const auto& member : std::span(layout.members, layout.count)) {
    void* field = static_cast<char*>(message) + (static_cast<const char*>(member.place) -
                                                 static_cast<const char*>(layout.sample));
    ByteBuffer in((member.type->width(field) == 8 ? seven : ones) + std::string(2000, '\0'));
    member.type->read(in, field);
  }
  return true;
}

// Everybody hears one of each message that anybody listens for.
inline void hearEverything(EventManager& events) {
  for (const auto& [opcode, type] : messageTypes())
    type.arrive(events, [&](void* message) { return makeUp(message, type.layout()); });
}

// One of each, as frames.
inline std::vector<Framer::Frame> madeUpMessages() {
  std::vector<Framer::Frame> all;
  EventManager nobody;
  for (const auto& [opcode, type] : messageTypes())
    type.arrive(nobody, [&](void* message) {
      makeUp(message, type.layout());
      all.push_back({opcode, detail::encodeFields(message, type.layout())});
      return false;
    });
  return all;
}

inline std::string bytesOf(const Framer::Frame& frame) {
  ByteBuffer bytes;
  bytes.writeUInt32(std::uint32_t(frame.fields.size() + 8));
  bytes.writeUInt32(frame.opcode);
  bytes.writeBytes(frame.fields);
  return std::move(bytes).getPack();
}

}  // namespace kite
