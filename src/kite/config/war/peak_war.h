#pragma once
#include <string>
#include <vector>

#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of the peak war. Each group of rewards holds from one day of the server on.
namespace kite {

// For how far a corps has come: 1 has won the war, 2 was in the final, 3 in the round before it, 4
// in the first.
struct DFDJteamrankCfg {
  std::int32_t id = 0, openday = 0, type = 0;
  std::string title;
  std::vector<ItemCount> award;
};

// For each battle: 1 won, 2 lost.
struct DFDJzhandouCfg {
  std::int32_t id = 0, openday = 0, type = 0;
  std::string title;
  std::vector<ItemCount> award;
};

// For the qualifiers: 1 the corps has qualified, 2 it has not.
struct DFDJyuxuanCfg {
  std::int32_t id = 0, openday = 0, type = 0;
  std::string title;
  std::vector<ItemCount> award;
};

// For the merit of a player.
struct DFDJgongjiCfg {
  std::int32_t id = 0, openday = 0, type = 0;
  RankBand rank;
  std::vector<ItemCount> award;
};

// A purchase of war energy, by its number in a war.
struct DFDJnengliangCfg {
  std::int32_t id = 0;
  std::int64_t cost = 0;  // gold
  std::int32_t count = 1;
};

// What the shop sells for merit points. The id is the item's.
struct DFDJshangdianCfg {
  std::int32_t id = 0;
  std::int32_t count = 1;
  std::int64_t price = 0;
  std::int32_t limit = 0;  // in one war

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", id); }
};

struct DFDJcommonCfg {
  std::int32_t id = 0;
  std::int32_t energy = 0;  // for each battle
  std::int32_t moves = 0;   // relocations of a side in a battle
};

}  // namespace kite
