#pragma once
#include <array>

#include "kite/config/armory/weapon_part.h"
#include "kite/message/records.h"
#include "kite/rule/property_sum.h"

// The values and prices of weapon parts. A part is an entry of the equipment bag: `level` is its
// strengthen level, `diy` its modify level, and `extList1` holds its recast extras.
namespace kite {

inline constexpr std::int32_t partBagType = 2;  // DaoJbiaoCfg::bag_type
inline constexpr std::int32_t partSlots = 10, firstLoosePart = 1001;
// Attack, hit points, piercing and protection: the order of a part's recast extras.
inline constexpr std::array<std::int32_t, 4> recastProperties{136, 135, 71, 72};

inline bool isPartWorn(const ItemData& part) { return part.pos < firstLoosePart; }
inline std::int32_t wornPosition(std::int32_t kind, std::int32_t slot) { return kind * 100 + slot; }
std::int32_t itemQuality(std::int32_t itemId);
const PJtongyongCfg& partSettings();

bool isBetterPart(const ItemData& a, const ItemData& b);

// A base value grown by both levels. A percentage goes in as hundredths and comes out in points.
enum class ValueForm : std::uint8_t { Flat, Percent };
enum class Shown : std::uint8_t { Rounded, Cut };  // to two decimals; cut flat values are whole
double grownValue(const ItemData& part, std::int64_t base, ValueForm form, Shown shown);

// The properties of a part with its extras, in the units of the property table: attack, hit points,
// piercing, protection, nuclear attack, nuclear defense. Those of 0 are left out.
struct PartValue {
  std::int32_t property = 0;
  double value = 0;
};
std::vector<PartValue> partValues(const ItemData& part);
double partScore(const ItemData& part);
std::vector<const CZguanghuanCfg*> halosOf(const ItemData& part);
// With what its extras unlock, which the score leaves out. Recasts are compared by it.
double partWorth(const ItemData& part);
void addWornParts(PropertySum& sum, const std::function<const ItemData*(std::int32_t pos)>& partAt);

std::int64_t strengthenChance(std::int32_t level, std::int32_t stabilizers);  // in 1/10000
// What comes back of the gems and modify items that went into a part.
std::vector<ItemCount> partRefund(const ItemData& part);
// Levels cost more at the next quality, so advancing a part also charges the difference.
std::vector<ItemCount> advancePrice(const ItemData& part);
// All that decomposing so many of a part or chip brings.
std::vector<ItemCount> decomposeYield(const ItemData& entry, std::int64_t count);

bool canRecast(const ItemData& part, std::int64_t playerLevel);
std::int32_t engineerLevel(std::int64_t proficiency);
ItemCount recastPrice(std::int32_t type);

// The part `to` after the levels of `from` were shifted onto it; none if there is no such shift.
std::optional<ItemData> shifted(const ItemData& from, ItemData to);
const PJzhuanhuanCfg* shiftRow(const ItemData& from, const ItemData& to);

}  // namespace kite
