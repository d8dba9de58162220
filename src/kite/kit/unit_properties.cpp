#include "kite/kit/unit_properties.h"

#include "kite/core/number.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

std::vector<UnitProperty> listed(const WuQiCfg& unit, const PropertySum& sum) {
  enum Form { Rate, Plain, Percent };  // bonuses multiply the first, and add to the others
  const struct {
    const char* key;
    std::int64_t value;
    Form form;
  } all[] = {{"gongji", unit.gongji, Rate},          {"hp", unit.hp, Rate},
             {"mingzhong", unit.mingzhong, Percent}, {"shanbi", unit.shanbi, Percent},
             {"baoji", unit.baoji, Percent},         {"kangbao", unit.kangbao, Percent},
             {"zaizhong", unit.zaizhong, Plain}, {"chuanci", 0, Plain}, {"fanghu", 0, Plain}, {"baolie", 0, Plain}, {"jianren", 0, Plain}, {"atomAtk", 0, Plain}, {"atomDef", 0, Plain},     {"atomRate", unit.atomRate / 10000, Plain}};
  std::vector<UnitProperty> properties;
  for (const auto& [key, value, form] : all) {
    const std::int64_t bonus = sum.of(key);
    const std::int64_t plain = sum.of(key + std::string("Num")) / 100;
    const std::int64_t gained = form == Rate    ? part(value, bonus, Round::Down) + plain
                                : form == Plain ? bonus / 100
                                                : bonus;
    if (value + gained > 0) properties.push_back({key, value + gained, form == Percent, gained});
  }
  return properties;
}

}  // namespace

PropertySum UnitProperties::bonuses(const WuQiCfg& unit) const {
  PropertySum sum(unit);
  for (const auto& source : _sources) source(sum);
  return sum;
}

std::vector<UnitProperty> UnitProperties::of(const WuQiCfg& unit) const {
  return listed(unit, bonuses(unit));
}

std::vector<UnitProperty> UnitProperties::bare(const WuQiCfg& unit) {
  return listed(unit, PropertySum(unit));
}

std::string valueText(const UnitProperty& property) {
  return property.isPer ? plainNumber(double(property.value) / 100) + "%"
                        : formatNumber(double(property.value));
}

}  // namespace kite
