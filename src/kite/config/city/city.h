#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of the city war. A column that ends in `_n` is a list with one entry for each level,
// or for each edition of the cross-server war.
namespace kite {

using RewardEditions = std::vector<std::vector<ItemCount>>;

// What a principal city yields. A city without a row is a branch city.
struct ZhuChengShuXingCfg {
  enum Style : std::int32_t { Center, Factory, CrossServer, TradePort };
  std::int32_t id = 0;
  std::int32_t style = Center;
  std::string type;         // the text on its badge
  std::int32_t tubiao = 1;  // the badge, from 1 to 6
  std::string aera;         // its region
  std::string desc;
  std::vector<std::string> desc_n;
  ItemCount jingkuang, tiekuang, shiyou, dianneng, guikuang, mingzhu;  // an hour
  std::vector<std::int32_t> fuzu;                                      // items shown beside them
  std::vector<ItemCount> city_goods;                                   // the stock of a trade city
  std::vector<ItemCount> reward, lingxiu_reward;  // after a war, for members and for its leader
  RewardEditions reward_n, lingxiu_reward_n;

  void check(TableCheck& check) const {
    check.exists("ChengShiCfg", id);
    for (const auto* items : {&city_goods, &reward, &lingxiu_reward})
      for (const auto& item : *items) check.exists("DaoJbiaoCfg", item.id);
  }
};

// What a branch city of a type gives the members of its corps.
struct ZhanLingShiJianCfg {
  std::int32_t id = 0;
  std::vector<std::vector<ItemCount>> jiacheng;  // properties, by grade from 1
  std::int32_t jiasu = 0;                        // march speed, in percent
};

// An office.
struct ChengShiGuanZhiCfg {
  std::int32_t id = 0;
  std::string name, des;
  std::int32_t order = 0;
  std::int32_t kuafu = 0;
  std::int32_t belongto = 0;      // its city
  std::int32_t jiacheng = 0;      // more tax for its holder, in 1/10000
  std::vector<ItemCount> gongji;  // properties

  void check(TableCheck& check) const { check.exists("ZhuChengShuXingCfg", belongto); }
};

struct BangZhuXinXiCfg {
  std::int32_t id = 0;
  std::string bangzhu;
};

// The output of a city from a share of its prosperity upward. The highest share comes first.
struct CsFanRongSuaiJianCfg {
  std::int32_t id = 0;
  std::int32_t fanrong = 0, chanliang = 0;
};

// A way to repair a city's prosperity.
struct CsFanRongduCfg {
  std::int32_t id = 0;
  std::int32_t huifu = 0;  // of its full prosperity, in 1/10000
  ItemCount xiaohao;       // for each point
  std::string huifuicon;
};

// A purchase of war energy, by its number in a war.
struct CsNengLiangCfg {
  std::int32_t id = 0;
  std::int64_t cost = 0;  // gold
  std::int32_t count = 1;
};

// A capacity level of a factory city.
struct GcChanNengCfg {
  std::int32_t id = 0;
  std::int32_t efficiency = 10000;  // of the bonuses of its offices
  std::int64_t upgrade = 0;         // seconds from the level before
};

// Rewards by merit rank.
struct PaiHangJiangLiCfg {
  std::int32_t id = 0;
  RankBand mingci, kfmingci;
  std::vector<ItemCount> jiangling;
  RewardEditions kfjiangling_n;
};

// A page of the illustrated guide.
struct CityWarTujieCfg {
  std::int32_t id = 0;
  std::string url;  // the recipe of its banner
  std::string menuUrl, desc;
};

}  // namespace kite
