#pragma once
#include <string>
#include <vector>

#include "kite/config/rank_band.h"
#include "kite/core/item_count.h"

namespace kite {

// The technology of the local and the cross-server corps war.
struct ZhanZhengKeJiCfg {
  std::int32_t id = 0;  // branch * 1000 + level
  std::string name, miaoshu, icon;
  std::int32_t kind = 0;       // of the units that it strengthens
  std::int32_t bonus = 0;      // in 1/10000
  std::int64_t cost = 0;       // gold
  std::int32_t chenggong = 0;  // the chance of success, in 1/10000
};

// The technology of the contest.
struct JTJZZhanXZhengKeJiCfg {
  std::int32_t id = 0;  // branch * 1000 + level
  std::string name, miaoshu, icon;
  std::int32_t kind = 0;       // of the units that it strengthens
  std::int32_t bonus = 0;      // in 1/10000
  std::int64_t cost = 0;       // gold
  std::int32_t chenggong = 0;  // the chance of success, in 1/10000
};

// Each of the three contest troops may follow a tactic of its own.
struct ContestTacticCfg {
  std::int32_t id = 0;
  std::string name, icon;
  std::int32_t kind = 0;   // of the units that it strengthens
  std::int32_t bonus = 0;  // in 1/10000
};

// The ground that a contest troop fights on.
struct ContestLandformCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t kind = 0;   // of the units that it strengthens
  std::int32_t bonus = 0;  // in 1/10000
};

// Local war, by corps rank: spoils that the chief hands out.
struct JunTuanPaiMingJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

// Local war, by a member's rank.
struct ShaLuJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

// Local war, for the chiefs of the best corps.
struct LingxiuJiangliCfg {
  std::int32_t id = 0;  // the rank of the corps
  std::string title;
  std::vector<ItemCount> reward;
};

// Cross-server war, by corps rank: gifts that the chief hands out.
struct KFLingxiuJiangliCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

// Cross-server war, by a member's rank.
struct KFShaLuJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

// Cross-server war: row 1 goes to every player on the champion's server.
struct QuanFuJiangLiCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> reward;
};

// Contest, by corps rank: for each member who has set a troop.
struct ContestRewardCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

}  // namespace kite
