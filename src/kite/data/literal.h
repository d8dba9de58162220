#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "kite/core/number.h"
#include "kite/core/reflect.h"

namespace kite {

// Reads tables written as text, value by value, and never evaluates anything. The stored form is
// strict: {[1] = 5,["name"] = "xy",}. Configuration may also leave keys out ({5, 6}), write them
// bare ({name = "xy"}), use true and false, and hold comments from "--" to the line's end.
class LiteralReader {
 public:
  enum class Form : std::uint8_t { Stored, Configuration };
  enum class Kind : std::uint8_t { None, Number, Text, Flag, Table };
  struct Entry {
    bool named = false;
    std::string_view name;   // of a named entry
    double number = 0;       // of any other; values without a key count from 1
    std::size_t listed = 0;  // values without a key so far
  };

  LiteralReader(std::string_view text, Form form) : _text(text), _form(form) {}

  // Every value is read or skipped exactly once. A table is entered, then has next() called until
  // it says false; values that are nil never show up.
  Kind kind();
  double number();
  std::string_view text();
  bool flag();
  bool enter();
  bool next(Entry& entry);
  void skip();

  bool take(std::string_view word);  // passes over it if it comes next
  std::string_view name();           // a bare one; empty if something else comes next
  bool atEnd();
  bool failed() const { return _failed; }  // not well formed; there is nothing more to read
  std::size_t line() const;

  // A value that its place cannot take is skipped; what was wanted is kept for whoever can name the
  // place. An empty text stands for nothing everywhere.
  void refuse(std::string_view wanted);
  void complain(std::string_view wanted) { _wanted = wanted; }
  std::string_view takeComplaint() { return std::exchange(_wanted, {}); }

 private:
  char peek() const { return _at < _text.size() ? _text[_at] : '\0'; }
  void skipBlanks() {
    if (peek() == ' ') ++_at;
    if (std::uint8_t(peek()) <= ' ' || peek() == '-') skipMore();
  }
  void skipMore();
  bool take(char c) {
    skipBlanks();
    bool comes = peek() == c;
    _at += comes;
    return comes;
  }
  bool readKey(Entry& entry);
  bool fail();

  std::string_view _text;
  std::size_t _at = 0;
  Form _form;
  int _depth = 0;
  bool _afterValue = false;  // a comma has to come before the next entry
  bool _failed = false;
  std::string_view _wanted;
};

// Reads a value into a variable: numbers, bool, texts, lists, maps, and structs, whose fields are
// given by name or in their order.
template <class T>
void read(LiteralReader& in, T& value);

namespace detail {

template <class T>
constexpr bool isMap = false;
template <class K, class T>
constexpr bool isMap<std::map<K, T>> = true;

// Reads the element of that number. Lists count from 1 and answer false, with nothing read, when
// the one before it is missing; maps have the number as key.
using ReadElement = bool (*)(LiteralReader& in, void* list, std::size_t number);

struct LiteralField {
  std::string_view name;
  const void* place;  // in the sample
  void (*read)(LiteralReader& in, void* field);
  ReadElement readElement;  // of lists and maps
};
struct LiteralRecord {
  const void* sample;
  std::span<const LiteralField> fields;

  const LiteralField* find(std::string_view name) const;
  void* of(void* record, const LiteralField& field) const {
    auto offset = static_cast<const char*>(field.place) - static_cast<const char*>(sample);
    return static_cast<char*>(record) + offset;
  }
};

void readRecord(LiteralReader& in, void* record, const LiteralRecord& type);
void readList(LiteralReader& in, void* list, ReadElement readElement);

template <class T>
void readAny(LiteralReader& in, void* field) {
  read(in, *static_cast<T*>(field));
}
template <class T>
bool readElement(LiteralReader& in, void* list, std::size_t number) {
  auto& elements = *static_cast<std::vector<T>*>(list);
  if (number == 0 || number > elements.size() + 1) return false;
  if (number > elements.size()) {
    // Most lists are short, and a first allocation is never smaller than this.
    if (elements.capacity() == 0) elements.reserve(std::max<std::size_t>(24 / sizeof(T), 1));
    elements.emplace_back();
  }
  read(in, elements[number - 1]);
  return true;
}
template <class T>
constexpr ReadElement elementReader = nullptr;
template <class T>
constexpr ReadElement elementReader<std::vector<T>> = readElement<T>;
template <std::integral K, class T>
constexpr ReadElement elementReader<std::map<K, T>> =
    [](LiteralReader& in, void* map, std::size_t number) {
      read(in, (*static_cast<std::map<K, T>*>(map))[K(number)]);
      return true;
    };

template <class T>
constexpr auto literalFields = withFields(room<T>.value, [](auto&... fields) {
  std::size_t i = 0;
  return std::array<LiteralField, sizeof...(fields)>{
      {{fieldNames<T>[i++], &fields, readAny<std::remove_cvref_t<decltype(fields)>>,
        elementReader<std::remove_cvref_t<decltype(fields)>>}...}};
});
template <class T>
constexpr LiteralRecord literalRecord = {&room<T>.value, literalFields<T>};

}  // namespace detail

template <class T>
void read(LiteralReader& in, T& value) {
  using Kind = LiteralReader::Kind;
  Kind kind = in.kind();
  if constexpr (std::is_arithmetic_v<T>) {
    if (std::is_same_v<T, bool> && kind == Kind::Flag) {
      value = in.flag();
    } else if (kind == Kind::Number) {
      double number = in.number();
      value = fitted<T>(number);
      if (double(value) != number) in.complain("a number that fits");
    } else {
      in.refuse("a number");
    }
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (kind == Kind::Text) {
      value = in.text();
    } else if (kind == Kind::Number) {
      value = numberText(in.number());
    } else {
      in.refuse("a text");
    }
  } else if (kind != Kind::Table) {
    in.refuse("a table");
  } else if constexpr (detail::isList<T>) {
    value.clear();
    detail::readList(in, &value, detail::elementReader<T>);
  } else if constexpr (detail::isMap<T>) {
    value.clear();
    LiteralReader::Entry entry;
    for (in.enter(); in.next(entry);) {
      if constexpr (std::is_same_v<typename T::key_type, std::string>) {
        read(in, value[entry.named ? std::string(entry.name) : numberText(entry.number)]);
      } else if (entry.named) {
        in.refuse("a number as key");
      } else {
        read(in, value[fitted<typename T::key_type>(entry.number)]);
      }
    }
  } else {
    detail::readRecord(in, &value, detail::literalRecord<T>);
  }
}

}  // namespace kite
