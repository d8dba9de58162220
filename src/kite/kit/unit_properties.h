#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kite/rule/property_sum.h"

namespace kite {

// A property as it is shown. Percentages are in hundredths.
struct UnitProperty {
  std::string key;  // its column in WuQiCfg; "property_" + key is its name
  std::int64_t value = 0;
  bool isPer = false;
  std::int64_t gained = 0;  // how much of the value comes from bonuses
  std::int32_t id = 0;      // in ShuXingBiaoCfg
};

// What a unit is worth in the player's hands. Every feature that strengthens units adds itself:
//
//   the<UnitProperties>().add([this](PropertySum& sum) { sum.add(136, _talent.attack); });
class UnitProperties {
 public:
  using Source = std::function<void(PropertySum& sum)>;
  void add(Source source) { _sources.push_back(std::move(source)); }

  // In the order in which they are listed everywhere; those of 0 are left out.
  std::vector<UnitProperty> of(const WuQiCfg& unit) const;
  static std::vector<UnitProperty> bare(const WuQiCfg& unit);  // without any bonus
  // The plain values by property id, and the highest ones among all units of a kind.
  static std::map<std::int32_t, std::int64_t> getKeysValues(const WuQiCfg& unit);
  static std::map<std::int32_t, std::int64_t> getWpProMaxValueList(std::int32_t kind);
  PropertySum bonuses(const WuQiCfg& unit) const;

 private:
  std::vector<Source> _sources;
};

// "1.2K", or "15%".
std::string valueText(const UnitProperty& property);

}  // namespace kite
