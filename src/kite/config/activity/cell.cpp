/*
 * Reads tables of two text forms into trees of Value and answers lookups through Cell, a bare
 * pointer into a tree. activityTable() remembers the tree for a name and calls load() again when
 * the resources or the replaced text have changed; load() gathers the texts and readFile() picks
 * the form. A lookup in an empty cell gives an empty cell, so calls can be chained without checks.
 * Trees stay in memory after they are replaced, which keeps older cells usable.
 */
#include "kite/config/activity/cell.h"

#include "engine/log.h"
#include "kite/config/named_table.h"
#include "kite/data/resources.h"

namespace kite::activity {

// One struct for all kinds: named parts go to `columns`, numbered ones to `entries`, and a table
// may have both. Fields that don't fit the kind keep their defaults, so a text reads as the number
// 0.
struct Cell::Value {
  std::string name;      // of a column
  std::int64_t key = 0;  // of a row or an entry
  bool isTable = false;
  double number = 0;
  std::string text;
  std::vector<Value> columns, entries;
};

namespace {

using Value = Cell::Value;
using Kind = LiteralReader::Kind;
constexpr auto form = LiteralReader::Form::Configuration;

// The sort is stable: of two entries with the same key the one read first stays in front, and
// operator[] finds that one.
void sortEntries(Value& table) {
  const auto before = [](const Value& a, const Value& b) { return a.key < b.key; };
  if (!std::is_sorted(table.entries.begin(), table.entries.end(), before))
    std::stable_sort(table.entries.begin(), table.entries.end(), before);
}

void readValue(LiteralReader& in, Value& value) {
  switch (in.kind()) {
    case Kind::Number:
      value.number = in.number();
      return;
    case Kind::Text:
      value.text = in.text();
      return;
    case Kind::Flag:
      value.number = in.flag();
      return;
    case Kind::None:
      // The value stays in the tree with its defaults, so its cell is true yet reads as 0 and "".
      return in.skip();
    case Kind::Table:
      break;
  }
  value.isTable = true;
  LiteralReader::Entry entry;
  for (in.enter(); in.next(entry);) {
    // The reference holds through the recursion, which adds only to the parts of `inner`.
    Value& inner = (entry.named ? value.columns : value.entries).emplace_back();
    if (entry.named) inner.name = entry.name;
    if (!entry.named) inner.key = fitted<std::int64_t>(entry.number);
    readValue(in, inner);
  }
  sortEntries(value);
}

// A line of column names that begins with "id", then a line for each row.
bool readLines(std::string_view rest, Value& table) {
  std::vector<std::string_view> names;
  while (!rest.empty()) {
    const std::size_t end = std::min(rest.find('\n'), rest.size());
    LiteralReader in(rest.substr(0, end), form);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (in.atEnd()) continue;
    if (names.empty()) {
      for (std::string_view name; !(name = in.name()).empty();) names.push_back(name);
      continue;
    }
    Value& row = table.entries.emplace_back();
    row.isTable = true;
    for (const auto name : names) {
      // A "-" leaves the column out of the row, so its cell is empty and series() ends there.
      if (in.kind() == Kind::None && in.take("-")) continue;
      readValue(in, row.columns.emplace_back(Value{.name = std::string(name)}));
    }
    if (in.failed() || !in.atEnd()) return false;
    // The id becomes the key by which operator[] finds the row; without one it is 0.
    row.key = Cell(&row)["id"].number();
  }
  return true;
}

bool readFile(std::string_view text, Value& table) {
  LiteralReader in(text, form);
  // The whole text is handed on, since the header must still yield "id" as its first column.
  if (in.take("id")) return readLines(text, table);
  // Takes "local NAME = {...} return NAME" as well as "return {...}" and the bare table.
  if (in.take("local")) in.name(), in.take("=");
  in.take("return");
  readValue(in, table);
  if (in.take("return")) in.name();
  return in.atEnd() && !in.failed();
}

const Value* load(const std::string& name) {
  std::vector<TextFile> files;
  // A replaced text keeps the files from being looked for, even when it is empty.
  if (const auto replaced = replacedText(name); replaced.change != 0)
    files.push_back({name, std::string(replaced.text)});
  if (files.empty()) files = textFiles("config/activity/" + name);
  if (files.empty()) files = textFiles("config/" + name);
  if (files.empty()) return nullptr;
  // Tables stay when others take their place, since a page may still hold a cell of theirs.
  static auto& everRead = *new std::deque<Value>;
  // A deque leaves its elements in place when it grows at the end, and cells point to them.
  // Several files fill this one table.
  Value& table = everRead.emplace_back(Value{.isTable = true});
  for (const auto& file : files) {
    if (readFile(file.text, table)) continue;
    engine::logLine(file.name + " is not well formed");
    return nullptr;
  }
  // Needed once more after the last file: readLines() doesn't sort, and the keys of several files
  // may interleave.
  sortEntries(table);
  return &table;
}

}  // namespace

Cell Cell::operator[](std::string_view column) const {
  if (!_value) return {};
  for (const Value& value : _value->columns)
    if (value.name == column) return Cell(&value);
  return {};
}

Cell Cell::operator[](std::int64_t key) const {
  if (!_value) return {};
  for (const Value& value : _value->entries)
    if (value.key == key) return Cell(&value);
  return {};
}

Cell Cell::at(std::string_view prefix, std::int64_t n) const {
  return (*this)[std::string(prefix) + std::to_string(n)];
}

Cell Cell::step(std::int64_t n) const {
  // A single value serves as every step.
  if (!isList()) return *this;
  if (size() == 0) return {};
  // Goes by place, not by key: of three entries, 0 gives the first and 5 the third.
  return Cell(&_value->entries[std::size_t(std::clamp<std::int64_t>(n, 1, size()) - 1)]);
}

std::int64_t Cell::key() const { return _value ? _value->key : 0; }
bool Cell::isList() const { return _value && _value->isTable; }
std::int64_t Cell::number() const { return fitted<std::int64_t>(real()); }
double Cell::real() const { return _value ? _value->number : 0; }
std::int64_t Cell::size() const { return _value ? std::ssize(_value->entries) : 0; }

const std::string& Cell::text() const {
  static const std::string none;
  return _value ? _value->text : none;
}

std::vector<Cell> Cell::entries() const {
  std::vector<Cell> cells;
  if (!_value) return cells;
  for (const Value& value : _value->entries) cells.emplace_back(&value);
  return cells;
}

std::vector<std::int64_t> Cell::numbers() const {
  // A lone 5 reads as {5}, so a table may leave out the braces.
  if (_value && !isList()) return {number()};
  std::vector<std::int64_t> all;
  for (Cell entry : entries()) all.push_back(entry.number());
  return all;
}

std::vector<Prize> Cell::prizes() const {
  const auto prizeOf = [](Cell entry) {
    // The weight is 1 only where it is left out; a written 0 stays 0.
    return Prize{
        {entry[1].id(), entry[2].number()}, entry[3] ? entry[3].number() : 1, entry[4].number()};
  };
  // The first entry tells the forms apart: {101, 5} is one prize, {{101, 5}, {102, 1}} are two.
  if (size() > 0 && !(*this)[1].isList()) return {prizeOf(*this)};
  std::vector<Prize> all;
  for (Cell entry : entries()) all.push_back(prizeOf(entry));
  return all;
}

std::vector<ItemCount> Cell::items() const {
  std::vector<ItemCount> all;
  for (const Prize& prize : prizes()) all.push_back(prize.item);
  return all;
}

std::vector<Cell> Cell::series(std::string_view name) const {
  std::vector<Cell> cells;
  while (const Cell next = at(name, std::ssize(cells) + 1)) cells.push_back(next);
  return cells.empty() ? (*this)[name].entries() : cells;
}

Cell activityTable(std::string_view name) {
  struct Read {
    std::uint32_t resources = 0, change = 0;
    const Value* table = nullptr;
  };
  static auto& tables = *new std::map<std::string, Read, std::less<>>;
  // Checked before the name becomes a key of the map or part of a path.
  if (!isTableName(name)) return {};
  auto found = tables.find(name);
  if (found == tables.end()) found = tables.emplace(name, Read()).first;
  Read& read = found->second;
  const auto change = replacedText(name).change;
  // A failed load is remembered as an empty table too, and is tried again only when one of these
  // numbers changes.
  if (read.resources != resourcesVersion() || read.change != change)
    read = {resourcesVersion(), change, load(found->first)};
  return Cell(read.table);
}

bool isTableName(std::string_view name) {
  // std::isalnum needs the value of an unsigned char, and the bound keeps out letters that a
  // locale may add beyond ASCII.
  const auto fits = [](unsigned char c) { return (c < 128 && std::isalnum(c)) || c == '_'; };
  return !name.empty() && std::all_of(name.begin(), name.end(), fits);
}

}  // namespace kite::activity
