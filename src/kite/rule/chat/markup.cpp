/*
 * Cuts chat text into plain pieces and spans, reads and writes the fields of a span, and decides
 * which spans of a player stay markup. playerMarkup() joins these steps: splitMarkup() cuts,
 * mayWrite() judges each piece, and withoutMarkup() flattens the refused ones. Pieces are views
 * and need the original text to live on, while SpanFields holds copies.
 */
#include "kite/rule/chat/markup.h"

#include <charconv>

#include "kite/config/chat/chat.h"
#include "kite/config/table.h"

namespace kite {
namespace {

constexpr std::size_t tagLength = 3;

bool isTagLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
char separatorOf(char tag) { return tag == 'w' ? '&' : '#'; }

char tagOf(std::string_view text) {
  const bool hasTag =
      text.size() >= tagLength && text[0] == '<' && isTagLetter(text[1]) && text[2] == '>';
  return hasTag ? text[1] : '\0';
}

struct TagPlace {
  // The end is the position just after the closing bracket.
  std::size_t begin, end;
};

// The first tag that starts with `opener`, "<" or "</".
std::optional<TagPlace> findTag(std::string_view text, std::string_view opener, std::size_t from) {
  // A bracket that begins no tag is passed over, so in "a < b <p>" the search goes on to the
  // "<p>".
  for (auto at = text.find(opener, from); at != text.npos; at = text.find(opener, at + 1)) {
    const auto first = at + opener.size();
    auto end = first;
    while (end < text.size() && isTagLetter(text[end])) ++end;
    if (end > first && end < text.size() && text[end] == '>') return TagPlace{at, end + 1};
  }
  return {};
}

bool mayWrite(const MarkupPiece& piece, Written written) {
  // The search starts at 1 to skip the span's own bracket. Any further one could be a second tag
  // inside the span, as in "<p>1<u>2</p>", and the piece is refused.
  if (!piece.isClosed || piece.tag == 0 || piece.text.find('<', 1) != piece.text.npos) return false;
  const auto fields = SpanFields::ofSpan(piece.text);
  if (piece.tag == 'e') return true;
  // The number of fields must match exactly: a typed player name with a color as third field, as
  // mentionPrefix() writes it, becomes plain text.
  if (written == Written::Typed)
    return (piece.tag == 'p' && fields.size() == 2) || (piece.tag == 'i' && fields.size() == 1);
  if (piece.tag == 'g') return fields.text(1) == "1";  // a corps looks for members
  if (piece.tag == 'a') {                              // asks for help with a riddle
    const auto* question = config<qiangdaCfg>().find(fields.value(1));
    return fields.size() == 1 && question && question->isRiddle();
  }
  return std::string_view("pibBIsltzrfxhwmcE").find(piece.tag) != std::string_view::npos;
}

}  // namespace

// "Hi <p>1#Anna</p>!" gives "Hi ", then "<p>1#Anna" as a closed span, then "!". The closing tags
// are dropped.
std::vector<MarkupPiece> splitMarkup(std::string_view text) {
  std::vector<MarkupPiece> pieces;
  while (const auto opening = findTag(text, "<", 0)) {
    const auto closing = findTag(text, "</", opening->end);
    // Without a closing tag all the rest becomes one last piece that is not closed.
    if (!closing) break;
    if (opening->begin > 0) pieces.push_back({0, text.substr(0, opening->begin)});
    const auto span = text.substr(opening->begin, closing->begin - opening->begin);
    pieces.push_back({tagOf(span), span, true});
    text.remove_prefix(closing->end);
  }
  if (!text.empty()) pieces.push_back({tagOf(text), text});
  return pieces;
}

// There is always one field more than separators, so an empty body gives one empty field. list()
// therefore treats an empty text separately.
SpanFields::SpanFields(std::string_view body, char separator) {
  for (std::size_t end; (end = body.find(separator)) != body.npos; body.remove_prefix(end + 1))
    _fields.emplace_back(body.substr(0, end));
  _fields.emplace_back(body);
}

SpanFields SpanFields::ofSpan(std::string_view text) {
  return {text.substr(std::min(tagLength, text.size())), separatorOf(tagOf(text))};
}

const std::string& SpanFields::text(std::size_t at) const {
  // The result is a reference, so a missing field needs an empty string that outlives the call.
  static const std::string none;
  return at >= 1 && at <= size() ? _fields[at - 1] : none;
}

std::optional<std::int64_t> SpanFields::number(std::size_t at) const {
  const auto& field = text(at);
  std::int64_t read = 0;
  const auto [end, error] = std::from_chars(field.data(), field.data() + field.size(), read);
  // The number must fill the whole field: "12a", an empty field and a number beyond 64 bits give
  // nothing.
  if (error != std::errc() || end != field.data() + field.size()) return {};
  return read;
}

std::int32_t SpanFields::value(std::size_t at) const {
  const auto read = id(at);
  return std::in_range<std::int32_t>(read) ? std::int32_t(read) : 0;
}

std::vector<std::int32_t> SpanFields::values() const {
  std::vector<std::int32_t> numbers;
  for (std::size_t at = 1; at <= size(); ++at) numbers.push_back(value(at));
  return numbers;
}

SpanFields SpanFields::list(std::size_t at, char separator) const {
  return text(at).empty() ? SpanFields() : SpanFields(text(at), separator);
}

// The fields that remain are counted from 1 again.
SpanFields SpanFields::from(std::size_t first) const {
  SpanFields rest;
  for (auto at = first; at <= size(); ++at) rest._fields.push_back(text(at));
  return rest;
}

std::string SpanFields::joined(char separator) const {
  std::vector<SpanValue> fields;
  // The fields go out as they were read; escaping them here would break the "|" of a list inside a
  // field.
  for (const auto& field : _fields) fields.push_back(SpanValue::raw(field));
  return joinFields(fields, separator);
}

// Going byte by byte does not harm UTF-8, where the bytes of longer characters never equal these
// three signs.
std::string spanField(std::string_view text) {
  std::string safe;
  for (const char c : text)
    safe += c == '#' ? "＃" : c == '|' ? "｜" : c == '<' ? "＜" : std::string(1, c);
  return safe;
}

SpanValue SpanValue::raw(std::string list) {
  // The constructors escape their text, so the value starts empty and the list is set afterwards.
  SpanValue value("");
  value.text = std::move(list);
  return value;
}

std::string joinFields(const std::vector<SpanValue>& fields, char separator) {
  std::string all;
  for (const auto& field : fields) all += field.text + separator;
  if (!all.empty()) all.pop_back();
  return all;
}

std::string markupSpan(char tag, const std::vector<SpanValue>& fields) {
  return std::string{'<', tag, '>'} + joinFields(fields, separatorOf(tag)) +
         std::string{'<', '/', tag, '>'};
}

std::string withoutMarkup(std::string_view text) {
  std::string safe;
  for (std::size_t at = 0; at < text.size(); ++at) {
    // A bracket at the very end counts as dangerous, because playerMarkup() may append a span
    // right after it. "a < b" and "<3" stay as they are.
    const char next = at + 1 < text.size() ? text[at + 1] : '/';  // more text may follow later
    if (text[at] == '<' && (next == '/' || isTagLetter(next))) {
      safe += "＜";
    } else {
      safe += text[at];
    }
  }
  return safe;
}

std::string playerMarkup(std::string_view text, Written written) {
  std::string safe;
  for (const auto& piece : splitMarkup(text)) {
    // The closing tag is written anew with the letter of the opening one, since a span may have
    // been closed by another name.
    safe += mayWrite(piece, written)
                ? std::string(piece.text) + std::string{'<', '/', piece.tag, '>'}
                : withoutMarkup(piece.text);
  }
  return safe;
}

std::string mentionPrefix(std::int64_t roleId, std::string_view name) {
  constexpr auto color = "0x6ddbf2";
  return markupSpan('s', {"@", color}) + markupSpan('p', {roleId, name, color}) + "  ";
}

// The span with the "@" is skipped. The name comes back as it was written, with any "#" still in
// its full-width form; without a player span the id is 0.
Mention mentionIn(std::string_view prefix) {
  for (const auto& piece : splitMarkup(prefix)) {
    if (piece.tag != 'p') continue;
    const auto fields = SpanFields::ofSpan(piece.text);
    return {fields.id(1), fields.text(2)};
  }
  return {};
}

}  // namespace kite
