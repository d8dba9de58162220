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

// Single figures about the stores of the base.
struct ZiyuanshangCfg {
  static constexpr std::int32_t rateRow = 7, buffRow = 9;  // while that buff lasts, they hold more
  std::int32_t id = 0;
  std::int32_t score = 0;

  void check(TableCheck& check) const {
    if (id == buffRow) check.exists("BuffCfg", score);
  }
};

// Skills that take chips. They count once all four positions hold theirs.
struct XinPianSkillCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;              // ChipGroup
  std::vector<ItemCount> newcost;     // of each position
  std::vector<ItemCount> newshuxing;  // what each adds
  std::int32_t kaiqileixing = 0;      // Opens: what all four bring its kind of units
  std::string jihuoname, activeDesc;  // text keys of what they unlock,
  std::string iconUrl;                // and its icon

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    check.that(type == 0 || newcost.size() == 4, "it needs a price for each of four positions");
    for (const auto& chip : newcost) check.exists("DaoJbiaoCfg", chip.id);
  }
};

// The chips of which the player is told where to find more, once the last one is installed.
struct XinPianTanChuanCfg {
  std::int32_t id = 0;
  std::int32_t tanchuan = 0;

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", id); }
};

// The sections in which skills are shown: 1 general ones; 2 for kinds of units, those that open
// auras before the four counters; 3 those that are used.
struct ChipSkillListCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> list;

  void check(TableCheck& check) const {
    for (auto skill : list) check.exists("XinPianSkillCfg", skill);
  }
};

// Auras: what a unit gives the whole troop that it stands in. Each unit has one at most.
struct GuangHuanCfg {
  std::int32_t id = 0;         // kind * 10 + level; of a kind only the highest in a troop counts
  std::int32_t type = 1;       // kind of units
  std::int32_t bingzhong = 0;  // the unit, and the stock of it that activation takes
  std::int64_t shuliang = 0;
  std::int32_t shuxing = 0;  // property and value
  std::int64_t shuzhi = 0;
  std::int32_t pinzhi = 1;
  std::string name, guanghuanmiaoshu;  // text keys; the second has a place for the number
  std::string icon;

  std::int32_t kind() const { return id / 10; }
  std::int32_t lvl() const { return id % 10; }
  void check(TableCheck& check) const {
    check.exists("WuQiCfg", bingzhong);
    check.exists("WuQiTypeCfg", shuxing);
  }
};

// Modification chips have the id of their unit. Those of a kind of units follow each other.
struct GZXinPianShunXuCfg {
  std::int32_t id = 0;
  std::int32_t type = 1, order = 0;

  void check(TableCheck& check) const { check.exists("GZXinPianXiaoGuoCfg", id); }
};

struct GZXinPianXiaoGuoCfg {
  std::int32_t id = 0;
  std::int32_t qianzhiID = 0, qz_level = 0;  // the chip before it, and the level it must have
  std::int32_t zhg_level = 0;                // for a first chip: the player's level
  std::int32_t max_level = 0;
  std::vector<ItemCount> cost;  // of the first level; each takes as much more than the one before
  // By level: what it gives in all; 1 where remodeling takes no time; 1 where it costs silicon.
  std::vector<std::vector<ItemCount>> xiaoguo;
  std::vector<std::int32_t> gzspeed, ifcostgui;
  std::int64_t costgui = 0;

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", id);
    check.exists("GZXinPianXiaoGuoCfg", qianzhiID);
    check.that(std::int32_t(xiaoguo.size()) == max_level, "a level gives nothing");
    check.that(!cost.empty(), "it costs nothing");
  }
};

// Levels of command.
struct TongShuaiCfg {
  std::int32_t id = 0;
  std::int32_t daibing = 0;        // more units in each place of a formation, in all
  std::int32_t lv_zhihuiguan = 0;  // the player's level
  std::int64_t books = 0;          // its price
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
