#pragma once
#include <set>
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/aura.h"

namespace kite {

// The auras that the player has activated. Each strengthens the troops that hold its unit.
class CommanderAuras final : public BaseManager {
 public:
  bool checkAuraIsOpen(std::int32_t kind) const;
  bool getAuraActiveId(std::int32_t auraId) const { return _active->contains(auraId); }
  // The auras that work for a troop of these units.
  std::vector<const GuangHuanCfg*> getTroopAuras(const std::vector<std::int32_t>& units) const;
  bool canActivate(const GuangHuanCfg& aura) const;
  int getWeaponAuraCanActive(std::int32_t kind) const;  // how many can
  int countAuras() const;                               // how many can, of all unit types
  void checkAuraActive() const;                         // tells those of all kinds to the tab
  void reqChipAuraActivateReq(std::int32_t auraId) {
    requestOnce<ChipAuraActivateRsp>(ChipAuraActivateReq{auraId}, auraId);
  }

 private:
  void registerAll() override;

  PerLogin<std::set<std::int32_t>> _active{this};
};

}  // namespace kite
