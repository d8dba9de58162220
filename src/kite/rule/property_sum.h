#pragma once
#include <map>
#include <string>

#include "kite/config/armory/armory.h"

namespace kite {

// Adds up bonuses for one unit. Tables and messages name them by property id; a sum knows which of
// them mean its unit, and what they add to.
class PropertySum {
 public:
  explicit PropertySum(const WuQiCfg& unit)
      : _unit(unit.id), _kind(unit.leixing), _quality(unit.pinzhi) {}
  std::int32_t unit() const { return _unit; }  // for bonuses that name units one by one
  std::int32_t kind() const { return _kind; }

  // `times` is the level of what gives it. Bonuses for other units add nothing.
  void add(std::int32_t propertyId, std::int64_t value, std::int64_t times = 1);
  void add(const std::vector<ItemCount>& bonuses) {  // {property, value}
    for (const auto& [propertyId, value] : bonuses) add(propertyId, value);
  }
  void addFraction(std::int32_t propertyId, double value);  // for values with two decimals
  void addPoints(const std::string& name, std::int64_t points) { _byName[name] += points * 100; }
  // In hundredths, also of a percent: attack and hit points grow by so many percent, all others by
  // the plain value. What is added to those two as a plain value is "gongjiNum" and "hpNum".
  std::int64_t of(const std::string& name) const;
  const std::map<std::string, std::int64_t>& byName() const { return _byName; }

 private:
  std::int32_t _unit, _kind, _quality;
  std::map<std::string, std::int64_t> _byName;
};

}  // namespace kite
