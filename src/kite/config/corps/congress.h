#pragma once
#include "kite/config/corps/corps.h"

namespace kite {

struct GuohuiCommonCfg {
  std::int32_t id = 0;
  std::int32_t GuohuiOpendayIos = 0, GuohuiOpendayAnd = 0;  // the day of the server that opens it
  std::int32_t pos = 0;                                     // the tile of the congress city
  std::int32_t guard = 0;                                   // its line-up in GuaiWuCfg
  std::int64_t guardBallots = 0;                            // for beating it
  std::int64_t dailyGems = 0;                               // the treasury's income

  void check(TableCheck& check) const { check.exists("GuaiWuCfg", guard); }
};

inline const GuohuiCommonCfg& congressRules() {
  static const GuohuiCommonCfg none;
  const auto* row = config<GuohuiCommonCfg>().find(1);
  return row ? *row : none;
}

// Text keys of the rules on each page.
struct GuohuiCommonTipsCfg {
  std::int32_t id = 0;
  std::string election, offices, rights, treasury;
};

// An office; the first one is the president's.
struct GuohuiGuanzhiCfg {
  std::int32_t id = 0;
  std::string name, icon;
  std::int64_t tax = 0;  // gems that its holder may collect each day
};

struct GuohuiRightCfg {
  enum Type : std::int32_t { ForCorps = 1, ForPlayer, Audit, ForServer };
  std::int32_t id = 0;
  std::int32_t type = ForCorps;
  std::string name, rightdesc, icon;
  std::int64_t ballots = 0;   // its price
  std::int64_t cooldown = 0;  // seconds
  std::int32_t buff = 0;
  std::int64_t gems = 0;  // the most that an audit takes

  bool needsName() const { return type == ForPlayer || type == Audit; }
  void check(TableCheck& check) const { check.exists("BuffCfg", buff); }
};

struct GuohuiDonateCfg {
  std::int32_t id = 0;
  ItemCount cost;
  std::int32_t limit = 0;              // in a day
  std::int64_t ballots = 0, gems = 0;  // for the donor, for the treasury

  void check(TableCheck& check) const { checkCorpsItems(check, {cost}); }
};

struct GuohuiShijiCfg {
  enum Type : std::int32_t { NamesOffice = 4, NamesRight = 6 };  // by the id in their last field
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::string neirong;  // text key
};

}  // namespace kite
