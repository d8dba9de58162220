#pragma once
#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

namespace kite {

// The bytes of messages: little-endian, nothing between fields. An 8-bit number takes two bytes, a
// 64-bit one travels as a double, texts have a 32-bit length and lists a 16-bit count in front.
// Reading past the end gives 0 or the bytes that are left, moves the reader index all the same and
// leaves failed() set for good, as does writing a list that is too long.
class ByteBuffer {
 public:
  ByteBuffer() = default;
  explicit ByteBuffer(std::string_view bytes) : ByteBuffer(bytes, bytes.size()) {}
  ByteBuffer(std::string_view bytes, std::size_t length) : _buff(bytes), _writerIndex(length) {}

  std::size_t getWriterIndex() const { return _writerIndex; }
  std::size_t getReaderIndex() const { return _readerIndex; }
  void setWriterIndex(std::size_t index) { _writerIndex = index; }
  void setReaderIndex(std::size_t index) { _readerIndex = index; }
  std::int64_t getAvailable() const { return std::int64_t(_writerIndex - _readerIndex); }
  bool failed() const { return _failed; }
  void fail() { _failed = true; }

  void reset();
  void discardReadedBytes();
  void writeBytes(std::string_view bytes);
  std::string getLeftBuff();  // at most 4096 unread bytes, which stay unread
  std::string readBuff(std::size_t size) { return std::string(view(size)); }

  // A size field in front of a message: take the position, write a UInt32 placeholder and the
  // fields, then writeSize with that position. The size counts itself.
  std::size_t getBuffPos();
  void writeSize(std::size_t position);
  const std::string& getPack() const& { return _buff; }
  std::string getPack() && { return std::move(_buff); }

  // Room for bytes that the caller fills in before anything else is written.
  char* extend(std::size_t size) {
    _buff.resize(_buff.size() + size);
    _writerIndex += size;
    ++_pieces;
    return _buff.data() + _buff.size() - size;
  }

  // Any number in its own width; the forms below name the widths of the wire.
  template <class T>
  void write(T value) {
    std::memcpy(extend(sizeof value), &value, sizeof value);
  }
  template <class T>
  T read() {
    T value{};
    if (held() >= sizeof value) {
      std::memcpy(&value, _buff.data() + _readerIndex, sizeof value);
    } else {
      _failed = true;
    }
    _readerIndex += sizeof value;
    return value;
  }

  void writeInt8(std::int16_t value) { write(value); }
  void writeUInt8(std::uint16_t value) { write(value); }
  void writeInt16(std::int16_t value) { write(value); }
  void writeUInt16(std::uint16_t value) { write(value); }
  void writeInt32(std::int32_t value) { write(value); }
  void writeUInt32(std::uint32_t value) { write(value); }
  void writeInt64(double value) { write(value); }
  void writeUInt64(double value) { write(value); }
  void writeString(std::string_view text);

  std::int16_t readInt8() { return read<std::int16_t>(); }
  std::uint16_t readUInt8() { return read<std::uint16_t>(); }
  std::int16_t readInt16() { return read<std::int16_t>(); }
  std::uint16_t readUInt16() { return read<std::uint16_t>(); }
  std::int32_t readInt32() { return read<std::int32_t>(); }
  std::uint32_t readUInt32() { return read<std::uint32_t>(); }
  double readInt64() { return read<double>(); }
  double readUInt64() { return read<double>(); }
  std::string readString() { return std::string(view(readUInt32())); }
  void readString(std::string& text) { text = view(readUInt32()); }
  std::uint32_t getUInt32() const;  // without moving on

  void writeInt8List(const std::vector<std::int16_t>& list) { writeList(list); }
  void writeUInt8List(const std::vector<std::uint16_t>& list) { writeList(list); }
  void writeInt16List(const std::vector<std::int16_t>& list) { writeList(list); }
  void writeUInt16List(const std::vector<std::uint16_t>& list) { writeList(list); }
  void writeInt32List(const std::vector<std::int32_t>& list) { writeList(list); }
  void writeUInt32List(const std::vector<std::uint32_t>& list) { writeList(list); }
  void writeInt64List(const std::vector<double>& list) { writeList(list); }
  void writeUInt64List(const std::vector<double>& list) { writeList(list); }
  void writeStrList(const std::vector<std::string>& list);

  // The count in front of a list. Reading answers 0 and fails when fewer bytes are left than that
  // many elements of the least width take.
  void writeCount(std::size_t count);
  std::size_t readCount(std::size_t leastWidth);

  std::vector<std::int16_t> readInt8List() { return readList<std::int16_t>(); }
  std::vector<std::uint16_t> readUInt8List() { return readList<std::uint16_t>(); }
  std::vector<std::int16_t> readInt16List() { return readList<std::int16_t>(); }
  std::vector<std::uint16_t> readUInt16List() { return readList<std::uint16_t>(); }
  std::vector<std::int32_t> readInt32List() { return readList<std::int32_t>(); }
  std::vector<std::uint32_t> readUInt32List() { return readList<std::uint32_t>(); }
  std::vector<double> readInt64List() { return readList<double>(); }
  std::vector<double> readUInt64List() { return readList<double>(); }
  std::vector<std::string> readStrList();

 private:
  static_assert(std::endian::native == std::endian::little);

  template <class T>
  void writeList(const std::vector<T>& list) {
    writeCount(list.size());
    for (T value : list) write(value);
  }
  template <class T>
  std::vector<T> readList() {
    std::vector<T> list(readCount(sizeof(T)));
    for (T& value : list) value = read<T>();
    return list;
  }

  std::size_t held() const { return _readerIndex < _buff.size() ? _buff.size() - _readerIndex : 0; }
  // The next bytes, until the buffer changes.
  std::string_view view(std::size_t size) {
    std::string_view bytes(_buff.data() + _buff.size() - held(), std::min(size, held()));
    _failed |= bytes.size() < size;
    _readerIndex += size;
    return bytes;
  }

  struct Mark {
    std::size_t position, offset;
  };
  std::string _buff;
  std::size_t _writerIndex = 0;
  std::size_t _readerIndex = 0;
  std::size_t _pieces = 0;  // written so far, one for each primitive
  std::vector<Mark> _marks;
  bool _failed = false;
};

// "01 FF " for the bytes 1 and 255, for debugging.
std::string bin2hex(std::string_view bytes);

}  // namespace kite
