#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// What the commander, the player's own avatar, can learn and hold. Bonuses are lists of
// {property, value}.
namespace kite {

struct BuffCfg {
  std::int32_t id = 0;
  std::int32_t fugai_type = 0;   // coverage type: of each the player has one buff at most
  std::int64_t time = 0;         // seconds
  std::int32_t show = 0;         // 1: stays listed when it has ended
  std::int32_t superweapon = 0;  // 1: listed apart
  std::vector<ItemCount> nature;

  void check(TableCheck& check) const {
    check.exists("ZengYixianshiCfg", fugai_type);
    check.that(time > 0, "it ends at once");
  }
};

// Coverage types, as the lists of buffs show them.
struct ZengYixianshiCfg {
  std::int32_t id = 0;
  std::int32_t buffSort = 0;
  std::int32_t show = 0;  // 1: listed also when the player has none
  std::string name;       // text key
  std::string icon;
};

// Skills that take chips. They count once all four positions hold theirs.
struct XinPianSkillCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;              // ChipGroup
  std::vector<ItemCount> newcost;     // of each position
  std::vector<ItemCount> newshuxing;  // what each adds
  std::int32_t kaiqileixing = 0;      // 1: opens the auras of its kind of units

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    check.that(type == 0 || newcost.size() == 4, "it needs a price for each of four positions");
    for (const auto& chip : newcost) check.exists("DaoJbiaoCfg", chip.id);
  }
};

// What a level of a skill asks for.
struct ZhuJueJiNengshengjiCfg {
  std::int64_t id = 0;             // skill * 1000 + level
  std::int32_t lv_zhihuiguan = 0;  // the player's level
  std::vector<ItemCount> item_cost;

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id / 1000);
    check.that(!item_cost.empty(), "it costs nothing");
  }
};

// Talents for kinds of units: 1 troops, 2 missiles, 3 tanks, 4 aircraft, 5 infantry, 6 logistics.
struct RoleTianfuCfg {
  std::int32_t id = 0;
  std::string name;  // text key
  std::string icon;
  std::int64_t resetcost = 0;  // gold; the first row says it for all
};

// What they give in all at a level.
struct TianFuShuXingCfg {
  std::int32_t id = 0;
  std::int32_t daibing = 0;  // more units in each place of a formation
  std::vector<ItemCount> daodanTF, tankeTF, feijiTF, shibingTF, houqinTF;
};

}  // namespace kite
