#pragma once
#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// The settings of the army war, in row 1.
struct QJZCcommonCfg {
  struct Flowers {
    std::int32_t cost = 0;  // in gold; of the free ones, how many there are for each match
    std::int64_t count = 0;
  };
  std::int32_t id = 0;
  std::int32_t worldZhaomuCd = 0;  // seconds between two recruitments in the world chat
  std::string worldZhaomuWord;     // text key: what such a post says by itself
  Flowers freexianhua;
  std::vector<Flowers> xianhuaJinbi;  // for each further bet on a match
  std::int32_t xianhualv = 1;         // the level needed to bet

  void check(TableCheck& check) const {
    check.that(!xianhuaJinbi.empty() && freexianhua.cost > 0, "nobody can bet");
  }
};

// What the army war pays.
struct QJZCpaimingCfg {
  // Segments 1 to 3 by final rank; being in the finals; taking part; the selection battles by rank.
  enum Type : std::int32_t { Finalists = 4, Participation, Selection };
  std::int32_t id = 0;
  std::int32_t openday = 1;  // the first day of the servers on which it counts
  std::int32_t type = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
  std::string title;  // text key

  void check(TableCheck& check) const {
    check.that(type >= 1 && type <= Selection, "no window shows it");
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

// Goods for tournament points. The keys of all such shops differ.
struct QJZCshopCfg {
  std::int32_t id = 0;
  std::int32_t biaoqian = 1;  // its tab
  ItemCount item;
  std::int64_t price = 0;
  std::int32_t limit = 0;  // purchases in one army war

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", item.id); }
};

}  // namespace kite
