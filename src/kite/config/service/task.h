#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

namespace TaskType {
enum : std::int32_t { Uncounted = 0, Build, Commander, Resource, Active, Search, Military };
}

// A task. The table is a folder: each feature adds its tasks in a file of its own.
struct RenWuCfg {
  std::int32_t id = 0;
  std::int32_t task_type = TaskType::Uncounted;
  std::int32_t paixu = 0;         // place in the main chain
  std::int32_t zhixianpaixu = 0;  // above 0: it is a branch task, and this is its place
  std::int32_t zhujue_lv = 0;     // the player's level from which it is open
  std::int32_t huoyue_style = 0;  // the group of a daily task

  // The text `name` has a place for `about`, if that is given, and then one for the target.
  std::string name, about;
  std::string icon;  // "picture", or "picture|badge"
  std::string deed;  // what is counted
  std::int32_t subject = 0;
  std::int64_t target_value = 1;
  std::vector<ItemCount> award;

  std::int32_t go_type = 0;  // where its button leads: see gotoHandler()
  std::string model, note;

  void check(TableCheck& check) const;
};

// The reward for all daily tasks of a group.
struct RWhuoyueCfg {
  std::int32_t id = 0;
  std::string name;
  std::vector<ItemCount> award;
};

// The chapters for new players, and their tasks.
struct XinShouZhangjieCfg {
  std::int32_t id = 0;
  std::string name, text, icon;
  std::vector<ItemCount> award;
};
struct XinShouZhangjieRenwuCfg {
  std::int32_t id = 0;
  std::int32_t chapter = 0;
  std::int32_t renwu = 0;  // the task whose goal and way it shares
  std::vector<ItemCount> award;

  void check(TableCheck& check) const {
    check.exists("XinShouZhangjieCfg", chapter);
    check.exists("RenWuCfg", renwu);
  }
};

// A chest for the military tasks of a week. Later rewards replace the first from their server day
// and level on.
struct weekjiangliCfg {
  std::int32_t id = 0;
  std::int32_t week = 0;  // tasks that open it
  std::int32_t open_day = 0, level = 0, open_day1 = 0, level1 = 0;
  std::vector<ItemCount> jiangli, jiangli1, jiangli2;
};

// A chest for so much merit in one day.
struct meirijungongCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> jiangli;
};

}  // namespace kite
