#pragma once
#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of the conquest tournament.
namespace kite {

// The settings, in row 1.
struct SJZBtongyongCfg {
  std::int32_t id = 0;
  std::int32_t baomingLv = 1;                 // the level needed to sign up and to bet
  std::int64_t shengli = 0, shibai = 0;       // tournament points for a victory and for a defeat
  std::int64_t freexianhua = 0, xianhua = 0;  // flowers of a free bet and of a paid one
  std::int64_t jinbi = 0;                     // gold for the paid one
  std::int64_t beilv = 1;                     // points for each flower on a winner

  void check(TableCheck& check) const {
    check.that(freexianhua > 0 && xianhua > 0 && jinbi > 0, "nobody can bet");
  }
};

// What the tournament pays to everybody who takes part, and to the whole server of the champion.
struct SJZBcanyuCfg {
  std::int32_t id = 0;
  std::int32_t openday = 1;  // the first day of the servers on which it counts
  std::vector<ItemCount> reward;
};
struct SJZBquanfuCfg {
  std::int32_t id = 0;
  std::int32_t openday = 1;
  std::vector<ItemCount> reward;
};

// Rewards by rank: for merit, and for the final place.
struct SJZBgongjiCfg {
  std::int32_t id = 0;
  std::int32_t openday = 1;
  RankBand mingci;
  std::vector<ItemCount> reward;
};
struct SJZBgerenCfg {
  std::int32_t id = 0;
  std::int32_t openday = 1;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

// Goods for tournament points. The keys of all such shops differ.
struct SJZBshangdianCfg {
  std::int32_t id = 0;
  ItemCount item;
  std::int64_t price = 0;
  std::int32_t limit = 0;  // purchases in one tournament

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", item.id); }
};

}  // namespace kite
