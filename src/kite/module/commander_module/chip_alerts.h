#pragma once
#include <cstdint>
#include <functional>
#include "engine/ref.h"

// The small pop-ups of the chip window.
namespace kite {

// Celebrates a skill whose chips are complete; `confirmed` follows its button.
void showChipActiveAlert(const engine::Owner& owner, std::int32_t skillId,
                         std::function<void()> confirmed);
// Tells what the chips of a skill unlock, and whether they have.
void showChipAuraAlert(const engine::Owner& owner, std::int32_t skillId);
// The icon of a unit type's auras flies from the middle of the screen toward their tab.
void flyAuraIcon(std::int32_t unitKind);

}  // namespace kite
