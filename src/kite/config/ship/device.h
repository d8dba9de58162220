#pragma once
#include <map>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Weapon devices. Maps hold numbered columns: sxcost_1, sxcost_2 and so on.
namespace kite {

struct DeviceCfg {
  std::int32_t id = 0;
  std::string name, desc;              // text keys
  std::string icon1, icon2;            // in a cell, and large
  std::int32_t type = 1;               // unit type
  std::int32_t paixu = 0;              // order within the type
  std::int32_t pinzhi = 1;             // the highest quality that it can reach
  ItemCount suiPian;                   // the fragments that activate it
  std::vector<std::int32_t> wuqiId;    // the units that it serves; the first one is shown
  std::vector<std::int32_t> zujianid;  // components
  std::vector<ItemCount> shuXing;      // {property, base value}
  std::string model;                   // where its unit is produced: "module|factory|page"

  std::int32_t firstUnit() const { return wuqiId.empty() ? 0 : wuqiId.front(); }
  void check(TableCheck& check) const;
};

struct DeviceCommonCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> daojExp;     // {item, the experience that one gives}
  std::string maintips, suipiantips;  // text keys of the two tabs' help
  std::int32_t zhuangzhipinzhimax = 1;

  void check(TableCheck& check) const {
    for (const auto& item : daojExp) check.exists("DeviceZhushouCfg", item.id);
  }
};

// Levels, the same for every device.
struct DeviceLvupCfg {
  std::int32_t id = 0;
  std::int32_t devicepinzhi = 1;        // the quality that the level belongs to
  std::int64_t exp = 0;                 // completes the level
  std::vector<std::int64_t> shuxingup;  // one for each entry of a device's shuXing
};

// The stars of a device.
struct DeviceShengxingCfg {
  std::int32_t id = 0;
  std::int32_t xingjimax = 0;
  std::map<std::int32_t, ItemCount> sxcost;
  std::map<std::int32_t, std::vector<std::int64_t>> sxshuxing;  // like shuxingup

  void check(TableCheck& check) const {
    check.that(std::ssize(sxcost) == xingjimax, "not every star has a price");
    for (const auto& [star, cost] : sxcost) check.exists("DeviceZhushouCfg", cost.id);
  }
};

// Components.
struct DeviceZujianCfg {
  std::int32_t id = 0;
  std::string name, desc, icon;
  std::int32_t zhuangzhid = 0;                   // its device
  std::int32_t max = 1;                          // its highest level
  std::map<std::int32_t, ItemCount> jinjiecost;  // of the step to a level
  std::map<std::int32_t, std::vector<ItemCount>> shuxing;

  void check(TableCheck& check) const {
    check.exists("DeviceCfg", zhuangzhid);
    check.exists("DeviceZJxingjiCfg", max);
    check.that(std::ssize(shuxing) == max && std::ssize(jinjiecost) == max - 1,
               "a level has no attributes or no price");
    for (const auto& [level, cost] : jinjiecost) check.exists("DeviceZhushouCfg", cost.id);
  }
};

// How a component looks at each level.
struct DeviceZJxingjiCfg {
  std::int32_t id = 0;
  std::int32_t pinzhi = 1;
  std::int32_t xingji = 0, max = 0;  // stars: lit, and all
};

// Where an item comes from.
struct DeviceZhushouCfg {
  std::int32_t id = 0;
  std::vector<std::string> desc;  // text keys
  std::vector<std::string> turn;  // for each: "kind|target|index|chapter|battle"

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(!desc.empty() && turn.size() <= desc.size(), "a source has no text");
  }
};

}  // namespace kite
