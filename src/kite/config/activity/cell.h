#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "kite/core/item_count.h"

namespace kite::activity {

// An entry of a prize pool: {item, count, weight[, one more number]}.
struct Prize {
  ItemCount item;
  std::int64_t weight = 1;
  std::int64_t extra = 0;
};

// A value in an activity's table: a number, a text, a list or a row. These tables differ too much
// to have a struct each. Whatever is missing is an empty cell, which reads as 0, "" or no entries:
//
//   row["price"].number()    row["reward"].items()    row["cost"][2].number()
class Cell {
 public:
  struct Value;
  Cell() = default;
  explicit Cell(const Value* value) : _value(value) {}

  explicit operator bool() const { return _value != nullptr; }
  Cell operator[](std::string_view column) const;
  Cell operator[](std::int64_t key) const;                 // the entries of a list count from 1
  Cell at(std::string_view prefix, std::int64_t n) const;  // at("reward_", 2) is reward_2
  Cell step(std::int64_t n) const;                         // entry n; beyond the end, the last
  std::int64_t key() const;                                // its id or its place in a list
  bool isList() const;

  std::int64_t number() const;
  std::int32_t id() const { return std::int32_t(number()); }
  double real() const;
  const std::string& text() const;
  std::vector<Cell> entries() const;  // in the order of their keys
  std::int64_t size() const;
  std::vector<std::int64_t> numbers() const;
  std::vector<ItemCount> items() const;  // of {{item, count}, ...} or of a single {item, count}
  std::vector<Prize> prizes() const;
  // In a row: the columns name1, name2 and so on up to the first gap, or else the entries of the
  // column `name`.
  std::vector<Cell> series(std::string_view name) const;

 private:
  const Value* _value = nullptr;
};

// The rows of res/config/activity/NAME or res/config/NAME, in either form of table, or what the
// server has put in their place. The table is read when it is first asked for.
Cell activityTable(std::string_view name);
// Table names come from the server too, and never hold more than letters, digits and "_".
bool isTableName(std::string_view name);

}  // namespace kite::activity
