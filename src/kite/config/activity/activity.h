#pragma once
#include <map>

#include "kite/config/table_check.h"

namespace kite {

// The window that lists an activity.
enum ActType : std::int32_t {
  ActOperating = 0,
  ActOwnWindow = 1,
  ActCore = 2,
  ActWelfare = 3,
  ActLimitedGift = 4,
  ActMerge = 5,
  ActPlayerBack = 6,
  ActOpenServer = 8,
  ActWeaponConver = 10,
};

// What every activity has. Lists and numbered columns go by grade. Where the three texts are left
// out, their keys are act<id>_name, act<id>_desc and act<id>_rules.
struct ActivityCommonCfg {
  std::int32_t id = 0;
  std::int32_t actType = ActOperating;
  std::int32_t paixu = 0;  // order in its menu
  std::string icon;        // the banner's palette, motif and hero: "royal fireworks chest"
  std::int32_t is_hot = 0;
  std::vector<std::string> name, namedesc, actTips, dangCiTips;
  std::vector<std::int64_t> onecost, tencost;         // gold for one draw and for ten
  std::vector<std::int32_t> daojutan;                 // prizes that get a celebration
  std::vector<std::vector<std::int32_t>> itemEffect;  // prizes that glow in a result
  std::vector<std::int32_t> lbtubiao;                 // parts that the activity collects
  std::int64_t wuziban = 0;                           // the least score that is ranked
  std::int64_t mrshuliang = 0;                        // draws a day

  void check(TableCheck& check) const {
    check.that(!icon.empty(), "it has no banner");
    for (auto item : daojutan) check.exists("DaoJbiaoCfg", item);
  }
};

}  // namespace kite
