#pragma once
#include <string>
#include <vector>

#include "kite/core/item_count.h"

namespace kite {

// The bosses of the corps drill.
struct JunTuanYanXiCfg {
  enum Unlock : std::int32_t { ByCorpsLevel = 1, ByBossLevel };
  std::int32_t id = 0;
  std::string name;
  std::int32_t type = 0;  // selects its rewards
  std::string picture;    // palette, motif and hero
  std::int32_t open = 0;
  std::vector<std::int32_t> open_value;  // {corps level}, or {boss, its level}
  std::string open_condition;
  std::int32_t guard = 0;   // a line-up in GuaiWuCfg, as it is at level 1
  std::int32_t guards = 0;  // how many of them defend it
};

// What a kind of boss pays at one level.
struct JTYXJiangLiCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t level = 0;
  std::vector<ItemCount> reward_show, reward_victory, reward_lose;
  std::vector<ItemCount> reward_personal_victory, reward_personal_lose;
  std::string renwuzhumubiao;  // the main objective
};

// The side objectives of a drill: escorts that must be destroyed in time.
struct JTYXJieDuanCfg {
  std::int32_t id = 0;  // boss * 100000 + level * 100 + stage
  std::string name, jieduanmubiao;
  std::int32_t monsterid = 0;  // in HunterCfg
  std::int32_t lineUp = 0;     // of each escort, in GuaiWuCfg
  std::int32_t summon_num = 0;
  std::vector<std::int32_t> lose_effect;  // {property or line-up, amount for each escort left}
};

}  // namespace kite
