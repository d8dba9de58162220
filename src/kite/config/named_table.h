#pragma once
#include <functional>
#include <map>
#include <optional>

#include "kite/config/table.h"

namespace kite {

// For a table that is only a set, {["word"] = true}: its keys, if replaceConfig() has replaced it.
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

// One of many tables that have the same columns, such as the levels of each building type.
template <class Row>
Table<Row> namedTable(std::string_view name) {
  struct Named {
    detail::RowType type = detail::rowType<Row>;
    detail::TableRows rows{type};
  };
  // Like every table they last until the program ends.
  static auto& tables = *new std::map<std::string, Named, std::less<>>;
  auto found = tables.find(name);
  if (found == tables.end()) {
    found = tables.try_emplace(std::string(name)).first;
    found->second.type.name = found->first;
  }
  found->second.rows.refresh();
  return Table<Row>(found->second.rows);
}

}  // namespace kite
