#pragma once
#include <map>

#include "kite/config/table.h"

namespace kite {

bool isReplaced(std::string_view name);  // by replaceConfig()

// For many tables of one form whose own rows are computed: the row that has come from elsewhere
// under that table's name, if there is one.
template <class Row>
const Row* replacedRow(std::string_view name, const decltype(Row::id)& id) {
  if (!isReplaced(name)) return nullptr;
  struct Named {
    detail::RowType type = detail::rowType<Row>;
    detail::TableRows rows{type};
  };
  static auto& tables = *new std::map<std::string, Named>;  // as all tables, they never end
  auto& [key, table] = *tables.try_emplace(std::string(name)).first;
  table.type.name = key;
  table.rows.refresh();
  return Table<Row>(table.rows).find(id);
}

}  // namespace kite
