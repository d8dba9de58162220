#include "kite/kit/names.h"

#include <limits>
#include <map>

namespace kite {

static std::multimap<NameOrder, NameTable::Find>& nameTables() {
  static std::multimap<NameOrder, NameTable::Find> tables;
  return tables;
}

NameTable::NameTable(NameOrder order, Find find) { nameTables().emplace(order, std::move(find)); }

static std::string searchName(NameOrder from, std::int64_t id, NameColumn column) {
  if (id <= 0 || id > std::numeric_limits<std::int32_t>::max()) return {};
  for (auto table = nameTables().lower_bound(from); table != nameTables().end(); ++table) {
    if (auto name = table->second(std::int32_t(id), column); !name.empty()) return name;
  }
  return {};
}

std::string nameOf(std::int64_t id, NameColumn column) {
  return searchName(NameOrder::ServerTexts, id, column);
}

std::string nameOf(std::int64_t id, std::string sentName) {
  auto name = nameOf(id);
  return name.empty() ? sentName : name;
}

std::string fightNameOf(std::int64_t id) {
  return searchName(NameOrder::Battles, id, NameColumn::Name);
}

}  // namespace kite
