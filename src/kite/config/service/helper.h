#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// What the assistant knows about things that are short.
namespace kite {

// The assistant's topic that helps with an item.
struct DaoJuBuZuCfg {
  std::int32_t id = 0;
  std::int32_t caozuo_id = 0;  // 0: there is no help

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", id); }
};

// An advice: something to do, and perhaps the window where it is done.
struct newxiaozhushouCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;   // topic
  std::string name, text;  // text keys
  std::string icon;
  std::int32_t module = 0;    // 0: nowhere to go
  std::int32_t index = 0;     // tab
  std::int32_t page = 0;      // of a window that has pages
  std::int32_t building = 0;  // type that has to stand
};

// Shortcuts in groups; group 1 lists what speeds up development.
struct JieMianTiaoZhuanCfg {
  std::int32_t id = 0;
  std::int32_t style = 0;
  std::string name, icon;
  std::int32_t go_type = 0;
  std::string model;
};

// Development points a minute for 1 a march, 2 a busy builder, 3 a busy factory; 4 is always added.
struct fazhansuduCfg {
  std::int32_t id = 0;
  double xishu = 0;
};

// A milestone of development. Later rewards replace the first from their level and server day on.
struct ActiveTaskCfg {
  std::int32_t id = 0;  // points
  std::vector<ItemCount> reward, reward_1, reward_2;
  std::int32_t level_1 = 0, openday_1 = 0, level_2 = 0, openday_2 = 0;
};

// The chores that the assistant can do at one tap, and the level from which it offers them.
struct xmsMainCfg {
  std::int32_t id = 0;
  std::string name;
};
struct xmsCommonCfg {
  std::int32_t id = 0;
  std::int32_t openLevel = 0;
};

// A way to gain power.
struct ZDLpromoteCfg {
  std::int32_t id = 0;
  std::int32_t type = 1;  // 1: listed above the troop, 2: below it
  std::string name, icon;
  std::string deed;  // what the server counts as its value
  std::int32_t subject = 0;
  double perLevel = 1;         // the value to aim at, for each level of the player
  std::int32_t jianzhuid = 0;  // the building that has to stand
  std::int32_t team = 0;       // not 0: it needs a corps
  std::string gomod;           // "module|level|index|subIndex"
  std::string piaozi;          // the tip for a player whose level is too low

  void check(TableCheck& check) const { check.exists("JianZhuCfg", jianzhuid); }
};

}  // namespace kite
