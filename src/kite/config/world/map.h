#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tile maps and what stands on them. Names are text keys.
namespace kite {

// A tile map, by its scene id.
struct ChangJingCfg {
  std::int32_t id = 0;
  std::string name;
  std::uint32_t seed = 0;  // of its land and sea
};

// The two layers of a map, by tile number. An entry stands only at the anchor tile of its thing.
struct ZuoBiaoCfg {
  std::int32_t id = 0, decoration = 0, object = 0;
};
struct KFZuoBiaoCfg {
  std::int32_t id = 0, decoration = 0, object = 0;
};
struct KFZuoBiao2Cfg {
  std::int32_t id = 0, decoration = 0, object = 0;
};

struct ZhuangShiWuCfg {
  enum Kind : std::int32_t { Mark = 1, Blocking, Land, Sea };  // the sea blocks its tiles too
  std::int32_t id = 0;
  std::int32_t leixing = Mark;
  std::int32_t kuan = 1, gao = 1;  // tiles along x and y
};

// A mine.
struct KuangDianCfg {
  static constexpr std::int32_t shared = 2;
  std::int32_t id = 0;
  std::string name;
  std::int32_t lvl = 1;
  std::int32_t leixing = 1;       // its resource: 1 gems, 2 iron, 3 oil, 4 copper, 5 silicon
  std::int32_t zudui = 1;         // `shared`: members of a corps gather there together
  std::int32_t wzzd = 0;          // its zone
  std::int64_t speed = 0;         // what a troop gathers in a minute
  std::int64_t reserve = 0;       // what all troops together get there in a day; 0: no limit
  std::vector<ItemCount> item;    // the reward for beating its guards
  std::vector<ItemCount> guards;  // units, place by place

  void check(TableCheck& check) const {
    check.that(leixing >= 1 && leixing <= 5 && speed > 0, "nothing can be gathered there");
    for (const auto& unit : guards) check.exists("WuQiCfg", unit.id);
  }
};

struct ChengShiCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t lvl = 1;
  std::vector<std::int32_t> zuobiao;  // x and y
  std::int32_t kuafu = 0;             // 1: on the cross-server map
  std::int32_t zhongli = 0;           // 1: a neutral factory city
  std::int32_t leix = 1;              // 1: a main city; others have a row in ZhanLingShiJianCfg
  std::int32_t jibie = 6;             // its grade, from 1 (the capital) to 6
  std::int32_t showonmap = 0;         // its size on the overview, from 1; 0: it is not drawn there
  std::int32_t maxlevel = 1;          // the highest capacity level of a factory city
  std::int64_t prosperity = 0;        // at most
  std::vector<ItemCount> guards;      // the units of its militia, place by place

  void check(TableCheck& check) const {
    check.that(zuobiao.size() == 2 && jibie >= 1 && jibie <= 6, "it has no tile or no grade");
    for (const auto& unit : guards) check.exists("WuQiCfg", unit.id);
  }
};

// Pirates.
struct HaiDaoCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t lvl = 1;
  std::int32_t hdType = 0;   // 1: rare
  std::int32_t seconds = 0;  // after the last attack, until they are back at full strength
  std::vector<ItemCount> guards;
};

// Monsters.
struct HunterCfg {
  enum Kind : std::int32_t { Hunter = 1, TreasureGuard };
  std::int32_t id = 0;
  std::string name, exname;
  std::int32_t lvl = 1;
  std::int32_t wzzd = 0;
  std::int32_t monstertype = 0;
  std::int32_t isHighLevel = 0;
  std::vector<ItemCount> reward, guards;
};

// Robbers, who camp near the bases of players.
struct JLShuXingCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t lvl = 1;
  std::int32_t box = 0;  // 1: they guard a treasure box
  std::vector<ItemCount> reward, guards;

  void check(TableCheck& check) const {
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
    for (const auto& unit : guards) check.exists("WuQiCfg", unit.id);
  }
};

// Territories of corps.
struct JunTuanLingDiCfg {
  std::int32_t id = 0;
  std::string name;
  struct Area {
    int x = 0, y = 0, w = 0, h = 0;
  };
  struct Tower {
    int x = 0, y = 0;
  };
  std::int32_t lvl = 1, pinzhi = 1;
  Area range;
  Tower tower;
  std::vector<ItemCount> reward;  // for each member, once a day
  std::vector<ItemCount> guards;
};

// Strongholds of the peak war.
struct DFDJjudianCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t lvl = 1;
  std::int32_t score = 0;  // a minute, for the corps that holds it
  std::int32_t look = 0;   // look::Stronghold
  std::vector<ItemCount> guards;

  void check(TableCheck& check) const {
    check.that(score > 0, "holding it is worth nothing");
    for (const auto& unit : guards) check.exists("WuQiCfg", unit.id);
  }
};

// How large a base is drawn, from a level of prosperity upward.
struct WanJiaJiDiCfg {
  std::int32_t id = 0;
  std::int32_t size = 0;
};

// What it costs to scout a target, from a level upward.
struct ZhenchaXiaohaoCfg {
  std::int32_t id = 0;
  std::int64_t baoshi = 0;
};

// The share of a pirate's reward for each of so many attackers, in 1/10000.
struct RenShuXiuZhengCfg {
  std::int32_t id = 0;
  std::int32_t name = 0;
};

// Experience for beating a base, from a level upward.
struct GongchengJiangliCfg {
  std::int32_t id = 0;
  std::int64_t exp = 0;
};

// What is left of it when the attacker is so many levels higher, in 1/10000.
struct GongchengShuaijianCfg {
  std::int32_t id = 0;
  std::int32_t shuaijian = 10000;
};

// Refugees, who wait beside the player's base until they are taken in.
struct NanMinCfg {
  std::int32_t id = 0;
  std::int32_t angle = 0;  // where they stand, seen from the base
  std::vector<ItemCount> reward;

  void check(TableCheck& check) const {
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

// What the commander says on the map.
struct ZHGshuohuaCfg {
  std::int32_t id = 0;
  std::int32_t gailv = 0;  // weight
  std::string neirong;
};

}  // namespace kite
