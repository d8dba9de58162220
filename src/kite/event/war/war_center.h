#pragma once

namespace kite {

// Lists every war with its present stage.
struct WarCenterMod {};

}  // namespace kite
