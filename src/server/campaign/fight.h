#pragma once
#include <source_location>

#include "kite/rule/campaign/fight.h"
#include "server/player.h"

namespace server {

// Answers FightReq of one type. The handler pushes the FightResV2.
void fightKind(kite::FightType type, void (*handler)(Player& p, const kite::FightReq& request),
               std::source_location where = std::source_location::current());

struct Enemy {
  std::string name;  // text key
  std::vector<kite::WeaponUnit> lineUp;
};

Enemy monsterEnemy(std::int32_t monsterId);  // refuses one that is not in GuaiWuCfg

kite::WeaponFormation lineUpOf(const kite::FightReq& request);
// The line-up as an army, with all bonuses of its owner.
kite::Army ownArmy(const State& role, const kite::WeaponFormation& lineUp,
                   std::int64_t attackBonus = 0);

// The units that fell between two states of an army are gone, or injured: `repairRate` in 10000 of
// them, fewer at bad morale. Those of a march have left the stock before.
enum class UnitsAre : std::uint8_t { InStock, Away };
std::vector<kite::FightLoss> bookLosses(Player& p, const kite::Army& before,
                                        const kite::Army& after, std::int64_t repairRate,
                                        UnitsAre where = UnitsAre::InStock);

// Refuses a line-up with anything that the player does not own or cannot lead. It may be empty, and
// its officers may be busy.
void checkLineUp(Player& p, const kite::WeaponFormation& lineUp);
// Checks a troop that is stored. It keeps the units that it was stored with before, wherever they
// are by now. `others` are the player's further troops for the same war: they share nothing with
// it.
void checkLineUp(const State& role, const kite::WeaponFormation& lineUp,
                 const std::vector<kite::WeaponUnit>& stored,
                 const std::vector<kite::WeaponFormation>& others = {});

// Whether the piece that a line-up names is still there. A stored line-up outlives its ammunition.
bool hasAmmo(const State& role, const kite::WeaponFormation& lineUp);
// The ammunition loses one use, unless it serves none of the units.
void wearAmmo(Player& p, const kite::WeaponFormation& lineUp);

// The power of a line-up with all bonuses of the player, who may lack some of what it names.
std::int64_t troopPower(Player& p, const kite::WeaponFormation& lineUp);

// Fights the troop of the request against an enemy, or refuses a troop that the player can't field.
// Fallen units leave the stock, `repairRate` in 10000 of them as injured, or fewer at bad
// morale. Ammunition wears, a victory gives merit. What else the fight costs and brings is up to
// the caller.
kite::FightResV2 fight(Player& p, const kite::FightReq& request, const Enemy& enemy,
                       std::int64_t repairRate, std::int64_t attackBonus = 0);

// Makes a fight, with its rewards, the answer to one run of a sweep, and repairs if that was asked
// for and the gold suffices.
kite::FightSweepRsp swept(Player& p, const kite::FightSweepReq& request, kite::FightResV2 result);

}  // namespace server
