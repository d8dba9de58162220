#include <gtest/gtest.h>

#include <set>

#include "all_tables.h"
#include "kite/core/reflect.h"

namespace kite {
namespace {

TEST(AllTables, AreWellFormedAndKeepWhatTheirRowsPromise) {
  TableCheck check;
  runAll(check);
  for (const std::string& problem : check.problems()) ADD_FAILURE() << problem;
}

// Rows that take over all columns of others.
template <class Row>
struct Columns {
  using type = Row;
};
template <>
struct Columns<MiWuZhanYiCfg> {
  using type = ZhanYiCfg;
};
template <>
struct Columns<KeJiJuanXianCfg> {
  using type = JuanXianCfg;
};

// The columns that differ from a new row in no row: code reads them, and nothing comes of it.
struct EmptyColumns {
  std::set<std::string> names;

  template <class Row>
  void run() {
    using Fields = typename Columns<Row>::type;
    const auto& columns = fieldNames<Fields>;
    std::set<std::string_view> empty(columns.begin(), columns.end());
    const Fields fresh;
    withFields(fresh, [&](const auto&... plain) {
      for (const Fields& row : config<Row>())
        withFields(row, [&](const auto&... fields) {
          const auto* name = columns.data();
          ((sameFields(fields, plain) ? void() : void(empty.erase(*name)), ++name), ...);
        });
    });
    for (const auto name : empty)
      names.insert(std::string(typeName<Row>()) + "." + std::string(name));
  }
};

TEST(AllTables, FillEveryColumnThatCodeReads) {
  const std::set<std::string> left{};
  EmptyColumns empty;
  runAll(empty);
  for (const auto& name : empty.names)
    EXPECT_TRUE(left.contains(name)) << name << " is read, and no row fills it";
  for (const auto& name : left)
    EXPECT_TRUE(empty.names.contains(name)) << name << " is filled by now";
}

}  // namespace
}  // namespace kite
