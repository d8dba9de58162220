#include "kite/data/wire.h"

#include "engine/log.h"

namespace kite {

void detail::logMisfit(std::string_view message, std::size_t size) {
  engine::logLine(std::string(message) + " does not fit the wire: " + std::to_string(size) +
                  " bytes");
}

void Framer::feed(std::string_view bytes) {
  if (_broken) return;
  _bytes.discardReadedBytes();
  _bytes.writeBytes(bytes);
}

std::optional<Framer::Frame> Framer::next() {
  if (_broken || _bytes.getAvailable() < 8) return {};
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
