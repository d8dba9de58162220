#pragma once
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// Goals that activities, officer tactics and the commander's breakthroughs name by id.
struct Act_RenWuCfg {
  std::int32_t id = 0;
  std::string renwudesc;    // text key with a place for the target
  std::int64_t canshu = 1;  // target
  std::string deed;         // what the server counts (rule/deed.h), and of which subject
  std::int32_t subject = 0;
  std::int32_t style = 0;    // 1 and 2 show their progress as short numbers: 1.2M
  std::int32_t jindu = 0;    // 1: it is done or not, whatever `canshu` says
  std::int32_t junguan = 0;  // 1: it counts only while the task's officer leads the troop
  std::int32_t gomodid = 0;  // where "Go" leads: 1001 the base, 1002 the map, else a screen
  std::int32_t gotab = 0;    // a tab of that screen
  std::string icon;
  std::vector<ItemCount> reward;  // where the activity gives none of its own

  std::int64_t target() const { return jindu == 1 ? 1 : canshu; }
  void check(TableCheck& check) const {
    check.that(!renwudesc.empty() && canshu > 0, "its title or its target is missing");
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

}  // namespace kite
