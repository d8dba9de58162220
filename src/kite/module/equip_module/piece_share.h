#pragma once
#include "kite/manager/chat/share_manager.h"
#include "kite/module/share_chooser.h"
#include "kite/rule/equip/equipment.h"

namespace kite {

// The chat message that shows a piece to others. A suit piece also tells what its owner wears, so
// that readers see the suit's bonuses.
SharePayload piecePayload(const ItemData& piece, const Worn& worn);
Share pieceShare(const ItemData& piece, const Worn& worn);

}  // namespace kite
