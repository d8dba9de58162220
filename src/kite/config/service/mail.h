#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "kite/config/table_check.h"

namespace kite {

// The template of a system mail. All four are text keys; the last three take its arguments.
struct YouJianCfg {
  std::int32_t id = 0;
  std::string sender, heading, abstract, dec;
};

// Words that give away the selling of gold.
struct NeiRongHeFaCfg {
  std::int32_t id = 0;
  std::string content;
};

// Why a fight was lost, and where to do something about it.
struct ZhanBaoFenXiCfg {
  std::int32_t id = 0;
  std::string desc;
  std::int32_t btnNum = 0;
  std::string btnNum_1, btnNum_2, btnNum_3;
  std::string open_1, open_2, open_3;  // "module|index|building type|sub-index"

  void check(TableCheck& check) const { check.that(btnNum <= 3, "it has more than three links"); }
};

}  // namespace kite
