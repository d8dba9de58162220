/*
 * Turns a unit's table row and its bonuses into the list of properties that is shown. bonuses()
 * lets each registered source add to a fresh PropertySum, and listed() joins that sum with the
 * row. bare() passes a sum that no source has touched, and the two static look-ups build on it, so
 * they do not depend on the player's progress.
 */
#include "kite/kit/unit_properties.h"

#include "kite/core/number.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

std::vector<UnitProperty> listed(const WuQiCfg& unit, const PropertySum& sum) {
  enum Form { Rate, Plain, Percent };  // bonuses multiply the first, and add to the others
  // The order here is the order of display. Rows with a value of 0 appear only when a bonus raises
  // them.
  const struct {
    const char* key;
    std::int64_t value;
    Form form;
    std::int32_t id;
  } all[] = {{"gongji", unit.gongji, Rate, 69},
             {"hp", unit.hp, Rate, 70},
             {"mingzhong", unit.mingzhong, Percent, 61},
             {"shanbi", unit.shanbi, Percent, 63},
             {"baoji", unit.baoji, Percent, 65},
             {"kangbao", unit.kangbao, Percent, 67},
             {"zaizhong", unit.zaizhong, Plain, 59},
             {"atomRate", unit.atomRate / 10000, Plain, 301},
             {"chuanci", 0, Plain, 71},
             {"fanghu", 0, Plain, 72},
             {"baolie", 0, Plain, 73},
             {"jianren", 0, Plain, 74},
             {"atomAtk", 0, Plain, 299},
             {"atomDef", 0, Plain, 300}};
  std::vector<UnitProperty> properties;
  for (const auto& [key, value, form, id] : all) {
    const std::int64_t bonus = sum.of(key);
    // Fixed amounts come in hundredths, and whole division drops the rest: 250 adds 2.
    const std::int64_t plain = sum.of(key + std::string("Num")) / 100;
    // A Rate gains a share of its own value plus the fixed amount. A Plain bonus is in hundredths,
    // so 500 adds 5, while a Percent bonus has the unit of its value already.
    const std::int64_t gained = form == Rate    ? part(value, bonus, Round::Down) + plain
                                : form == Plain ? bonus / 100
                                                : bonus;
    if (value + gained > 0)
      properties.push_back({key, value + gained, form == Percent, gained, id});
  }
  return properties;
}

}  // namespace

PropertySum UnitProperties::bonuses(const WuQiCfg& unit) const {
  PropertySum sum(unit);
  // The sources are asked anew on each call, so a changed bonus shows without any notice.
  for (const auto& source : _sources) source(sum);
  return sum;
}

std::vector<UnitProperty> UnitProperties::of(const WuQiCfg& unit) const {
  return listed(unit, bonuses(unit));
}

std::vector<UnitProperty> UnitProperties::bare(const WuQiCfg& unit) {
  return listed(unit, PropertySum(unit));
}

std::map<std::int32_t, std::int64_t> UnitProperties::getKeysValues(const WuQiCfg& unit) {
  std::map<std::int32_t, std::int64_t> values;
  for (const auto& property : bare(unit)) values[property.id] = property.value;
  return values;
}

std::map<std::int32_t, std::int64_t> UnitProperties::getWpProMaxValueList(std::int32_t kind) {
  std::map<std::int32_t, std::int64_t> highest;
  for (const auto& unit : config<WuQiCfg>()) {
    if (unit.leixing != kind) continue;
    // A missing entry starts at 0, which is below any listed value.
    for (const auto& [id, value] : getKeysValues(unit)) highest[id] = std::max(highest[id], value);
  }
  return highest;
}

std::string valueText(const UnitProperty& property) {
  // Hundredths of a percent: 1500 becomes "15%".
  return property.isPer ? plainNumber(double(property.value) / 100) + "%"
                        : formatNumber(double(property.value));
}

}  // namespace kite
