#pragma once
#include "engine/ref.h"
#include "kite/message/records.h"

namespace kite {

// The choices of a glory box, above the window that asks for them. Nothing while they are shown.
void showGloryBoxAlert(const engine::Owner& window, const ItemData& entry);

}  // namespace kite
