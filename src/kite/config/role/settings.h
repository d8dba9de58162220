#pragma once
#include <string>

#include "kite/config/table_check.h"

namespace kite {

// A security question of the safe lock.
struct YanzhengwentiCfg {
  std::int32_t id = 0;
  std::string question;  // text key
};

// A pendant's group in the portrait window. Its picture is the row of TouXiangCfg with its id.
struct GuaJianCfg {
  std::int32_t id = 0;
  std::int32_t type = 1;        // 1 common, 2 VIP, 3 official post
  std::int32_t guajian_id = 0;  // order

  void check(TableCheck& check) const { check.exists("TouXiangCfg", id); }
};

// What a building's help says in general, by the type of the building.
struct bz_jianjieCfg {
  std::int32_t id = 0;
  std::string text;  // text key
};

// What a level of a building brings.
struct bz_liebiaoCfg {
  std::int32_t id = 0;
  std::int32_t jianzhu = 0;  // type of the building
  std::int32_t hangshu = 0;  // level
  std::string text;          // text key

  void check(TableCheck& check) const { check.exists("bz_jianjieCfg", jianzhu); }
};

}  // namespace kite
