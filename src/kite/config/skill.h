#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// Skills of the commander and of officers.
struct SkillCfg {
  std::int32_t id = 0;
  std::string name;  // text keys; the second has a place for what the first effect gives
  std::string dec;
  std::string icon;
  std::int32_t pinzhi = 1;  // quality
  // A SkillEffect or a property (ShuXingBiaoCfg), and how much of it each level gives.
  std::vector<ItemCount> xiaoguo;
};

// Effects of skills that are no property.
enum SkillEffect : std::int32_t {
  MARCH_SPEED = 38,  // both in hundredths of a percent
  FIGHT_EXPERIENCE = 57,
  INITIATIVE = 58,
};

// The levels of an officer's skill.
struct JinengShengjiCfg {
  std::int32_t id = 0;          // the skill
  std::int32_t lv = 1;          // the highest
  std::vector<ItemCount> item;  // price of the first; each takes as much more than the one before

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    for (const auto& price : item) check.exists("DaoJbiaoCfg", price.id);
  }
};

}  // namespace kite
