#pragma once
#include <optional>
#include <string>

#include "kite/core/reflect.h"
#include "kite/data/byte_buffer.h"

// Messages as bytes: the fields of a plain struct, one after another, each in its ByteBuffer form.
// Fields are numbers, bools, texts, vectors, nested structs and Countdowns; a Local is skipped.
// How a message of src/kite/message is laid out is compiled once, in generated files. A source file
// that encodes any other struct includes data/layout.h.
namespace kite {

constexpr std::size_t largestFrame = 16 << 20;

namespace detail {

struct FieldType;
struct Member {
  const void* place;  // in the sample
  const FieldType* type;
};
struct Layout {
  std::string_view name;
  std::uint32_t opcode;
  const void* sample;
  const Member* members;
  std::size_t count;
};
template <class T>
struct LayoutOf {
  static const Layout& get();
};

std::string encodeFields(const void* message, const Layout& layout);
bool decodeFields(std::string_view fields, void* message, const Layout& layout);
std::string frameFields(const void* message, const Layout& layout);

}  // namespace detail

// The fields alone. Empty, with a log line, when the message or a list in it is too long.
template <Record Message>
std::string encode(const Message& message) {
  return detail::encodeFields(&message, detail::LayoutOf<Message>::get());
}

// False, with a log line, when the bytes end within a field; the message is then not to be used.
template <Record Message>
bool decode(std::string_view fields, Message& message) {
  return detail::decodeFields(fields, &message, detail::LayoutOf<Message>::get());
}

// A message as it is sent: size of the whole frame, opcode, fields. Empty where encode is.
template <Record Message>
std::string frame(const Message& message) {
  return detail::frameFields(&message, detail::LayoutOf<Message>::get());
}

// Cuts what a socket receives into frames.
class Framer {
 public:
  struct Frame {
    std::uint32_t opcode = 0;
    std::string fields;
  };
  void feed(std::string_view bytes);
  std::optional<Frame> next();  // none: wait for more bytes, or close the socket when broken()
  bool broken() const { return _broken; }

 private:
  ByteBuffer _bytes;
  bool _broken = false;
};

}  // namespace kite
