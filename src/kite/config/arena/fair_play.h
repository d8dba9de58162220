#pragma once
#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// The settings of fair play, in row 1.
struct GPcommonCfg {
  std::int32_t id = 0;
  std::int32_t openlv = 1;
  std::int32_t tiaozhantime = 0;            // free battles a day
  std::vector<std::int64_t> buyPrices;      // the gold for each extra battle of a day
  std::vector<std::int64_t> rematchPrices;  // for each new opponent of a day; the last one repeats
  std::int32_t cooldown = 0;                // seconds after a battle
  std::int64_t winScore = 0, lossScore = 0;
  std::int64_t comboScore = 0;  // more for each win in a row, up to `longestCombo`
  std::int32_t longestCombo = 0;
  std::int64_t winMedals = 0, lossMedals = 0;
};

// What a season lends to everybody. The last row serves all later seasons.
struct GPsaijiCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> junguan, hangmu;

  void check(TableCheck& check) const {
    for (const auto officer : junguan) check.exists("JunguanCfg", officer);
    for (const auto carrier : hangmu) check.exists("HangMuCfg", carrier);
  }
};

struct GPshopCfg {
  std::int32_t id = 0;
  std::int32_t order = 0;
  ItemCount item;
  std::int64_t price = 0;  // season medals
  std::int32_t limit = 0;  // purchases a season

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", item.id); }
};

// What is mailed at the end of a season, by the rank among all servers.
struct GPrewardCfg {
  std::int32_t id = 0;
  RankBand rank;
  std::vector<ItemCount> award;

  void check(TableCheck& check) const {
    for (const auto& item : award) check.exists("DaoJbiaoCfg", item.id);
  }
};

}  // namespace kite
