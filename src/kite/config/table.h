#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <vector>

#include "kite/data/literal.h"

// Configuration tables: plain structs, named like their files in res/config, with a field for each
// column that is read. The key of a row is its `id`, a number or a text.
//
//   if (const ItemCfg* row = config<ItemCfg>().find(20000001)) show(row->quality);
namespace kite {

namespace detail {

struct RowId {
  std::int64_t number = 0;
  std::string_view text = {};

  RowId(std::integral auto id) : number(id) {}
  RowId(const std::convertible_to<std::string_view> auto& id) : text(id) {}
  std::string shown() const { return text.empty() ? std::to_string(number) : std::string(text); }
  auto operator<=>(const RowId&) const = default;
};
struct IdType {
  bool (*set)(void* id, const LiteralReader::Entry& key);
  RowId (*get)(const void* id);
};
template <class Id>
constexpr IdType idType = {
    [](void* id, const LiteralReader::Entry& key) {
      Id& field = *static_cast<Id*>(id);
      if constexpr (std::is_same_v<Id, std::string>) {
        field = key.named ? std::string(key.name) : numberText(key.number);
        return true;
      } else {
        field = fitted<Id>(key.number);
        return !key.named && double(field) == key.number;
      }
    },
    [](const void* id) { return RowId(*static_cast<const Id*>(id)); },
};

// All that is compiled for each table. There are hundreds of them.
struct RowType {
  std::string_view name;
  LiteralRecord record;
  IdType id;
  void* (*make)();
  void (*end)(void* row);
};
template <class Row>
constexpr RowType rowType = {typeName<Row>(), literalRecord<Row>, idType<decltype(Row::id)>,
                             []() -> void* { return new Row(); },
                             [](void* row) { delete static_cast<Row*>(row); }};

// The rows of one table, whatever their type. Rows that the server has replaced stay in memory, so
// screens that still show one keep working.
class TableRows {
 public:
  struct Row {
    RowId id;
    void* row;
  };
  explicit TableRows(const RowType& type) : _type(type) {}

  void refresh();  // reads the table if its text is another than before
  const void* find(const RowId& id) const;
  const std::vector<Row>& rows() const { return _rows; }
  std::uint32_t version() const { return _version; }
  const std::vector<std::string>& problems() const { return _problems; }

 private:
  void load();

  const RowType& _type;
  std::vector<Row> _rows;
  std::vector<std::vector<Row>> _former;
  std::vector<std::string> _problems;
  std::uint32_t _version = 0;
  std::uint32_t _seen = 0;    // changes of all tables when this one was last compared
  std::uint32_t _source = 0;  // the change that brought these rows
  std::uint32_t _resources = 0;
};

}  // namespace detail

// The rows of a table, in the order of their ids.
template <class Row>
class Table {
 public:
  explicit Table(const detail::TableRows& rows) : _rows(&rows) {}

  const Row* find(const decltype(Row::id)& id) const {
    return static_cast<const Row*>(_rows->find(id));
  }
  struct Iterator {
    const detail::TableRows::Row* at;
    const Row& operator*() const { return *static_cast<const Row*>(at->row); }
    Iterator& operator++() { return ++at, *this; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {_rows->rows().data()}; }
  Iterator end() const { return {_rows->rows().data() + size()}; }
  std::size_t size() const { return _rows->rows().size(); }
  // The row with the highest id; none in an empty table.
  const Row* last() const {
    return size() == 0 ? nullptr : static_cast<const Row*>(_rows->rows().back().row);
  }

  // Grows when other rows take the place of the former ones.
  std::uint32_t version() const { return _rows->version(); }
  // What could not be read: file, row and column. They are logged as well.
  const std::vector<std::string>& problems() const { return _rows->problems(); }

 private:
  const detail::TableRows* _rows;
};

namespace detail {
template <class Row>
inline TableRows* table = nullptr;  // never destroyed, so it can be read until the program ends
}

// Read when first asked for. A missing table is empty, with one log line.
template <class Row>
Table<Row> config() {
  if (!detail::table<Row>) detail::table<Row> = new detail::TableRows(detail::rowType<Row>);
  detail::table<Row>->refresh();
  return Table<Row>(*detail::table<Row>);
}

// Puts rows that came from elsewhere in place of a table's own, from the next config<...>() on.
// False, with a log line, when the text is no table; the former rows then stay.
bool replaceConfig(const std::string& name, std::string text);

}  // namespace kite
