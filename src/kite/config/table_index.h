#pragma once
#include <array>
#include <functional>
#include <map>

#include "kite/config/table.h"
#include "kite/core/order.h"

namespace kite {

// Up to four numbers that rows are grouped or ordered by, the first counting most.
struct Keys {
  std::array<std::int64_t, 4> of;
  Keys(std::int64_t a = 0, std::int64_t b = 0, std::int64_t c = 0, std::int64_t d = 0)
      : of{a, b, c, d} {}
  auto operator<=>(const Keys&) const = default;
};

// The rows of a table in groups, each sorted; made anew when other rows take their place.
//
//   TableIndex<SkillCfg> byType{{.group = &SkillCfg::type, .only = &SkillCfg::shown}};
//   for (const SkillCfg* row : byType[3]) ...
template <class Row>
class TableIndex {
 public:
  using Rows = std::vector<const Row*>;
  struct Settings {
    std::function<Keys(const Row&)> group = {};  // none: all rows are group 0
    std::function<Keys(const Row&)> order = {};  // equal ones, or none: by id
    std::function<bool(const Row&)> only = {};
  };
  TableIndex(Settings settings) : _settings(std::move(settings)) {}

  const Rows& operator[](const Keys& group) {
    static const Rows none;
    auto found = groups().find(group);
    return found == _groups.end() ? none : found->second;
  }
  const std::map<Keys, Rows>& groups() {
    Table<Row> table = config<Row>();
    if (std::exchange(_version, table.version()) != table.version()) build(table);
    return _groups;
  }

 private:
  void build(Table<Row> table) {
    _groups.clear();
    for (const Row& row : table)
      if (!_settings.only || _settings.only(row))
        _groups[_settings.group ? _settings.group(row) : Keys()].push_back(&row);
    if (!_settings.order) return;
    for (auto& [group, rows] : _groups) {
      const Rows byId = std::exchange(rows, {});
      const auto before = [&](std::size_t a, std::size_t b) {
        return _settings.order(*byId[a]) < _settings.order(*byId[b]);
      };
      for (std::size_t place : stableOrder(byId.size(), before)) rows.push_back(byId[place]);
    }
  }

  Settings _settings;
  std::uint32_t _version = 0;
  std::map<Keys, Rows> _groups;
};

}  // namespace kite
