#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// A family of achievements: one deed, counted through a run of tiers.
struct AchieveTypeCfg {
  std::int32_t id = 0;
  std::int32_t type = 1;               // its tab; they count from 1 without gaps
  std::int32_t paixu = 0;              // its place in the tab
  std::vector<std::int32_t> relateid;  // its tiers, the lowest first
  std::string iconid;
  std::int32_t jindu = 1;  // 1: each player counts; otherwise only the first on the server earns it
  std::string tabName;     // text key; the first family of a tab labels it
  std::string renwu;       // the deed that the server counts

  bool isCounted() const { return jindu == 1; }
  void check(TableCheck& check) const {
    check.that(!relateid.empty(), "it has no tier");
    for (const auto tier : relateid) check.exists("AchieveShowCfg", tier);
  }
};

struct AchieveShowCfg {
  std::int32_t id = 0;     // family * 1000 + place
  std::int64_t jindu = 0;  // target
  std::int32_t score = 0;
  std::vector<ItemCount> award;
  std::string name, desc;  // text keys, with a place for the tier's numeral and for its target
  std::string sdkziduan;   // its id in the achievement service of the phone's store

  void check(TableCheck& check) const {
    check.exists("AchieveTypeCfg", id / 1000);
    check.that(jindu > 0, "it has no target");
    for (const auto& item : award) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The stages that the sum of achievement points passes.
struct AchieveStageCfg {
  std::int32_t id = 0;
  std::int32_t scoresum = 0;
  std::vector<ItemCount> reward;
  std::string stageicon;
  std::string btnnum;  // text key of its name

  void check(TableCheck& check) const {
    check.that(scoresum > 0 && !reward.empty(), "it needs points and a reward");
  }
};

}  // namespace kite
