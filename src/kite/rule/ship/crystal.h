#pragma once
#include <map>
#include <optional>

#include "kite/config/ship/crystal.h"
#include "kite/message/records.h"
#include "kite/rule/deed.h"

// Where crystals fit, and what they give to the units in their position.
namespace kite {

namespace Deed {
constexpr DeedName CrystalsSet = "CrystalsSet";  // read from the state: in all positions together
}  // namespace Deed

constexpr std::int32_t crystalBagType = 3, crystalPresets = 3;
constexpr std::int32_t crystalPositions = 6, crystalSockets = 6;
constexpr std::int32_t plainSockets = 3;  // always open, for crystals with one attribute
constexpr std::int32_t crystalActivity = 12167;

// Both numbers count from 1. Socket 5 of position 2 is position 1025 of the part bag.
struct CrystalSocket {
  std::int32_t position = 1, index = 1;

  constexpr std::int32_t pos() const { return 1000 + position * 10 + index; }
  constexpr bool isDouble() const { return index > plainSockets; }
};
std::optional<CrystalSocket> socketAt(std::int32_t pos);  // none: a loose crystal lies there

// The crystals that are set in one position.
using SetCrystals = std::vector<ItemData>;

bool isCrystalForSocket(const YuanjingCfg& crystal, CrystalSocket socket);
// No crystal in another socket is of a type that this one excludes.
bool isCompatible(const YuanjingCfg& crystal, CrystalSocket socket, const SetCrystals& set);
enum class CrystalConflict : std::uint8_t { None, SameType, ExcludedType };
CrystalConflict conflictOf(const YuanjingCfg& crystal, const SetCrystals& set);

// By property.
using CrystalProperties = std::map<std::int32_t, std::int64_t>;
std::int32_t crystalsOfLevel(const SetCrystals& set, std::int32_t leastLevel);
bool isActivated(const YincangshuxingCfg& hidden, const SetCrystals& set);
// The properties of the crystals, and the hidden ones that they activate.
CrystalProperties positionProperties(std::int32_t position, const SetCrystals& set);

// In 1/10000. `activityGrade` is absent while the crystal activity does not run.
std::int64_t compoundRate(std::int32_t count, std::optional<std::int32_t> activityGrade);

}  // namespace kite
