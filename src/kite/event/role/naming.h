#pragma once

namespace kite {

struct InstallNameMod {};  // another name for the player

}  // namespace kite
