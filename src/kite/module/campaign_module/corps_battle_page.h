#pragma once
#include "kite/kit/screen/base_page.h"

namespace kite {

// The map of a corps chapter: what is left of each enemy, the chests of those that are destroyed,
// and the player's attempts.
std::unique_ptr<BasePage> corpsBattlePage(std::int32_t chapterId,
                                          std::function<void(std::int32_t battleId)> attack);

}  // namespace kite
