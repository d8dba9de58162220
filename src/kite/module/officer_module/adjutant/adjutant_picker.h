#pragma once
#include "kite/kit/parts/page_parts.h"

namespace kite {

// Lets the player mark up to six unworn adjutants of a quality, starting from `marked`. Confirming
// dispatches ADJUTANT_SELECTED.
void showAdjutantPicker(const engine::Owner& window, std::int32_t quality,
                        std::vector<std::int32_t> marked);
void closeAdjutantPicker();

}  // namespace kite
