#pragma once
#include <cstdint>
#include <functional>
#include <map>

#include "kite/config/commander/commander.h"
#include "kite/rule/need.h"

// What the commander gives units one by one: auras, and modification chips.
namespace kite {

const GuangHuanCfg* auraOf(std::int32_t unit);  // none: it has no aura
const std::vector<const GuangHuanCfg*>& aurasOfKind(std::int32_t unitKind);

// The auras that work for a troop of these units: of each kind the highest that is activated.
using IsActivated = std::function<bool(std::int32_t aura)>;
std::vector<const GuangHuanCfg*> troopAuras(const std::vector<std::int32_t>& units,
                                            const IsActivated& isActivated);

// Modification chips, by the id of their unit.
using ChipLevels = std::map<std::int32_t, std::int32_t>;
std::vector<std::int32_t> modificationChips(std::int32_t unitKind);  // in their order
// A first chip opens with the player's level, any other with that of the chip before it.
bool isModificationOpen(std::int32_t chip, const ChipLevels& levels, std::int64_t playerLevel);
// The price of the level after this one; nothing after the last.
Needs nextModification(std::int32_t chip, std::int32_t level);
std::vector<ItemCount> modificationBonus(std::int32_t chip, std::int32_t level);
// What a chip of that level means for remodeling its unit: the speed, -1 without a chip, and the
// silicon that it takes.
std::int64_t remodelSpeed(std::int32_t chip, std::int32_t level);
std::int64_t remodelSilicon(std::int32_t chip, std::int32_t level);

}  // namespace kite
