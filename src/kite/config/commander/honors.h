#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// Something that the player has to reach.
struct HonorGoal {
  std::string deed;  // empty: there is nothing to reach
  std::int64_t target = 0;
};

// Titles.
struct ChengHaoCfg {
  std::int32_t id = 0;
  std::int32_t style = 1;    // its group
  std::int32_t rank_ID = 0;  // its place in the group
  std::int32_t pinzhi = 1;
  std::string icon;
  std::int32_t jindu = 0;       // 1: the texts of its conditions show the progress
  std::int32_t world_show = 0;  // 1: it can be shown above the base
  std::vector<HonorGoal> condition;
  std::string name, style_name, desc_title, desc_get;  // text keys
  std::vector<std::string> desc;                       // of each condition

  void check(TableCheck& check) const {
    check.that(!condition.empty() && condition.size() == desc.size(), "a condition has no text");
  }
};

// Uniforms for the commander.
struct FashionPropCfg {
  std::int32_t id = 0;
  std::string name;  // text key
  std::int32_t pinzhi = 1;
  std::int32_t time = 0;  // days that one purchase lasts
  ItemCount cost;
  std::string uniform, cap;  // colors
  std::vector<ItemCount> property;

  std::int64_t seconds() const { return time * std::int64_t{86400}; }
  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", cost.id);
    check.that(time > 0, "it ends at once");
  }
};

// Name frames and chat bubbles are earned. The first of each is the plain one that everybody has.
constexpr std::int32_t plainBox = 1;

struct MingZiKuangCfg {
  std::int32_t id = 0;
  std::string name, desc_get;  // text keys
  HonorGoal condition;
  std::int32_t pinzhi = 0;  // its colors; 0: nothing is drawn
  std::string icon;
};

struct liaotianqipaoCfg {
  std::int32_t id = 0;
  std::string name, desc_get;  // text keys
  HonorGoal condition;
  std::string liaotianColor;  // of the message; empty: the normal one
  std::string path1, path2;   // bubbles are painted: the colors of its face and of its edge
  std::vector<std::string> zhuangshiPath;  // icons,
  std::vector<std::int32_t> zhuangshiPos;  // and their corners: 1 to 4, clockwise from the top left

  void check(TableCheck& check) const {
    check.that(zhuangshiPath.size() == zhuangshiPos.size(), "an ornament has no corner");
  }
};

// The prestige from which each prestige level holds.
struct ShengWangLvLCfg {
  std::int32_t id = 0;
  std::int64_t shengwang = 0;
};

}  // namespace kite
