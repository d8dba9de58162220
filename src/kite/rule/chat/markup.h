#pragma once
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The markup of chat messages and notices: plain text with spans such as "<p>1001#Anna</p>". A span
// runs from its opening tag to the next closing tag of any name, and "#" separates its fields.
namespace kite {

struct MarkupPiece {
  char tag = 0;           // 0: plain text, or a tag of several letters
  std::string_view text;  // with the opening tag, without the closing one
  bool isClosed = false;
};
std::vector<MarkupPiece> splitMarkup(std::string_view text);

// The fields of a span or a share, counted from 1. A missing field reads as empty.
class SpanFields {
 public:
  SpanFields(std::string_view body, char separator);
  // Reads the text of a whole span, which begins with its opening tag.
  static SpanFields ofSpan(std::string_view text);

  std::size_t size() const { return _fields.size(); }
  const std::string& text(std::size_t at) const;
  std::optional<std::int64_t> number(std::size_t at) const;
  std::int64_t id(std::size_t at) const { return number(at).value_or(0); }
  std::int32_t value(std::size_t at) const;  // 0 unless it is a number of 32 bits
  std::vector<std::int32_t> values() const;
  // The parts of a field that is a list. An empty field has none.
  SpanFields list(std::size_t at, char separator) const;
  SpanFields from(std::size_t first) const;
  std::string joined(char separator) const;
  const std::vector<std::string>& all() const { return _fields; }

 private:
  SpanFields() = default;
  std::vector<std::string> _fields;
};

// The text with "#", "|" and "<" in their full-width forms, so that it fits into any field.
std::string spanField(std::string_view text);

// A field to be written. Texts pass through spanField() unless they are raw().
struct SpanValue {
  SpanValue(std::integral auto number) : text(std::to_string(number)) {}
  SpanValue(const std::convertible_to<std::string_view> auto& words) : text(spanField(words)) {}
  static SpanValue raw(std::string list);
  std::string text;
};
std::string joinFields(const std::vector<SpanValue>& fields, char separator = '#');
// markupSpan('p', {id, name}) gives "<p>1001#Anna</p>".
std::string markupSpan(char tag, const std::vector<SpanValue>& fields);

// The text with everything that could pass for a tag disarmed.
std::string withoutMarkup(std::string_view text);
// What the server lets through of a player's message. Typed text may hold emoji and the names of
// players and items; a share may hold links. Notices, pictures, web addresses, red packets and
// broken spans become plain text.
enum class Written : std::uint8_t { Typed, Shared };
std::string playerMarkup(std::string_view text, Written written);

// What stands before a message that mentions a player, and the reverse.
std::string mentionPrefix(std::int64_t roleId, std::string_view name);
struct Mention {
  std::int64_t id = 0;
  std::string name = {};
};
Mention mentionIn(std::string_view prefix);

}  // namespace kite
