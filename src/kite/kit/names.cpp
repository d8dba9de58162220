/*
 * Keeps a registry of name tables and asks them in NameOrder until one gives a name that isn't
 * empty. Constructing a NameTable registers its search function.
 */
#include "kite/kit/names.h"

#include <limits>
#include <map>

#include "kite/rule/world/world_util.h"

namespace kite {

static std::multimap<NameOrder, NameTable::Find>& nameTables() {
  // Created at first use, so tables constructed during static initialization in other files find
  // it ready.
  static std::multimap<NameOrder, NameTable::Find> tables;
  return tables;
}

NameTable::NameTable(NameOrder order, Find find) { nameTables().emplace(order, std::move(find)); }

static std::string searchName(NameOrder from, std::int64_t id, NameColumn column) {
  // Checked before the id is narrowed to 32 bits, where a larger one could match a wrong row.
  if (id <= 0 || id > std::numeric_limits<std::int32_t>::max()) return {};
  // Starting at ServerTexts leaves out battles and arena robots.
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

std::string tileText(std::int32_t pos) {
  const auto [x, y] = WorldUtil::numToTile(pos);
  return "(" + std::to_string(x) + "," + std::to_string(y) + ")";
}

}  // namespace kite
