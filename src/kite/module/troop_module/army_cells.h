#pragma once
#include "engine/sprite.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/armory/ammo.h"
#include "kite/rule/ship/ship.h"

// How the parts of a formation look. None of them changes anything.
namespace kite {

inline constexpr engine::Size unitCardSize{140, 150};
inline constexpr int placingSound = 3065;

// Whether an empty place asks to be filled.
enum class EmptyPlace : bool { Plain, Inviting };
// A place of the player's troop, empty or not.
engine::NodeRef slotCell(int loc, const TroopSlot& slot, std::int64_t capacity, EmptyPlace empty);
engine::NodeRef withFocus(engine::NodeRef cell);  // marks the selected place
enum class CellSize { Small, Large };
engine::NodeRef enemyCell(const WeaponUnit& unit, CellSize size);
engine::NodeRef officerIcon(const std::optional<OfficerView>& officer,
                            EmptyPlace empty = EmptyPlace::Inviting);
engine::NodeRef carrierStrip(const std::optional<Carrier>& carrier, engine::NodeRef button);
engine::NodeRef ammoBox(const AmmoEntry& piece, engine::NodeRef button);

// The picture of a unit or of ammunition.
engine::Ref<engine::Sprite> figureOf(std::int32_t weaponId, float size);
// The picture in a picker, with its name and a figure below.
engine::NodeRef pickerCard(std::int32_t weaponId, const std::string& figure, bool isMarked);

// "Attack +2%, Life +2%": the first of what a carrier gives to its troop.
std::string carrierBonusText(const Carrier& carrier);
std::string durabilityText(std::string_view textKey, const AmmoEntry& piece);

}  // namespace kite
