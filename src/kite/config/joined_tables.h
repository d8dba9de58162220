#pragma once
#include <string_view>

namespace kite {

// A table that adds columns to the rows of another one, id by id. Code reads both as one struct,
// of which this name is an alias. Each has a file of its own and can be replaced under its own
// name.
struct JoinedTable {
  std::string_view name, into;
};
inline constexpr JoinedTable joinedTables[] = {
    {"BGCshengchanCfg", "WuQiCfg"}, {"TZBshengchanCfg", "WuQiCfg"},
    {"ZSJshengchanCfg", "WuQiCfg"}, {"DDGCshengchanCfg", "WuQiCfg"},
    {"XiuLiCfg", "WuQiCfg"},        {"DanYaoShengChanCfg", "DanYaoCfg"},
};

}  // namespace kite
