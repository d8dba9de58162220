#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/activity/task.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// What lies beyond the highest level: chains of tasks, each opening something for good.
namespace kite {

struct TupoOpenCfg {
  std::int32_t id = 0;      // Chain
  std::int32_t openlv = 0;  // breakthroughs of the player, from which on it can begin
  std::string name, text;   // text keys: the chain, what it opens
  std::string icon;
  std::int32_t hide = 0;  // 1: not listed
};

struct TupoTaskCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;        // Chain
  std::int32_t num = 0;         // its place there
  std::int32_t nexttaskid = 0;  // 0: the last one
  std::int32_t taskid = 0;      // what is to be done
  std::int32_t guideid = 0;     // of the last one: the guide that follows the chain

  void check(TableCheck& check) const {
    check.exists("TupoOpenCfg", type);
    check.exists("TupoTaskCfg", nexttaskid);
    check.exists("Act_RenWuCfg", taskid);
    check.exists("YinDaozongCfg", guideid);
  }
};

// What each breakthrough of the commander costs.
struct RenwuTupoCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost;
};

// Talents that breakthroughs open. Each is a skill as well, which tells what a level gives.
struct SilingTianfuCfg {
  std::int32_t id = 0;
  std::int32_t cengji = 1;           // layer of the tree
  std::int32_t lv_kaiqi = 0;         // the player's breakthroughs
  std::vector<ItemCount> exskillid;  // {talent, level} that come first

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    for (const auto& first : exskillid) check.exists("SilingTianfuCfg", first.id);
  }
};

// Technologies that the chain of research opens. Each is a skill as well.
struct FutureTecShowCfg {
  std::int32_t id = 0;
  std::int32_t skill_kind = 1;       // FutureKind
  std::int32_t cengji = 1;           // layer of its tree
  std::vector<ItemCount> exskillid;  // {technology, level} that come first

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    for (const auto& first : exskillid) check.exists("FutureTecShowCfg", first.id);
  }
};

// The levels that each can reach.
struct FutureTecLevelCfg {
  std::int64_t id = 0;  // skill * 1000 + lv
  std::int32_t skill = 0, lv = 0;

  void check(TableCheck& check) const {
    check.exists("FutureTecShowCfg", skill);
    check.that(id == skill * 1000LL + lv, "its id names another level");
  }
};

// One row, with the id 1.
struct TupoCommonCfg {
  std::int32_t id = 0;
  std::int64_t resettianfucost = 0;  // gold for a reset of the tree of talents
};

}  // namespace kite
