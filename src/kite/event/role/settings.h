#pragma once

namespace kite {

struct InstallMod {};  // the player's settings

}  // namespace kite
