#pragma once
#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of the warlord war. Rates are in 1/10000 unless a column says otherwise.
namespace kite {

// The settings, in row 1.
struct JunFaFenZhengCfg {
  std::int32_t id = 0;
  std::int64_t baoming_delay = 0;            // seconds of the fighting in which one can still join
  std::vector<std::int32_t> knockout_alarm;  // seconds before a knockout at which a warning shows
  std::vector<std::int64_t> mianzhan;        // gold for each use of the protection; 0: free
  std::vector<std::int64_t> qiancheng;       // the same for moving the base
  std::vector<std::int32_t> color;         // from these shares on prosperity is red, yellow, green
  std::int64_t yidongsudu = 0;             // speed of attacks
  std::int64_t jiuyuansudu = 0;            // speed of rescues
  std::int64_t load = 0;                   // of a rescue that repairs the most
  std::int64_t other_cure = 0;             // what it repairs
  std::int32_t self_recovery = 0;          // repairs that an owner can buy
  std::int32_t other_recovery = 0;         // rescues that a base can receive
  double jingkuang = 0, jinbixiaohao = 0;  // gems or gold for each missing point
  std::string des_1, des_2;                // text keys
  std::int64_t fanrong = 0;                // prosperity of a new base
  std::int64_t ziyuan = 0;                 // what it holds of each resource
  std::int64_t lveduo = 0, sunhuai = 0;    // share of the resources and of the prosperity that a
                                           // lost battle costs
  std::int64_t baohu = 0, huimie = 0;      // seconds of a protection, and of a ruin's countdown
  std::int64_t jifen = 0;                  // score for a victory; a defense brings half of it

  void check(TableCheck& check) const {
    check.that(color.size() == 3, "prosperity has three colors");
    check.that(yidongsudu > 0 && jiuyuansudu > 0, "a march would never arrive");
    check.that(fanrong > 0 && load > 0, "a base has no prosperity, or can't be rescued");
  }
};

// Personal targets, in the order in which they are shown.
struct JunFaMuBiaoCfg {
  enum Type : std::int32_t { Score = 1, Robbed };
  std::int32_t id = 0;
  std::string desc;  // text key
  std::int32_t type = Score;
  std::int64_t condition1 = 0;
  std::vector<ItemCount> reward1;
};

// The bases on the cross-server map, in row 1.
struct FenJiDiCfg {
  struct Capacity {
    std::int64_t fanRong = 0;  // from this share of the prosperity on, the highest first
    std::int64_t rate = 0;     // of the troop capacity
  };
  std::int32_t id = 0;
  std::vector<Capacity> frd_daibing;
};

// Rewards for the final ranks: of players by resources, and of corps by score, for each member.
struct JunFaPaiMingCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<ItemCount> ziyuan, jifen;
};

}  // namespace kite
