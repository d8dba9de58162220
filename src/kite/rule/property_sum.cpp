/*
 * Files each bonus under the name that its property id maps to, after dropping those for another
 * kind or quality of unit; both ways to add by id end in addFraction.
 */
#include "kite/rule/property_sum.h"

#include "kite/config/role/role.h"

namespace kite {

void PropertySum::add(std::int32_t propertyId, std::int64_t value, std::int64_t times) {
  addFraction(propertyId, double(value * times));
}

void PropertySum::addFraction(std::int32_t propertyId, double value) {
  const auto* row = config<WuQiTypeCfg>().find(propertyId);
  if (!row) return;
  // A 0 in the row's kind or quality matches every unit.
  if (row->wuqitype != 0 && row->wuqitype != _kind) return;
  if (row->pinzhi != 0 && row->pinzhi != _quality) return;
  const auto* property = config<ShuXingBiaoCfg>().find(propertyId);
  const bool inHundredths = property && property->valueType == 2;
  // Type 2 values are in hundredths already: 250 stays 250, while a plain 3 becomes 300.
  _byName[row->shuxingName] += std::llround(value * (inHundredths ? 1 : 100));
}

std::int64_t PropertySum::of(const std::string& name) const {
  const auto found = _byName.find(name);
  return found == _byName.end() ? 0 : found->second;
}

}  // namespace kite
