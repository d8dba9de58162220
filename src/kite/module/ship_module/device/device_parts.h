#pragma once
#include "engine/touch.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/manager/ship/arms_device_manager.h"
#include "kite/module/share_chooser.h"
#include "look/widgets/button.h"

// What the screens of weapon devices are made of.
namespace kite {

// Cells lie in lists, so a finger may slip a little further than usual.
inline const engine::TapStyle deviceCellTap{.limit = 20, .look = engine::TapStyle::Look::Bright};

// The device in the frame of its quality, with its stars below.
engine::NodeRef deviceCell(const DeviceRecord& device, float side);
std::string deviceTitle(const DeviceRecord& device);  // "Lv 7 Name", in the quality's color
// The device in a beam of light, for the head of a window. `above` lies over it.
engine::NodeRef deviceShowcase(const DeviceRecord& device, engine::Size size, Nodes above = {});
// The unit that it serves, and the link to that unit's factory. `leaving` is called after the link.
engine::NodeRef deviceUnitRow(const DeviceCfg& row, std::function<void()> leaving);

engine::NodeRef componentCell(std::int32_t componentId, std::int32_t level, float side);

// A line for each property; with `next`, also the value at the same index of that list.
engine::NodeRef propertyLines(const std::vector<ItemCount>& now,
                              const std::vector<ItemCount>& next = {});
std::vector<ItemCount> propertiesOf(const DeviceRecord& device);

// Makes the button say `textKey` if the player has the cost, and otherwise offer its sources.
void showUpgradeOrGet(look::Button& button, const std::string& textKey, ItemCount cost);
// Counts the item again. If it is short, this opens its sources and returns false.
bool hasOrGet(ItemCount cost);

Share deviceShare(std::int32_t id, ArmsDeviceManager::ShareFrom from);
// The device at its best, for a player who lacks the fragments.
void showDeviceInfoAlert(const engine::Owner& owner, const DeviceCfg& row);

}  // namespace kite
