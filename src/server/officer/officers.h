#pragma once
#include "kite/config/commander/skill.h"
#include "kite/message/officer/officer.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/need.h"
#include "server/player.h"

namespace server {

// The officers who serve the player, by their id.
struct Officers {
  std::map<std::int32_t, kite::GeneralInfo> serving;
  kite::GeneralTuPoInfoNotify merit;
};

// Those who look after the base strengthen every troop, the others only the one that they lead.
bool strengthens(std::int32_t officer, const kite::WeaponFormation& troop);

// What the officers of a troop give of an effect.
std::int64_t effectOf(const State& role, const std::vector<kite::GeneralUnit>& troop,
                      kite::SkillEffect effect);

// The share of the cost of units that the officers' skills return, in 1/10000.
std::int64_t returnedCost(const State& role);

// For every fight that the player wins: merit for the officer who is breaking through.
void earnMerit(Player& p);

// For give(). An officer's card recruits him, or turns into his medals if he serves already;
// adjutants go to their own bag. False for any other item.
bool giveStaff(Player& p, std::int32_t itemId, std::int64_t count);
// What giving it would bring now: those medals for such a card, and otherwise the thing itself.
kite::ItemCount asReceived(const Player& p, const kite::ItemCount& goods);

// Like pay(), but a shortage points the player to the officer draw, and gold buys from the mall.
void payOfficerCost(Player& p, const kite::Needs& needs, kite::Pay how = kite::Pay::Items);

}  // namespace server
