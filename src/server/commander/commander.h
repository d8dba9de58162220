#pragma once
#include "kite/message/commander/commander.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/commander/aura.h"
#include "kite/rule/commander/talent.h"
#include "kite/rule/property_sum.h"
#include "server/player.h"

namespace server {

// What the player's commander has learned and holds.
struct Commander {
  std::map<std::int32_t, kite::ChipSkill> skills = {
      {61000001, {.id = 61000001, .lv = 1, .p1 = 1, .p2 = 1, .p3 = 1, .p4 = 1}}};
  std::map<std::int32_t, std::int64_t> cooldowns;  // ends by skill
  std::map<std::int32_t, kite::PlayerBuff> buffs;  // by coverage type
  std::vector<std::int32_t> auras;                 // that are activated
  kite::ChipLevels modifications;
  kite::TalentLevels talents;
  bool resetCosts = false;  // the first reset of talents is free

  void addTo(kite::PropertySum& sum) const;  // what a unit has in whichever troop it is
  // The auras that all units of this troop have.
  std::vector<const kite::GuangHuanCfg*> aurasOf(const std::vector<kite::WeaponUnit>& troop) const;
};

// The buff lasts as long as its table says, and replaces another one of its coverage type. The same
// buff again is prolonged.
void addBuff(Player& p, std::int32_t buffId);
void endBuff(Player& p, std::int32_t coverageType);  // if the player has one

}  // namespace server
