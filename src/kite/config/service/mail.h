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
  std::int32_t bulletin = 0;  // 1: who is in the game reads its abstract at once, in any window
};

// Texts that the server names by id, as text keys by language: the columns name_0, name_1 and so
// on.
struct ServerdescCfg {
  std::int32_t id = 0;
  std::string name_0;
  std::map<std::int32_t, std::string> name;
};
struct ServercontentCfg {
  std::int32_t id = 0;
  std::string name_0;
  std::map<std::int32_t, std::string> name;
};
struct PZdescCfg {
  std::int32_t id = 0;
  std::string name_0;
  std::map<std::int32_t, std::string> name;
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
  std::string btnNum_1, btnNum_2, btnNum_3;  // text keys
  std::string open_1, open_2, open_3;        // "module|index|building type|sub-index"

  void check(TableCheck& check) const { check.that(btnNum <= 3, "it has more than three links"); }
};

}  // namespace kite
