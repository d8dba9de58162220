#pragma once
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// A guide: its steps, each an operation of YinDaoxiCfg.
struct YinDaozongCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> operate_ids;
  std::int32_t loop = 0;         // not 0: it never counts as complete
  std::int32_t next = 0;         // the guide that follows it
  std::vector<ItemCount> award;  // a role gets one such reward

  void check(TableCheck& check) const {
    for (const auto operation : operate_ids) check.exists("YinDaoxiCfg", operation);
    check.exists("YinDaozongCfg", next);
  }
};

// One step of a guide: a line of text and, if it names a node, the thing to tap.
struct YinDaoxiCfg {
  std::int32_t id = 0;
  std::int32_t renwu = 0;      // on a guide's first step, 0 makes the guide a forced one
  std::string text;            // text key
  std::string module;          // the window that it belongs to; empty: any
  std::string node;            // the name of the node to tap in that window
  std::int32_t reach = 0;      // the formation shows whom units of this kind can hit
  std::int32_t patience = 10;  // seconds until the node can be tapped, at most
  // Where a player who left during this step goes on; 0: the same guide. The second wins if the
  // condition that belongs to its id holds for the parameter.
  std::int32_t diaoxian = 0, diaoxian2 = 0, diaoxian2_param = 0;

  void check(TableCheck& check) const {
    check.that(node.empty() || !module.empty(), "a node needs its module");
    check.exists("YinDaozongCfg", diaoxian);
    check.exists("YinDaozongCfg", diaoxian2);
  }
};

// Which guide follows on what.
struct YinDaogongnengCfg {
  enum Function : std::int32_t { BattlePassed = 3 };
  struct Pair {
    std::int32_t key = 0, guide = 0;
  };
  std::int32_t id = 0;  // the function
  std::vector<Pair> gongneng;
};

}  // namespace kite
