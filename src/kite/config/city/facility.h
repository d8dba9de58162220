#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The facilities of a city. The id of a level table is the level, and `cost` is the price of
// reaching it. Lists of figures go by the grade of the city, from 1.
namespace kite {

struct CityEpFcltyCfg {
  std::int32_t id = 0;
  std::string name, desc, icon;
};

struct CityEpHallCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost;
  std::int32_t fcltymax = 0;  // the highest level of the other facilities
};

struct CityEpSecurityCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost;
  std::vector<std::int32_t> range;  // in tiles
  std::vector<ItemCount> shuxing;   // a property, for members whose base is in range
};

struct CityEpTaxCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost;
  std::vector<std::int64_t> tax;  // more of each of the five resources an hour
};

struct CityEpPubCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost;
  std::vector<std::int32_t> num;   // seats
  std::vector<std::int64_t> expa;  // experience a minute
};

struct CityEpBarbackCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost;
  std::vector<ItemCount> choices;  // rows of GuaiWuCfg, with the units in each place

  void check(TableCheck& check) const {
    for (const auto& choice : choices) check.exists("GuaiWuCfg", choice.id);
  }
};

struct CityEpCommonCfg {
  std::int32_t id = 0;
  std::int32_t iosday = 0, androidday = 0;  // of the server, on which the pubs open
  std::int32_t jiuguanlv = 0;               // required for a seat
  std::int32_t jiuguantime = 0;             // visits in a day
  std::string cityepmaintips, pubtips, barbacktips;
};

}  // namespace kite
