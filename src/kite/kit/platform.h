/*
 * Tells from the device info of the SDK whether the platform is iOS.
 */
#pragma once
#include "kite/game/game.h"
#include "sdk/sdk_manager.h"

namespace kite {

inline bool isIos() { return the<sdk::SDKManager>().getDeviceInfo()["platform"] == "ios"; }

}  // namespace kite
