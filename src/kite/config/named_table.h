#pragma once
#include <functional>
#include <map>
#include <optional>

#include "kite/config/table.h"

namespace kite {

bool isReplaced(std::string_view name);  // by replaceConfig()
// For a table that is only a set, {["word"] = true}: its keys, if it has been replaced.
std::optional<std::vector<std::string>> replacedKeys(std::string_view name);
std::uint32_t replacedVersion(std::string_view name);  // grows with each replacement; 0: none

// What has taken the place of a table. `change` differs for each replacement; 0: there is none.
struct ReplacedText {
  std::string_view text;
  std::uint32_t change = 0;
};
ReplacedText replacedText(std::string_view name);

// Like replaceConfig(), but the former rows also stay when a column has the wrong type or when
// `problems`, which is asked while the new rows are in place, finds any. All are logged.
bool replaceCheckedConfig(const std::string& name, std::string text,
                          const std::function<std::vector<std::string>()>& problems);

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
