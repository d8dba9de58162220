/*
 * Records each broken rule as text and goes on, and looks ids up in tables that it keeps between
 * calls.
 */
#include "kite/config/table_check.h"

#include <map>

namespace kite {
namespace {

// Any table, of which only the ids matter.
struct AnyRow {
  std::string id;
};
struct Ids {
  explicit Ids(std::string_view table) { type.name = table; }
  detail::RowType type = detail::rowType<AnyRow>;
  detail::TableRows rows{type};
};

}  // namespace

void TableCheck::exists(const std::string& table, const std::string& id) {
  static auto& tables = *new std::map<std::string, std::unique_ptr<Ids>>;
  auto& ids = tables.try_emplace(table).first->second;
  // The name handed over is the map's own key, which stays in place when the caller's string is
  // gone.
  if (!ids) ids = std::make_unique<Ids>(tables.find(table)->first);
  ids->rows.refresh();
  if (!id.empty()) that(ids->rows.find(id), table + " has no row " + id);
}

void TableCheck::that(bool holds, std::string_view otherwise) {
  if (!holds) _problems.push_back(_row + ": " + std::string(otherwise));
}

}  // namespace kite
