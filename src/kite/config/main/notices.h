#pragma once
#include <string>
#include <vector>

#include "kite/config/table_check.h"

namespace kite {

// A notice that the local server publishes. Its id is its version; its name stays the same.
struct NoticeCfg {
  std::int32_t id = 0;
  std::string name, title, content;  // the last two are text keys
  std::int32_t link = 0;

  void check(TableCheck& check) const { check.exists("linkconfig", link); }
};

// A jump link: the kind of action, and the parameters that this kind reads.
struct LinkParams {
  std::string module;
  std::map<std::string, std::int64_t> data;  // load data by field
  std::string team;                          // a corps id and one more field, separated by "#"
  std::int32_t sceneId = 0, npcId = 0, tarPos = 0, selectData = 0;
  std::int32_t guideId = 0, step = 1;
  std::int32_t sId = 0;
};
struct linkconfig {
  std::int32_t id = 0;
  std::string func;
  LinkParams params;
};

// A tier of the bars in the offline report.
struct LixianCfg {
  struct Area {
    std::int64_t low = 0, high = 0;
  };
  std::int32_t id = 0;
  Area area;
  std::int32_t xuhao = 0;  // modulo 1000: the tier
};

}  // namespace kite
