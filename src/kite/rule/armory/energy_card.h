#pragma once
#include "kite/config/armory/energy_card.h"
#include "kite/config/commander/commander.h"
#include "kite/message/records.h"
#include "kite/rule/need.h"
#include "kite/rule/property_sum.h"

// The values and prices of energy cards. A card's `diy` is its foster level.
namespace kite {

namespace GameDef {
constexpr std::int32_t BUILDING_XIKA = 111;     // the parts works
constexpr std::int32_t XIKA_COMMON = 70500020;  // the universal piece
}  // namespace GameDef

inline constexpr std::int32_t cardBagType = 7;  // DaoJbiaoCfg::bag_type
inline constexpr std::int32_t cardSlots = 4, allKinds = 5;

constexpr std::int32_t cardKindOfSlot(std::int32_t slot) { return slot <= 2 ? 1 : 2; }
constexpr bool slotNeedsUnlock(std::int32_t slot) { return slot % 2 == 0; }
constexpr std::int32_t slotKey(std::int32_t unit, std::int32_t slot) { return unit * 10 + slot; }
bool fitsKind(const xikaCfg& card, std::int32_t troopKind);
// The single kind of units that a card fits, or `allKinds`; 0 for any other mix.
std::int32_t handbookOf(const xikaCfg& card);

// The card's properties, grown by its level and foster level.
std::vector<ItemCount> cardValues(const ItemData& card);
std::int64_t cardValue(const ItemData& card, std::int32_t property);  // 0 if it has none
void addCard(PropertySum& sum, const ItemData& card);
// The property by which cards raise the aura of their unit, and the aura's value with all that the
// unit's cards have of it.
constexpr std::int32_t auraBonus = 275;
double auraValue(const GuangHuanCfg& aura, std::int64_t ofCards);

std::int32_t highestFosterLevel(std::int32_t itemId);
std::int32_t cardLevelLimit(const ItemData& card);  // at its present foster level
Needs cardLevelCost(const ItemData& card);
Needs cardFosterCost(const ItemData& card);
// Whether fostering `card` may use up `other`.
bool matchesForFostering(const ItemData& card, const ItemData& other);
// All that decomposing so many of a card or piece brings.
std::vector<ItemCount> cardYield(const ItemData& entry, std::int64_t count);

}  // namespace kite
