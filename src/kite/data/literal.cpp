/*
 * Walks through nested tables with a single position in the text and builds no tree of them.
 * next() reads a key and stops in front of its value, which the caller has to read or skip before
 * calling next() again. A finished value sets _afterValue, by which next() knows that a comma or
 * the closing brace is due. After a failure next() answers false, so the loops over entries end.
 * readRecord and readList fill structs and lists this way, through function pointers instead of
 * types.
 */
#include "kite/data/literal.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "kite/data/exact_storing.h"

namespace kite {
namespace {

constexpr int deepest = 100;

constexpr bool isDigit(char c) { return std::uint8_t(c - '0') < 10; }
constexpr bool isNameStart(char c) { return std::uint8_t((c | 32) - 'a') < 26 || c == '_'; }
constexpr auto nameSigns = [] {
  std::array<bool, 256> signs{};
  for (int c = 0; c < 256; ++c) signs[std::size_t(c)] = isNameStart(char(c)) || isDigit(char(c));
  return signs;
}();
bool isName(char c) { return nameSigns[std::uint8_t(c)]; }

}  // namespace

// Blanks, and comments in front of which there may have been none.
void LiteralReader::skipMore() {
  for (;;) {
    while (_at < _text.size() && (_text[_at] == ' ' || (_text[_at] >= '\t' && _text[_at] <= '\r')))
      ++_at;
    if (_form == Form::Stored || _text.substr(_at, 2) != "--") return;
    // Stops at the line's end, which the next round passes over as a blank; without one, the
    // comment runs to the end of the text.
    _at = std::min(_text.find('\n', _at), _text.size());
  }
}

// Moves to the end so that peek() finds nothing more. The false it returns also serves number() as
// 0.
bool LiteralReader::fail() {
  _failed = true;
  _at = _text.size();
  return false;
}

bool LiteralReader::take(std::string_view word) {
  skipBlanks();
  if (_text.substr(_at, word.size()) != word) return false;
  // A word must not be the start of a longer one: "nil" isn't taken from "nilly".
  if (isName(word.back()) && _at + word.size() < _text.size() && isName(_text[_at + word.size()]))
    return false;
  _at += word.size();
  return true;
}

std::string_view LiteralReader::name() {
  skipBlanks();
  if (!isNameStart(peek())) return {};
  const std::string_view rest = _text.substr(_at);
  const auto length =
      std::size_t(std::ranges::find_if_not(rest, [](char c) { return isName(c); }) - rest.begin());
  _at += length;
  return rest.substr(0, length);
}

bool LiteralReader::atEnd() {
  skipBlanks();
  return _at == _text.size();
}

std::size_t LiteralReader::line() const {
  return 1 + std::size_t(std::count(_text.begin(), _text.begin() + std::ptrdiff_t(_at), '\n'));
}

LiteralReader::Kind LiteralReader::kind() {
  skipBlanks();
  char c = peek();
  if (isDigit(c) || (c == '-' && _at + 1 < _text.size() && isDigit(_text[_at + 1])))
    return Kind::Number;
  if (c == '"' || (c == '#' && ExactStoring::isOn())) return Kind::Text;
  if (c == '{') return Kind::Table;
  // Looks at the first letter only; flag() then fails if the word is neither true nor false.
  return _form == Form::Configuration && (c == 't' || c == 'f') ? Kind::Flag : Kind::None;
}

double LiteralReader::number() {
  skipBlanks();
  const char* begin = _text.data() + _at;
  const char* end = _text.data() + _text.size();
  const char* at = begin + (peek() == '-');
  auto digits = [&] {
    const char* first = at;
    while (at < end && isDigit(*at)) ++at;
    return at > first;
  };
  std::int64_t whole = 0;
  const char* first = at;
  // 18 digits always fit 64 bits. A longer number, a fraction or an exponent leaves a sign behind
  // that makes plain false, and is read again from its first digit below.
  for (; at < end && isDigit(*at) && at - first < 18; ++at) whole = whole * 10 + (*at - '0');
  bool plain = at > first && (at == end || !(isDigit(*at) || *at == '.' || (*at | 32) == 'e'));
  if (plain) {
    _at = std::size_t(at - _text.data());
    _afterValue = true;
    return *begin == '-' ? -double(whole) : double(whole);
  }
  at = first;
  bool good = digits();
  if (good && at < end && *at == '.') ++at, good = digits();
  if (good && at < end && (*at | 32) == 'e') {
    if (++at < end && (*at == '-' || *at == '+')) ++at;
    good = digits();
  }
  if (!good) return fail();
  double value = 0;
  // A number out of a double's range, such as 1e999, counts as 0 but is still well formed, so
  // reading goes on.
  if (std::from_chars(begin, at, value).ec != std::errc()) value = 0;
  _at = std::size_t(at - _text.data());
  _afterValue = true;
  return value;
}

// The result points into the text being read, which has to outlive it. Quoted texts know no
// escapes: the next quote ends them.
std::string_view LiteralReader::text() {
  skipBlanks();
  if (peek() == '#' && ExactStoring::isOn()) {
    const char* end = _text.data() + _text.size();
    std::size_t length = 0;
    const char* colon = std::from_chars(_text.data() + _at + 1, end, length).ptr;
    // The colon itself is counted in end - colon, hence >=: in #5:a "b" five bytes follow it, the
    // difference is 6, and a length of 6 would fail.
    if (colon == end || *colon != ':' || length >= std::size_t(end - colon)) return fail(), "";
    _at = std::size_t(colon + 1 - _text.data()) + length;
    _afterValue = true;
    return {colon + 1, length};
  }
  std::size_t end = peek() == '"' ? _text.find('"', _at + 1) : std::string_view::npos;
  if (end == std::string_view::npos) {
    fail();
    return {};
  }
  std::string_view text = _text.substr(_at + 1, end - _at - 1);
  _at = end + 1;
  _afterValue = true;
  return text;
}

bool LiteralReader::flag() {
  bool value = take("true");
  if (!value && !take("false")) return fail();
  _afterValue = true;
  return value;
}

bool LiteralReader::enter() {
  // Nested tables are read and skipped by recursion, so this bounds the stack: table 101 inside
  // the others fails.
  if (!take('{') || ++_depth > deepest) return fail();
  _afterValue = false;
  return true;
}

bool LiteralReader::next(Entry& entry) {
  for (;;) {
    if (_failed) return false;
    // The comma is taken before the brace is looked for, so one after the last entry is fine.
    if (_afterValue && take(',')) _afterValue = false;
    if (take('}')) {
      --_depth;
      _afterValue = true;
      return false;
    }
    if (_afterValue) return fail();
    // Most entries of a table are numbers and lists without a key.
    if (_form == Form::Configuration && (isDigit(peek()) || peek() == '{')) {
      entry.named = false;
      entry.number = double(++entry.listed);
      return true;
    }
    if (!readKey(entry)) return fail();
    skipBlanks();
    // Nil is passed over here, but without a key it has still used up a number: in {nil, 5} the 5
    // is number 2.
    if (peek() != 'n' || !take("nil")) return kind() != Kind::None || fail();
    _afterValue = true;
  }
}

bool LiteralReader::readKey(Entry& entry) {
  entry.named = false;
  if (take('[')) {
    entry.named = kind() == Kind::Text;
    if (entry.named) {
      entry.name = text();
    } else {
      entry.number = number();
    }
    return !_failed && take(']') && take('=');
  }
  if (_form == Form::Stored) return false;
  // A bare word may be a key or a value such as true. Only the '=' tells, so without one the
  // position goes back.
  if (isNameStart(peek())) {
    std::size_t start = _at;
    entry.name = name();
    entry.named = take('=');
    if (entry.named) return true;
    _at = start;
  }
  entry.number = double(++entry.listed);
  return true;
}

void LiteralReader::skip() {
  switch (kind()) {
    case Kind::Number:
      number();
      break;
    case Kind::Text:
      text();
      break;
    case Kind::Flag:
      flag();
      break;
    case Kind::None:
      fail();
      break;
    case Kind::Table:
      Entry entry;
      for (enter(); next(entry);) skip();
  }
}

void LiteralReader::refuse(std::string_view wanted) {
  if (kind() != Kind::Text) {
    skip();
  } else if (text().empty()) {
    // text() has already passed over the value, as every call of refuse must.
    return;
  }
  if (!_failed) complain(wanted);
}

namespace detail {

const LiteralField* LiteralRecord::find(std::string_view name) const {
  auto found = std::find_if(fields.begin(), fields.end(),
                            [&](const LiteralField& field) { return field.name == name; });
  return found == fields.end() ? nullptr : &*found;
}

void readRecord(LiteralReader& in, void* record, const LiteralRecord& type) {
  LiteralReader::Entry entry;
  for (in.enter(); in.next(entry);) {
    const LiteralField* field = nullptr;
    // Only configuration lists fields without their names; a stored one was a list before.
    if (!entry.named && ExactStoring::isOn()) {
      in.refuse("a name as key");
      continue;
    }
    if (entry.named) {
      field = type.find(entry.name);
    } else if (entry.number >= 1 && entry.number <= double(type.fields.size())) {
      // The range was tested on the double, before the conversion, which a negative or huge number
      // would not survive.
      field = &type.fields[std::size_t(entry.number) - 1];
    }
    if (field) {
      field->read(in, type.of(record, *field));
    } else {
      // Unknown keys raise no complaint, but the value has to be consumed before next() goes on.
      in.skip();
    }
  }
}

// Elements may stand in any order; the list ends before the first missing one.
void readList(LiteralReader& in, void* list, ReadElement readElement) {
  std::map<std::uint32_t, LiteralReader> later;
  LiteralReader::Entry entry;
  for (in.enter(); in.next(entry);) {
    auto number = fitted<std::uint32_t>(entry.number);
    if (entry.named) {
      in.refuse("a number as key");
    } else if (double(number) != entry.number || number == 0) {
      in.skip();
    } else if (!readElement(in, list, number)) {
      // Keeps a copy of the reader in front of the value, before skip() moves the original on. In
      // {[2] = 6,[1] = 5,} the 2 has to wait until 1 is there. If a number comes twice among
      // these, the later one counts.
      later.insert_or_assign(number, in);
      in.skip();
    }
  }
  // The map goes by rising number, so each element can make room for the following one; those
  // behind a gap are refused again and dropped.
  for (auto& [number, place] : later) readElement(place, list, number);
}

}  // namespace detail
}  // namespace kite
