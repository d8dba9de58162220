#pragma once
#include "kite/config/arena/fair_play.h"
#include "kite/message/arena/fair_play.h"
#include "kite/rule/deed.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/ship/ship.h"

// What a season of fair play lends to everybody: officers and carriers at their best.
namespace kite {

namespace Deed {
constexpr DeedName FairPlayFought = "FairPlayFought";
}

inline constexpr std::int32_t fairPlayEvent = 191;  // in CalendarCfg
GPcommonCfg fairPlaySettings();
std::optional<std::int64_t> fairBattlePrice(std::int32_t bought);  // none: no more are sold
std::int64_t rematchPrice(std::int32_t rematches);
std::int32_t fairBattlesLeft(std::int32_t fought, std::int32_t bought);

// An update can change whom a season lends. A saved troop keeps its officers until the season ends.
std::vector<OfficerView> seasonOfficers(std::int32_t season, const WeaponFormation& saved = {});
// A carrier's index is its place in the season's list, from 1.
std::vector<Carrier> seasonCarriers(std::int32_t season,
                                    const std::vector<FairShipInfo>& equipment = {});
std::vector<std::int32_t> seasonEquipment();  // the pieces that these carriers may be given

constexpr std::int32_t mostEquipmentSlots = 16;
void putInSlot(std::vector<FairShipInfo>& equipment, std::int32_t shipIndex, std::int32_t slot,
               std::int32_t itemId);
std::int32_t pieceInSlot(const std::vector<FairShipInfo>& equipment, std::int32_t shipIndex,
                         std::int32_t slot);  // 0: it is empty

}  // namespace kite
