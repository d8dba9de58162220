#include "kite/manager/service/console/written_message.h"

#include "kite/data/byte_buffer.h"
#include "kite/data/layout.h"
#include "kite/data/literal.h"

namespace kite {
namespace {

using Kind = LiteralReader::Kind;

template <class T>
struct OneField {
  T value;
};
template <class T>
std::string travelling(T value) {
  return encode(OneField<T>{std::move(value)});
}

bool readField(LiteralReader& in, std::string& out);

bool readList(LiteralReader& in, std::string& out) {
  if (in.kind() != Kind::Table) return false;
  std::string entries;
  std::uint16_t count = 0;
  LiteralReader::Entry entry;
  for (in.enter(); in.next(entry); ++count)
    if (!readField(in, entries)) return false;
  out += travelling(count) + entries;
  return true;
}

// The entries of a table that has been entered.
bool readEntries(LiteralReader& in, std::string& out) {
  for (LiteralReader::Entry entry; in.next(entry);) {
    if (!entry.named) {
      if (!readField(in, out)) return false;
    } else if (entry.name == "list") {
      if (!readList(in, out)) return false;
    } else if (entry.name == "long") {
      out += travelling(in.number());
    } else if (entry.name == "short") {
      out += travelling(fitted<std::int16_t>(in.number()));
    } else {
      return false;
    }
  }
  return !in.failed();
}

bool readField(LiteralReader& in, std::string& out) {
  switch (in.kind()) {
    case Kind::Number:
      out += travelling(fitted<std::int32_t>(in.number()));
      return true;
    case Kind::Text:
      out += travelling(std::string(in.text()));
      return true;
    case Kind::Flag:
      out += travelling(in.flag());
      return true;
    case Kind::Table:
      return in.enter() && readEntries(in, out);
    case Kind::None:
      break;
  }
  return false;
}

}  // namespace

template <>
bool NetSocket::send(const WrittenMessage& message) {
  const auto size = std::uint32_t(message.fields.size() + 8);
  return sendFrame(message.name,
                   travelling(size) + travelling(opcodeOf(message.name)) + message.fields);
}

std::optional<WrittenMessage> readWrittenMessage(std::string_view text) {
  LiteralReader in(text, LiteralReader::Form::Configuration);
  LiteralReader::Entry first;
  if (in.kind() != Kind::Table || !in.enter() || !in.next(first) || in.kind() != Kind::Text)
    return {};
  WrittenMessage message{std::string(in.text())};
  if (!readEntries(in, message.fields) || !in.atEnd()) return {};
  return message;
}

}  // namespace kite
