#pragma once
#include <optional>
#include <variant>

#include "kite/data/literal.h"

// Records kept as text between runs, in the form that phones already hold. Plain structs, lists and
// maps go through storedText and readStored; tables of unknown fields through sz_T2S and unsz_S2T.
namespace kite {

struct StoredEntry;
using StoredKey = std::variant<double, std::string>;

// Entries in the order in which their keys were first set.
struct StoredTable {
  std::vector<StoredEntry> entries;

  struct StoredValue& operator[](const StoredKey& key);
  const StoredValue* find(const StoredKey& key) const;
};

// Anything but a number, a text or a table is stored as nil and vanishes.
struct StoredValue : std::variant<std::monostate, double, std::string, StoredTable> {
  using variant::variant;
};
struct StoredEntry {
  StoredKey key;
  StoredValue value;
};

// Writes every text as it is. One that holds a double quote makes the whole record unreadable.
std::string sz_T2S(const StoredTable& table);
// Nothing when the text is not well formed to its last byte.
std::optional<StoredTable> unsz_S2T(std::string_view text);

namespace detail {

void writeNumber(std::string& out, double value);
void writeHarmless(std::string& out, std::string_view text);  // with ' in place of "

template <class T>
void writeStored(std::string& out, const T& value) {
  auto entry = [&](const auto& key, const auto& held) {
    out += '[';
    writeStored(out, key);
    out += "] = ";
    writeStored(out, held);
    out += ',';
  };
  if constexpr (std::is_arithmetic_v<T>) {
    writeNumber(out, double(value));
  } else if constexpr (std::is_convertible_v<T, std::string_view>) {
    writeHarmless(out, value);
  } else {
    out += '{';
    if constexpr (isList<T>) {
      for (std::size_t i = 0; i < value.size(); ++i) entry(i + 1, value[i]);
    } else if constexpr (isMap<T>) {
      for (const auto& [key, held] : value) entry(key, held);
    } else {
      forEachField(value, entry);
    }
    out += '}';
  }
}

}  // namespace detail

// The text to store for a record; safe with whatever players type.
template <class T>
std::string storedText(const T& record) {
  std::string text;
  detail::writeStored(text, record);
  return text;
}

// False, and the record as new, when nothing readable is stored.
template <class T>
bool readStored(std::string_view text, T& record) {
  LiteralReader in(text, LiteralReader::Form::Stored);
  record = {};
  if (in.kind() == LiteralReader::Kind::Table) {
    read(in, record);
    if (in.atEnd() && !in.failed()) return true;
    record = {};
  }
  return false;
}

}  // namespace kite
