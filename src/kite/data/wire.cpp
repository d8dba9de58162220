/*
 * Packs the fields of a message into bytes by walking its Layout, unpacks them in the same order,
 * and cuts a received stream into frames. After each feed, next is to be called until it returns
 * nothing. A size out of range breaks a Framer for good, as the start of the next frame is then
 * unknown.
 */
#include "kite/data/wire.h"

#include "engine/log.h"
#include "kite/data/layout.h"

namespace kite {

namespace detail {
namespace {

void logMisfit(const Layout& layout, std::size_t size) {
  engine::logLine(std::string(layout.name) + " does not fit the wire: " + std::to_string(size) +
                  " bytes");
}

// Calls use(field type, address of the field) for each field of the message.
void eachField(auto* message, const Layout& layout, auto&& use) {
  for (const Member& member : std::span(layout.members, layout.count)) {
    // The distance of a member from the start of the sample is the same in the message.
    auto offset = static_cast<const char*>(member.place) - static_cast<const char*>(layout.sample);
    use(*member.type, message + offset);
  }
}

bool write(ByteBuffer& out, const void* message, const Layout& layout) {
  auto bytes = static_cast<const char*>(message);
  std::size_t size = 0;
  eachField(bytes, layout, [&](auto& type, auto* field) { size += type.width(field); });
  // The 8 bytes of size and opcode count even when fields are encoded alone, so the limit is
  // 16777208 bytes of fields either way.
  if (size + 8 > largestFrame) {
    logMisfit(layout, size);
    return false;
  }
  char* at = out.extend(size);
  eachField(bytes, layout, [&](auto& type, auto* field) { at = type.write(at, field); });
  return true;
}

}  // namespace

std::string encodeFields(const void* message, const Layout& layout) {
  ByteBuffer out;
  write(out, message, layout);
  return std::move(out).getPack();
}

bool decodeFields(std::string_view fields, void* message, const Layout& layout) {
  ByteBuffer in(fields);
  eachField(static_cast<char*>(message), layout,
            [&](auto& type, auto* field) { type.read(in, field); });
  // Bytes left over after the last field are no failure.
  if (in.failed()) logMisfit(layout, fields.size());
  return !in.failed();
}

std::string frameFields(const void* message, const Layout& layout) {
  ByteBuffer out;
  std::size_t size = out.getBuffPos();
  out.writeUInt32(0);
  out.writeUInt32(layout.opcode);
  if (!write(out, message, layout)) return {};
  // Fills the place reserved at the start, as the size is known only now.
  out.writeSize(size);
  return std::move(out).getPack();
}

}  // namespace detail

void Framer::feed(std::string_view bytes) {
  if (_broken) return;
  _bytes.discardReadedBytes();
  _bytes.writeBytes(bytes);
}

std::optional<Framer::Frame> Framer::next() {
  if (_broken || _bytes.getAvailable() < 8) return {};
  // Only peeks, so that an incomplete frame stays whole for the next call. Sizes below 8 are
  // refused because size - 8 would wrap around.
  std::size_t size = _bytes.getUInt32();
  if (size < 8 || size > largestFrame) {
    engine::logLine("A frame of " + std::to_string(size) + " bytes: the connection is out of step");
    _broken = true;
    return {};
  }
  if (_bytes.getAvailable() < std::int64_t(size)) return {};
  _bytes.readUInt32();
  Frame frame{_bytes.readUInt32(), {}};
  frame.fields = _bytes.readBuff(size - 8);
  return frame;
}

}  // namespace kite
