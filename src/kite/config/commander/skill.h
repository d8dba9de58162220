#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// Skills of the commander and of officers.
struct SkillCfg {
  struct Gift {
    std::int32_t level = 0;
    std::int32_t buff = 0;
  };

  std::int32_t id = 0;
  std::string name;  // text keys; the second has a place for what the first effect gives
  std::string dec;
  std::string icon;
  std::int32_t pinzhi = 1;  // quality
  // A SkillEffect or a property (ShuXingBiaoCfg), and how much of it each level gives.
  std::vector<ItemCount> xiaoguo;
  // Further values that the effect text of an officer's skill may show, one for each level.
  std::vector<std::int32_t> fanxianshou_rate;  // in hundredths of a percent
  std::vector<ItemCount> chanchudaoju;

  // Only the commander's skills have these.
  std::int32_t type = 0;        // list: 3 skills that are used, 4 those that always work
  std::string dec_1;            // text key with a place for each effect
  std::int32_t lv_max = 1;      // the highest level
  std::int64_t time = 0;        // seconds until it can be used again
  std::vector<Gift> show_buff;  // what its use gives at each level
  std::vector<std::int32_t> wuqi_xianzhi2;  // the units that a talent or technology is limited to

  void check(TableCheck& check) const {
    for (const auto& effect : xiaoguo) check.exists("ShuXingBiaoCfg", effect.id);
    for (const auto& goods : chanchudaoju) check.exists("DaoJbiaoCfg", goods.id);
    for (const auto& gift : show_buff) check.exists("BuffCfg", gift.buff);
    check.that(show_buff.empty() || time > 0, "it can be used without end");
  }
};

// Effects of skills that are no property.
enum SkillEffect : std::int32_t {
  MARCH_SPEED = 38,  // both in hundredths of a percent
  FIGHT_EXPERIENCE = 57,
  INITIATIVE = 58,
};

// A level of an officer's skill.
struct JinengShengjiCfg {
  std::int32_t id = 0;          // skill * 100 + level
  std::int32_t jineng = 0;      // the skill
  std::int32_t pinzhi = 1;      // the quality that the officer needs for it
  std::vector<ItemCount> item;  // price of reaching it

  void check(TableCheck& check) const {
    check.exists("SkillCfg", jineng);
    check.that(id / 100 == jineng, "its key names another skill");
    if (id % 100 > 1) check.exists("JinengShengjiCfg", id - 1);
    for (const auto& price : item) check.exists("DaoJbiaoCfg", price.id);
  }
};

}  // namespace kite
