#pragma once
#include "kite/game/base_manager.h"
#include "kite/manager/commander/base_square.h"
#include "kite/manager/commander/commander_auras.h"
#include "kite/manager/commander/commander_buffs.h"
#include "kite/manager/commander/commander_chips.h"
#include "kite/manager/commander/commander_energy.h"
#include "kite/manager/commander/commander_prosperity.h"
#include "kite/manager/commander/commander_skills.h"
#include "kite/manager/commander/commander_talents.h"
#include "kite/manager/commander/modification_chips.h"

namespace kite {

// The powers of the player's own commander. Each area is a small manager with its own state and
// listeners: `the<CommanderManager>().chips.getChipSkill(id)`.
class CommanderManager final : public BaseManager {
 public:
  CommanderSkills skills;
  CommanderBuffs buffs;
  CommanderChips chips;
  CommanderAuras auras;
  ModificationChips modifications;
  CommanderTalents talents;
  CommanderProsperity prosperity;
  CommanderEnergy energy;
  BaseSquare square;

  // Command, which lets the commander lead more units.
  void reqCaptainUpgradeReq(Pay pay = Pay::Items);
  static void showRoleExpTips();

 private:
  void registerAll() override;
};

}  // namespace kite
