/*
 * Turns a StoredTable into text and back, and supplies the number and text writers that the
 * header's templates share. Writing recurses through the table and appends to one string; reading
 * takes values from a LiteralReader in the same nesting, and the result counts only if the reader
 * reaches the end without failure. ExactStoring decides how finite numbers look, and how
 * storedText keeps double quotes.
 */
#include "kite/data/serialize.h"

#include <algorithm>
#include <charconv>

#include "kite/data/exact_storing.h"

namespace kite {
namespace {

void write(std::string& out, const StoredTable& table) {
  out += '{';
  for (const auto& [key, value] : table.entries) {
    const auto* name = std::get_if<std::string>(&key);
    // Drops the text key "class" at every depth, since nested tables come through here too.
    if (name && *name == "class") continue;
    out += '[';
    if (name) {
      out += '"' + *name + '"';
    } else {
      detail::writeNumber(out, std::get<double>(key));
    }
    out += "] = ";
    if (const auto* number = std::get_if<double>(&value)) {
      detail::writeNumber(out, *number);
    } else if (const auto* text = std::get_if<std::string>(&value)) {
      out += '"' + *text + '"';
    } else if (const auto* nested = std::get_if<StoredTable>(&value)) {
      write(out, *nested);
    } else {
      out += "nil";
    }
    out += ',';
  }
  out += '}';
}

StoredValue readValue(LiteralReader& in) {
  using Kind = LiteralReader::Kind;
  if (in.kind() == Kind::Number) return in.number();
  if (in.kind() == Kind::Text) return std::string(in.text());
  StoredTable table;
  std::map<StoredKey, std::size_t> places;
  LiteralReader::Entry entry;
  for (in.enter(); in.next(entry);) {
    StoredKey key = entry.named ? StoredKey(std::string(entry.name)) : StoredKey(entry.number);
    // A repeated key keeps its first place but takes its last value: a=1, b=2, a=3 gives a=3, b=2.
    auto [place, fresh] = places.emplace(key, table.entries.size());
    if (fresh) table.entries.push_back({key, {}});
    table.entries[place->second].value = readValue(in);
  }
  return table;
}

}  // namespace

StoredValue& StoredTable::operator[](const StoredKey& key) {
  if (const StoredValue* held = find(key)) return const_cast<StoredValue&>(*held);
  // The reference holds only until the next new key, which may move the entries.
  return entries.emplace_back(StoredEntry{key, {}}).value;
}

const StoredValue* StoredTable::find(const StoredKey& key) const {
  auto found = std::find_if(entries.begin(), entries.end(),
                            [&](const StoredEntry& entry) { return entry.key == key; });
  return found == entries.end() ? nullptr : &found->value;
}

std::string sz_T2S(const StoredTable& table) {
  std::string text;
  write(text, table);
  return text;
}

std::optional<StoredTable> unsz_S2T(std::string_view text) {
  LiteralReader in(text, LiteralReader::Form::Stored);
  if (in.kind() != LiteralReader::Kind::Table) return {};
  StoredValue table = readValue(in);
  if (in.failed() || !in.atEnd()) return {};
  return std::get<StoredTable>(std::move(table));
}

void detail::writeNumber(std::string& out, double value) {
  if (!std::isfinite(value)) {
    out += "nil";
  } else if (ExactStoring::isOn()) {
    char digits[32];
    // Below 1e18 the cast to int64 can't overflow. Whole numbers take it because the shortest form
    // of a double may have an exponent: 100000 would become 1e+05.
    const bool isWhole = std::abs(value) < 1e18 && value == std::floor(value);
    out.append(digits, isWhole ? std::to_chars(digits, std::end(digits), std::int64_t(value)).ptr
                               : std::to_chars(digits, std::end(digits), value).ptr);
  } else {
    out += numberText(value);
  }
}

void detail::writeHarmless(std::string& out, std::string_view text) {
  if (ExactStoring::isOn() && text.find('"') != text.npos) {
    // The count of bytes tells where the text ends, so quotes can stay: say "hi" becomes #8:say
    // "hi", or "say 'hi'" without exact storing.
    out += '#' + std::to_string(text.size()) + ':';
    out += text;
    return;
  }
  out += '"';
  for (char c : text) out += c == '"' ? '\'' : c;
  out += '"';
}

}  // namespace kite
