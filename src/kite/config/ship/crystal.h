#pragma once
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Crystals, which are set into the sockets of a formation's six positions.
namespace kite {

struct YuanjingCfg {
  std::int32_t id = 0;  // item
  std::int32_t level = 1;
  std::int32_t yuanjingtype = 1;
  std::vector<std::int32_t> xiangqiantype;  // types that it can't share a position with
  std::int32_t shuangshuxing = 0;           // 1: it has two attributes, and fits sockets 4 to 6
  std::int32_t paixuid = 0;                 // the highest comes first
  std::int32_t next = 0;                    // what compounding makes of it
  std::int64_t zhanli = 0;                  // power, while it is set
  std::string color;
  std::vector<ItemCount> shuxing;  // {property, value}

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.exists("DeviceZhushouCfg", id);
    check.exists("YuanjingCfg", next);
    for (const auto& property : shuxing) check.exists("WuQiTypeCfg", property.id);
  }
};

// The chance of compounding, by the number of crystals put in.
struct YuanjinghechengCfg {
  std::int32_t id = 0;
  std::int64_t probability = 0;  // in 1/10000
};

// What it takes to unlock socket 4, 5 or 6 of a position.
struct YuanjingkaikongCfg {
  std::int32_t id = 0;
  std::int32_t level = 1;
  std::vector<ItemCount> cost;

  void check(TableCheck& check) const {
    for (const auto& item : cost) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The names of the attributes that crystals give.
struct YuanjingshuxingCfg {
  std::int32_t id = 0;
  std::int32_t attrKey = 0;  // property
  std::string shuxing;       // text key
};

// Hidden attributes, which a position gains from enough good crystals.
struct YincangshuxingCfg {
  struct Condition {
    std::int32_t count = 0, level = 0;
  };
  std::int32_t id = 0;
  std::int32_t zhenwei = 1;  // position
  Condition jihuo;
  std::vector<ItemCount> yincangshuxing;
};

// While this activity runs, compounding one or two crystals has a better chance. By its grade.
struct Act_12167Cfg {
  std::int32_t id = 0;
  std::int64_t OneYuanJingGaiLv = 0, TwoYuanJingGaiLv = 0;
};

}  // namespace kite
