/*
 * Appends to a byte string and reads from it at the reader index. The writer index is a separate
 * number that callers may set, so it can differ from the bytes held; reads are bounded by the
 * bytes, not by that index. Errors set a flag instead of throwing.
 */
#include "kite/data/byte_buffer.h"

#include <algorithm>

namespace kite {

void ByteBuffer::reset() {
  _buff.clear();
  _marks.clear();
  _writerIndex = _readerIndex = 0;
}

void ByteBuffer::discardReadedBytes() {
  if (_readerIndex >= _writerIndex) return reset();
  _buff.resize(std::min(_buff.size(), _writerIndex));
  _buff.erase(0, _readerIndex);
  _writerIndex -= _readerIndex;
  _readerIndex = 0;
}

void ByteBuffer::writeBytes(std::string_view bytes) {
  _buff += bytes;
  _writerIndex += bytes.size();
}

std::string ByteBuffer::getLeftBuff() {
  // After this the available count is not negative, so the cast below cannot turn it into a huge
  // size.
  if (getAvailable() <= 0) reset();
  std::size_t size = std::min({std::size_t(getAvailable()), held(), std::size_t(4096)});
  return _buff.substr(_buff.size() - held(), size);
}

std::size_t ByteBuffer::getBuffPos() {
  // The position is the number of the next primitive, not an offset in bytes. After two 32-bit
  // numbers in a new buffer it is 3, and the mark stores offset 8.
  _marks.push_back({_pieces + 1, _buff.size()});
  return _pieces + 1;
}

void ByteBuffer::writeSize(std::size_t position) {
  auto size = std::uint32_t(_writerIndex - _readerIndex);
  for (const Mark& mark : _marks) {
    // A mark without four bytes behind it has no placeholder to overwrite yet.
    if (mark.position != position || mark.offset + sizeof size > _buff.size()) continue;
    std::memcpy(_buff.data() + mark.offset, &size, sizeof size);
    return;
  }
  _failed = true;
}

void ByteBuffer::writeString(std::string_view text) {
  auto size = std::uint32_t(text.size());
  std::memcpy(extend(sizeof size + text.size()), &size, sizeof size);
  std::copy(text.begin(), text.end(), _buff.end() - std::ptrdiff_t(text.size()));
}

std::uint32_t ByteBuffer::getUInt32() const {
  std::uint32_t value = 0;
  if (held() >= sizeof value) std::memcpy(&value, _buff.data() + _readerIndex, sizeof value);
  return value;
}

void ByteBuffer::writeCount(std::size_t count) {
  // The count is cut to 16 bits all the same: 65536 is written as 0, with the flag set.
  _failed |= count > 65535;
  writeUInt16(std::uint16_t(count));
}

std::size_t ByteBuffer::readCount(std::size_t leastWidth) {
  std::size_t count = readUInt16();
  // Checked before the caller makes its list, so a wrong count cannot make it reserve room for
  // elements that did not arrive.
  if (count * leastWidth <= held()) return count;
  _readerIndex += count * leastWidth;
  _failed = true;
  return 0;
}

void ByteBuffer::writeStrList(const std::vector<std::string>& list) {
  writeCount(list.size());
  for (const auto& text : list) writeString(text);
}

std::vector<std::string> ByteBuffer::readStrList() {
  // Even an empty text takes the 4 bytes of its length.
  std::vector<std::string> list(readCount(4));
  for (auto& text : list) text = readString();
  return list;
}

std::string bin2hex(std::string_view bytes) {
  static constexpr char digits[] = "0123456789ABCDEF";
  std::string text;
  // As unsigned values, bytes above 127 cannot give a negative index.
  for (std::uint8_t byte : bytes) text += {digits[byte >> 4], digits[byte & 15], ' '};
  return text;
}

}  // namespace kite
