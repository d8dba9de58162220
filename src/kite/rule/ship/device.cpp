/*
 * Works out how a weapon device gains levels and stars, when its quality can rise, and which
 * properties it gives to its unit. Experience is spent level by level up to a cap that follows
 * from the device's quality, while components have levels and prices of their own. Their looks
 * decide in turn whether the device may be promoted. Only the DeviceRecord that a caller passes in
 * is changed; prices, caps and values are read from the config tables. addDevice finally brings
 * device and components together in a unit's sum.
 */
#include "kite/rule/ship/device.h"

#include <algorithm>

#include "kite/config/role/role.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

template <class Value>
std::optional<Value> numbered(const std::map<std::int32_t, Value>& columns, std::int32_t number) {
  const auto found = columns.find(number);
  return found == columns.end() ? std::nullopt : std::optional(found->second);
}

// A growth list may be shorter than the property list; what it lacks counts as 0.
std::int64_t entry(const std::vector<std::int64_t>& values, std::size_t at) {
  return at < values.size() ? values[at] : 0;
}

}  // namespace

void DeviceCfg::check(TableCheck& check) const {
  check.that(!wuqiId.empty(), "it serves no unit");
  for (const auto unit : wuqiId) {
    check.exists("WuQiCfg", unit);
    // deviceOfUnit returns the first row that names the unit, so a unit claimed by two devices
    // fails at the second of them.
    check.that(deviceOfUnit(unit) == this, "its unit has another device");
  }
  check.exists("DeviceZhushouCfg", suiPian.id);
  check.exists("DeviceShengxingCfg", id);
  check.that(pinzhi <= deviceCommon().zhuangzhipinzhimax && getTopLvByQuality(pinzhi) > 0,
             "no level has its highest quality");
  for (const auto componentId : zujianid) {
    // canPromoteDevice asks for components above the current quality, so a component that ends
    // below the device's highest quality would block the last promotion for good.
    const auto* component = config<DeviceZujianCfg>().find(componentId);
    check.that(
        component && component->zhuangzhid == id && componentLook(component->max).pinzhi >= pinzhi,
        "a component is not its own, or can't reach its highest quality");
  }
}

DeviceRecord newDevice(const DeviceCfg& row) {
  // The device starts with the quality of level 1, so that its level cap is at least 1.
  const auto* first = config<DeviceLvupCfg>().find(1);
  DeviceRecord device{.podid = row.id, .jinjie = first ? first->devicepinzhi : 1};
  for (const auto componentId : row.zujianid) device.partsLst.push_back({componentId});
  return device;
}

const DeviceCfg* deviceOfUnit(std::int32_t weaponId) {
  for (const auto& row : config<DeviceCfg>())
    if (std::ranges::count(row.wuqiId, weaponId) > 0) return &row;
  return nullptr;
}

const DeviceCommonCfg& deviceCommon() {
  static const DeviceCommonCfg none;
  const auto* row = config<DeviceCommonCfg>().find(1);
  return row ? *row : none;
}

std::int32_t getDeviceMaxLv() {
  const auto* last = config<DeviceLvupCfg>().last();
  return last ? last->id : 0;
}

std::int32_t getTopLvByQuality(std::int32_t quality) {
  std::int32_t top = 0;
  // The last match wins, which is the highest level only while the rows come in rising order.
  for (const auto& level : config<DeviceLvupCfg>())
    if (level.devicepinzhi == quality) top = level.id;
  return top;
}

std::int64_t levelExperience(std::int32_t level) {
  const auto* row = config<DeviceLvupCfg>().find(level);
  return row ? row->exp : 0;
}

std::int32_t getCanUpLevel(std::int32_t level, std::int64_t experience) {
  const auto last = getDeviceMaxLv();
  level = std::max(level, 1);
  // The level that is left is paid before the step. If levels 1 and 2 take 100 and 200, then 250
  // from level 1 leave 150 and end at level 2. The last level is never paid for, as nothing
  // follows it.
  while (level < last && experience >= levelExperience(level))
    experience -= levelExperience(level++);
  // Matters for an empty table, where the last level is 0, and for a level beyond the table.
  return std::min(level, last);
}

std::int32_t previewedLevel(const DeviceRecord& device, std::int64_t added) {
  if (device.level >= getDeviceMaxLv()) return 0;
  const auto reached =
      std::min(getCanUpLevel(device.level, device.exp + added), getTopLvByQuality(device.jinjie));
  // The preview names at least the next level, even if the experience or the quality cap doesn't
  // reach it.
  return std::max(reached, device.level + 1);
}

void gainLevels(DeviceRecord& device) {
  const auto cap = getTopLvByQuality(device.jinjie);
  // Experience that is left at the cap stays in the record and counts once a higher quality raises
  // the cap.
  while (device.level < cap && device.exp >= levelExperience(device.level))
    device.exp -= levelExperience(device.level++);
}

