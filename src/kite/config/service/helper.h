#pragma once
#include <cstdint>
#include <string>

#include "kite/config/table_check.h"

// What the assistant knows about things that are short.
namespace kite {

// Which of its topics helps with an item; DengJiBuZuCfg the same for anything that has a name.
struct DaoJuBuZuCfg {
  std::int32_t id = 0;
  std::int32_t caozuo_id = 0;  // 0: there is no help

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", id); }
};
struct DengJiBuZuCfg {
  std::string id;
  std::int32_t caozuo_id = 0;
};

// An advice: something to do, and perhaps the window where it is done.
struct newxiaozhushouCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;   // topic
  std::string name, text;  // text keys
  std::string icon;
  std::int32_t module = 0;    // 0: nowhere to go
  std::int32_t index = 0;     // tab
  std::int32_t building = 0;  // type that has to stand
  std::int32_t level = 0;     // of the player
};

}  // namespace kite
