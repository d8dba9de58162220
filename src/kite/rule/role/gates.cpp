/*
 * Finds the level for a style and an id through one index of xianzhiCfg that all calls share; the
 * first matching row counts.
 */
#include "kite/rule/role/gates.h"

#include "kite/config/role/role.h"
#include "kite/config/table_index.h"

namespace kite {

std::int32_t gateOf(LevelGate style, std::int32_t id) {
  static TableIndex<xianzhiCfg> gates{
      {.group = [](auto& row) { return Keys(row.style, row.mubiao); }}};
  const auto& rows = gates[Keys(int(style), id)];
  return rows.empty() ? 0 : rows.front()->level;
}

}  // namespace kite
