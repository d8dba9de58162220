#pragma once
#include "kite/config/table.h"

namespace kite {

// What must hold for the rows of a table stands beside their columns, and a test asks it of every
// row in res/config:
//
//   struct RefitCfg {
//     std::int32_t id = 0, item = 0, divisor = 1;
//     void check(TableCheck& check) const {
//       check.exists("ItemCfg", item);
//       check.that(divisor > 0, "divisor is not above 0");
//     }
//   };
class TableCheck {
 public:
  // 0 and the empty text stand for no row.
  void exists(const std::string& table, std::int64_t id) {
    if (id != 0) exists(table, std::to_string(id));
  }
  void exists(const std::string& table, const std::string& id);
  void that(bool holds, std::string_view otherwise);

  template <class Row>
  void run() {
    Table<Row> table = config<Row>();
    _problems.insert(_problems.end(), table.problems().begin(), table.problems().end());
    if constexpr (requires(const Row& row) { row.check(*this); }) {
      for (const Row& row : table) {
        _row = std::string(typeName<Row>()) + ' ' + detail::RowId(row.id).shown();
        row.check(*this);
      }
    }
  }
  const std::vector<std::string>& problems() const { return _problems; }

 private:
  std::string _row;
  std::vector<std::string> _problems;
};

}  // namespace kite
