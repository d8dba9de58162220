#pragma once
#include <functional>
#include <string>

#include "kite/config/table.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/role/ids.h"

// The names of robots, monsters and map objects, which the server sends only as ids. A feature
// adds its table beside its manager:
//   const NameTable pirateNames = nameTable<HaiDaoCfg>(NameOrder::MapObjects);
namespace kite {

// The order in which tables are asked. The first two name opponents of fights only.
enum class NameOrder : std::uint8_t {
  Battles,
  ArenaRobots,
  ServerTexts,
  Monsters,
  MapObjects,
  CityOffices,
  Carriers,
  DrillTargets,
  Strongholds,
};
enum class NameColumn : std::uint8_t { Name, Extended };  // `name` or `exname` of a row

struct NameTable {
  using Find = std::function<std::string(std::int32_t id, NameColumn)>;  // empty: not in this table
  NameTable(NameOrder order, Find find);
};

// For a table whose `name`, and `exname` if it has one, are texts or their keys.
template <class Row>
NameTable nameTable(NameOrder order) {
  return {order, [](std::int32_t id, [[maybe_unused]] NameColumn column) -> std::string {
            const Row* row = config<Row>().find(id);
            if (!row) return {};
            if constexpr (requires { row->exname; }) {
              if (column == NameColumn::Extended) return getLang(row->exname);
            }
            return getLang(row->name);
          }};
}

// Empty for 0, for a player and for an id that no table knows.
std::string nameOf(std::int64_t id, NameColumn column = NameColumn::Name);
// For a record that carries an id and a name: the table's name if it has one, else the one sent.
std::string nameOf(std::int64_t id, std::string sentName);
// As nameOf, but campaign battles and arena robots come first.
std::string fightNameOf(std::int64_t id);

std::string tileText(std::int32_t pos);  // "(12,34)"

}  // namespace kite
