#pragma once
#include "sdk/sdk_manager.h"

namespace kite {

// The player and the server, as the publisher's account pages want to be told of them.
sdk::Table sdkAccount();

}  // namespace kite
