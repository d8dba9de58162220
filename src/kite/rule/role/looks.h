#pragma once
#include <optional>

#include "kite/config/role/portrait.h"
#include "kite/message/chat/chat.h"
#include "kite/message/role/looks.h"
#include "kite/message/role/role.h"

// Which picture each piece of a portrait shows. The ids may be another player's, so unknown ones
// have an answer too.
namespace kite {

Looks looksOf(const Role& role);

std::int32_t headPicture(std::int32_t head);                     // 0: the default admiral
std::optional<std::int32_t> framePicture(std::int32_t frame);    // none: no frame of its own
const TouXiangCfg* wornPiece(std::int32_t pendantCapOrGlasses);  // none: nothing is drawn
bool isChengHaoOfGuaJian(std::int32_t pendant);                  // it is a title

}  // namespace kite
