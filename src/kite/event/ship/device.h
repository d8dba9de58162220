#pragma once
#include <string>

#include "kite/message/ship/device.h"

// Weapon devices and crystals.
namespace kite {

struct ArmsDeviceMod {
  std::int32_t index = 1;   // 1 devices, 2 fragments
  std::int32_t itemId = 0;  // what the player came from in the bag
};

// Each `id` below is a device, unless it says otherwise.
struct DeviceUpgradeMod {
  std::int32_t id = 0;
};
struct DeviceLevelUpMod {
  std::int32_t id = 0;
};
struct ZuJianAdvanceMod {
  std::int32_t id = 0;  // component
};

// Where to get an item.
struct DeviceHelperMod {
  std::int32_t id = 0;   // item
  std::int64_t num = 1;  // how many are missing
};

// What the server has just confirmed.
struct NewDeviceEffectMod {
  std::int32_t id = 0;
};
struct StarUpEffectMod {
  std::int32_t id = 0;
};
struct QualityUpEffectMod {
  std::int32_t id = 0;
};
struct ZuJianUpEffectMod {
  ComponentEntry info;
};

// A device from a chat link. The numbers are another player's word, so the screen checks them.
struct DeviceInfoShareMod {
  std::string roleName = {};
  std::int32_t deviceId = 0, deviceLv = 0, deviceStar = 0, deviceColor = 0;
};

struct YuanJingFactoryMod {
  std::int32_t index = 2;  // 1 compounding, 2 sockets, 3 presets
};

namespace EventName {

// Shows a tab of "ArmsDeviceMod" with the devices of one unit type.
struct TO_CHANGE_TAB_INDEX {
  std::int32_t index = 1, wpType = 1;
};

// For the guides.
struct ARMSDEVICE_GUIDE_1 {};  // the level-up window opens
struct ARMSDEVICE_GUIDE_2 {};  // it closes
struct ARMSDEVICE_GUIDE_3 {};  // a component's window opens
struct ARMSDEVICE_GUIDE_4 {};  // it closes
struct ARMSDEVICE_GUIDE_5 {};  // the promotion tab is chosen
struct ARMSDEVICE_GUIDE_6 {};  // the star tab is chosen

}  // namespace EventName
}  // namespace kite
