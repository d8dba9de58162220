#pragma once
#include "kite/config/campaign/chapter.h"

// What stands on the maps of the chapters beside the battles.
namespace kite {

struct MoXingCfg {
  std::int32_t id = 0;
  std::string path;  // look::landmark
};

struct BattleMapCfg {
  struct Place {
    float x = 0, y = 0, scale = 1, rotation = 0;
  };
  std::int32_t id = 0;                 // the chapter
  std::vector<std::int32_t> zsw_list;  // of MoXingCfg, and where each stands
  std::vector<Place> zsw_pos;

  void check(TableCheck& check) const {
    check.exists("ZhangJieCfg", id);
    check.that(zsw_list.size() == zsw_pos.size(), "not every landmark has one place");
    for (const auto model : zsw_list) check.exists("MoXingCfg", model);
    for (const auto& [x, y, scale, rotation] : zsw_pos)
      check.that(x > 0 && x < chapterMapSize.x && y > 0 && y < chapterMapSize.y && scale > 0,
                 "a landmark is off the map");
  }
};

}  // namespace kite
