#pragma once
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The expedition tower with its shop, and the trial field.
namespace kite {

// Floors.
struct YuanzhengCfg {
  std::int32_t id = 0;
  std::int32_t monster_id = 0;
  std::vector<ItemCount> reward;  // each time that it is cleared or swept
  std::vector<ItemCount> first;   // in addition, the first time

  void check(TableCheck& check) const {
    check.exists("GuaiWuCfg", monster_id);
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
    for (const auto& item : first) check.exists("DaoJbiaoCfg", item.id);
  }
};

struct YZShopCfg {
  std::int32_t id = 0;
  ItemCount item;
  std::int64_t price = 0;           // in expedition tokens
  std::int32_t limit = 0;           // purchases a day
  std::int32_t tongguan_limit = 0;  // the floor that unlocks it

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", item.id);
    check.exists("YuanzhengCfg", tongguan_limit);
    check.that(price > 0 && limit > 0, "it is free, or never for sale");
  }
};

// Stages of the trial field.
struct SLCGuanqiaCfg {
  std::int32_t id = 0;
  std::string name;                      // text key
  std::vector<std::int32_t> bosslist;    // in the order of fighting
  std::vector<ItemCount> shuxingyaoqiu;  // {attribute of the player, recommended value}
  std::int32_t repairrate = 0;           // in 1/10000
  std::vector<ItemCount> reward;         // in its box

  void check(TableCheck& check) const {
    check.that(!bosslist.empty(), "it has no boss");
    for (const auto boss : bosslist) check.exists("SLCBossCfg", boss);
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

struct SLCBossCfg {
  std::int32_t id = 0;
  std::int32_t monster_id = 0;
  std::string name, wenan, bosstezheng;  // text keys: name, description, trait
  std::int32_t touxiang = 0;             // look::officerPortrait
  std::vector<ItemCount> jiangli;        // for destroying it

  void check(TableCheck& check) const {
    check.exists("GuaiWuCfg", monster_id);
    for (const auto& item : jiangli) check.exists("DaoJbiaoCfg", item.id);
  }
};

}  // namespace kite
