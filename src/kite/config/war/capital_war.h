#pragma once
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// What the siege of the capital pays. Titles and texts are keys.
namespace kite {

// The attackers, by the rank of their corps.
struct SDBWwinCfg {
  std::int32_t id = 0;  // the rank
  std::string titlewin, titledefeat;
  std::vector<ItemCount> jingongwin, jingongdefeat;

  void check(TableCheck& check) const {
    for (const auto* items : {&jingongwin, &jingongdefeat})
      for (const auto& item : *items) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The defenders. There is one row.
struct SDBWdefeatCfg {
  std::int32_t id = 0;
  std::string titlewin, titledefeat;
  std::vector<ItemCount> fangshouwin, fangshoudefeat;

  void check(TableCheck& check) const {
    for (const auto* items : {&fangshouwin, &fangshoudefeat})
      for (const auto& item : *items) check.exists("DaoJbiaoCfg", item.id);
  }
};

// A target for a player's score.
struct SDBWtaskCfg {
  std::int32_t id = 0;  // from 1
  std::string desc;
  std::int64_t point = 0;
  std::vector<ItemCount> reward;

  void check(TableCheck& check) const {
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

}  // namespace kite