std::int64_t feedDevice(DeviceRecord& device, std::int64_t experienceEach, std::int64_t count) {
  const auto cap = getTopLvByQuality(device.jinjie);
  // What the device already holds is taken off first. With 30 held, levels of 100 and 200 up to
  // the cap and items of 50, 270 are needed: six items are used, and 30 remain at the cap.
  std::int64_t needed = -device.exp;
  for (auto level = device.level; level < cap; ++level) needed += levelExperience(level);
  // The minimum of 1 means that one item is still used when nothing is needed, if `count` allows
  // it.
  const auto used =
      std::min(count, divided(std::max<std::int64_t>(needed, 1), experienceEach, Round::Up));
  device.exp += used * experienceEach;
  gainLevels(device);
  return used;
}

std::int32_t mostDeviceStars(std::int32_t deviceId) {
  const auto* row = config<DeviceShengxingCfg>().find(deviceId);
  return row ? row->xingjimax : 0;
}

std::optional<ItemCount> nextStarCost(const DeviceRecord& device) {
  const auto* row = config<DeviceShengxingCfg>().find(device.podid);
  if (!row || device.star >= row->xingjimax) return {};
  // Prices are listed under the star to be reached: a device with 2 stars reads entry 3. Without
  // such an entry there is no price.
  return numbered(row->sxcost, device.star + 1);
}

std::int32_t componentLevel(const DeviceRecord& device, std::int32_t componentId) {
  const auto found = std::ranges::find(device.partsLst, componentId, &ComponentEntry::partid);
  return found == device.partsLst.end() ? 1 : found->quality;
}

void setComponentLevel(DeviceRecord& device, const ComponentEntry& entry) {
  // A known component is overwritten and an unknown one appended, so this adds no second entry for
  // an id.
  const auto found = std::ranges::find(device.partsLst, entry.partid, &ComponentEntry::partid);
  (found == device.partsLst.end() ? device.partsLst.emplace_back() : *found) = entry;
}

const DeviceZJxingjiCfg& componentLook(std::int32_t level) {
  static const DeviceZJxingjiCfg plain;
  const auto* row = config<DeviceZJxingjiCfg>().find(level);
  return row ? *row : plain;
}

std::optional<ItemCount> nextComponentCost(std::int32_t componentId, std::int32_t level) {
  const auto* row = config<DeviceZujianCfg>().find(componentId);
  if (!row || level >= row->max) return {};
  return numbered(row->jinjiecost, level + 1);
}

std::vector<ItemCount> componentProperties(std::int32_t componentId, std::int32_t level) {
  const auto* row = config<DeviceZujianCfg>().find(componentId);
  const auto properties = row ? numbered(row->shuxing, level) : std::nullopt;
  return properties.value_or(std::vector<ItemCount>());
}

bool canPromoteDevice(const DeviceRecord& device) {
  const auto* row = config<DeviceCfg>().find(device.podid);
  const auto isReady = [&](std::int32_t componentId) {
    return componentLook(componentLevel(device, componentId)).pinzhi > device.jinjie;
  };
  // all_of holds for an empty list, so a device without components needs only to be below its
  // highest quality.
  return row && device.jinjie < row->pinzhi && std::ranges::all_of(row->zujianid, isReady);
}

std::vector<ItemCount> getDeviceTotalProperity(std::int32_t deviceId, std::int32_t level,
                                               std::int32_t star) {
  const auto* row = config<DeviceCfg>().find(deviceId);
  if (!row) return {};
  const auto* levelRow = config<DeviceLvupCfg>().find(level);
  const auto* starRow = config<DeviceShengxingCfg>().find(deviceId);
  const auto ofStars = starRow ? numbered(starRow->sxshuxing, star) : std::nullopt;
  auto totals = row->shuXing;
  // Growth belongs to a property by its place in the list, not by its id, so the lists of the
  // tables must keep the same order.
  for (std::size_t at = 0; at < totals.size(); ++at) {
    auto& [propertyId, value] = totals[at];
    const auto growth =
        (levelRow ? entry(levelRow->shuxingup, at) : 0) + (ofStars ? entry(*ofStars, at) : 0);
    const auto* property = config<ShuXingBiaoCfg>().find(propertyId);
    const bool isPlain = property && property->valueType == 1;
    // Plain values grow by the amount itself, others by 1/10000 of their value: 2000 with a growth
    // of 1500 becomes 2300. A property without a row is treated like the latter.
    value = isPlain ? value + growth : part(value, 10000 + growth, Round::Nearest);
  }
  return totals;
}

void addDevice(PropertySum& sum, const DeviceRecord& device) {
  const auto* row = config<DeviceCfg>().find(device.podid);
  if (!row || std::ranges::count(row->wuqiId, sum.unit()) == 0) return;
  sum.add(getDeviceTotalProperity(device.podid, device.level, device.star));
  // The row's components are visited, not the record's, so those that the record lacks still
  // count, and entries of foreign ones don't.
  for (const auto componentId : row->zujianid)
    sum.add(componentProperties(componentId, componentLevel(device, componentId)));
}

}  // namespace kite
