#pragma once

#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of the events on the world map. Names are text keys; units stand place by place.
namespace kite {

// The world boss by level. Rewards are numbered by the bands of `bossRankBands`.
struct BossShuXingCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> units;
  std::vector<std::vector<ItemCount>> reward, teamreward;
};

struct SuperBossShuXingCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> units;
  std::vector<std::vector<ItemCount>> reward, teamreward;
};

// A tactic strengthens the unit type of its style until the boss leaves.
struct BossZhanShuCfg {
  std::int32_t id = 0, style = 1;
  std::int32_t rate = 0;  // for each level, in 1/10000
  std::int32_t maxLv = 0;
  ItemCount cost;  // times the next level
};

struct SuperBossZhanShuCfg {
  std::int32_t id = 0, style = 1, rate = 0, maxLv = 0;
  ItemCount cost;
};

struct BossSpeedCostCfg {
  std::int32_t id = 0;
  std::int64_t jinbicost = 0, SuperBossjinbicost = 0;
};

// Reinforcements, which fill the empty places of a troop against the boss.
struct ZengYuanBuDuiCfg {
  std::int32_t id = 0, openday = 0;
  std::vector<ItemCount> units;
};

// What a pirate leaves to the attacker with the most damage (`paiming` 1) and to the others (2).
struct HaiDaoPaiMingCfg {
  std::int32_t id = 0, haidao = 0, paiming = 1;
  std::vector<ItemCount> quanzhong;
};

struct HaiDaoTopRewardCfg {
  std::int32_t id = 0;
  RankBand top;
  std::vector<ItemCount> pirate_personal_reward, pirate_legion_reward;
};

// A daily task: defeat so many pirates of a level band or above.
struct HaiDaoShouJiCfg {
  std::int32_t id = 0, band = 1, count = 0;
  std::vector<ItemCount> reward;
};

// A wave of the pirate siege.
struct HDWCbossCfg {
  std::int32_t id = 0;
  std::int64_t score = 0;
  std::vector<ItemCount> reward, units;
};

struct HDWCpersonalrankCfg {
  std::int32_t id = 0;
  RankBand rank;
  std::vector<ItemCount> reward;
};

struct HDWCteamrankCfg {
  std::int32_t id = 0;
  RankBand rank;
  std::vector<ItemCount> reward;
};

// Sea exploration.
struct XuanWoCommonCfg {
  std::int32_t id = 0, hytsiosOpenDay = 0, hytsandroidOpenDay = 0;
};

struct XuanWoRewardCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> reward;
};

struct LingDiCommonCfg {
  std::int32_t id = 0;
  std::int32_t mostHeld = 0, mostEnergy = 0;
  std::int32_t energySeconds = 1;
};

// A donation that buys scan energy.
struct SaoMiaoJuanXianCfg {
  std::int32_t id = 0, energy = 0, limit = 0;
  ItemCount cost;
};

// Rank rewards of the no-man's land (WZZD) and of the safe mine (ZXZD), for players and for corps.
struct WZZDGeRenJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

struct WZZDJunTuanJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

struct ZXZDGeRenJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

struct ZXZDJunTuanJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> reward;
};

struct ZXZDCommonCfg {
  std::int32_t id = 0, andKaifu = 0, iosKaifu = 0;
};

// Rewarded attacks a day on treasure hunters: common ones, and elite ones and guards.
struct GailvCfg {
  std::int32_t id = 0, shangxian = 0;
};

struct GailvGJCfg {
  std::int32_t id = 0, shangxian = 0;
};

// A treasure map by its type.
struct TreasureMapCfg {
  std::int32_t id = 0;
  ItemCount pieces;
  std::int32_t map = 0, guard = 0, seconds = 0;
  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", map);
    check.exists("HunterCfg", guard);
  }
};

// What it takes to win over one captured unit, by its quality.
struct ZHYquanhuaCfg {
  std::int32_t id = 0, seconds = 0;
  ItemCount cost;
};

// What a prisoner camp holds, from a level upward.
struct ZFYkaiqiCfg {
  std::int32_t id = 0;
  std::int64_t units = 0;
  std::int32_t players = 0;
};

// A mark on the portrait of a conquered player.
struct PrisonerOrnamentCfg {
  std::int32_t id = 0;
  std::string icon;
};

struct MNZCCommonCfg {
  std::int32_t id = 0;
  std::int32_t freeNum = 0, buyLimit = 0;
  std::int64_t price = 0;
  std::int32_t seconds = 0, shots = 0, radius = 0;
};

// A target of the shooting game. Without a radius it is hurt within its box.
struct MNZCMonsterCfg {
  std::int32_t id = 0, unit = 0;
  std::int32_t speed = 0, score = 0;
  std::int32_t width = 0, height = 0, radius = 0;
};

struct MNZCJiFenRewardCfg {
  std::int32_t id = 0;
  std::int64_t score = 0;
  std::vector<ItemCount> reward;
};

struct MNZCPaiMingRewardCfg {
  std::int32_t id = 0;
  RankBand rank;
  std::vector<ItemCount> reward;
};

}  // namespace kite
