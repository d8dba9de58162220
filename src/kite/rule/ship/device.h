#pragma once
#include <optional>

#include "kite/config/ship/device.h"
#include "kite/message/ship/device.h"
#include "kite/rule/deed.h"
#include "kite/rule/property_sum.h"

// What weapon devices give, and what their steps take.
namespace kite {

namespace Deed {
constexpr DeedName DeviceActivated = "DeviceActivated";  // device
constexpr DeedName DeviceLevel = "DeviceLevel";          // read from the state: the highest
}  // namespace Deed

// As it is activated.
DeviceRecord newDevice(const DeviceCfg& row);
const DeviceCfg* deviceOfUnit(std::int32_t weaponId);
const DeviceCommonCfg& deviceCommon();

// Levels.
std::int32_t getDeviceMaxLv();
std::int32_t getTopLvByQuality(std::int32_t quality);  // 0: no level has that quality
std::int64_t levelExperience(std::int32_t level);      // what completes it
// The level that this much experience reaches, counted from the start of `level`.
std::int32_t getCanUpLevel(std::int32_t level, std::int64_t experience);
// The level that a preview names next to the current one; 0 at the last level.
std::int32_t previewedLevel(const DeviceRecord& device, std::int64_t added);
void gainLevels(DeviceRecord& device);  // as far as its experience and its quality reach
// Feeds up to `count` items, but no more than the level cap needs. Returns how many it has used.
std::int64_t feedDevice(DeviceRecord& device, std::int64_t experienceEach, std::int64_t count);

// Stars. There is no price after the last one.
std::int32_t mostDeviceStars(std::int32_t deviceId);
std::optional<ItemCount> nextStarCost(const DeviceRecord& device);

// Components. One that the record does not name has level 1.
std::int32_t componentLevel(const DeviceRecord& device, std::int32_t componentId);
void setComponentLevel(DeviceRecord& device, const ComponentEntry& entry);
const DeviceZJxingjiCfg& componentLook(std::int32_t level);
std::optional<ItemCount> nextComponentCost(std::int32_t componentId, std::int32_t level);
std::vector<ItemCount> componentProperties(std::int32_t componentId, std::int32_t level);

// Every component has reached the device's next quality.
bool canPromoteDevice(const DeviceRecord& device);

// {property, value} without the components.
std::vector<ItemCount> getDeviceTotalProperity(std::int32_t deviceId, std::int32_t level,
                                               std::int32_t star);
// Adds the device and its components, if it serves the sum's unit.
void addDevice(PropertySum& sum, const DeviceRecord& device);

}  // namespace kite
