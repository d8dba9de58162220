/*
 * Keeps the chip levels of this login, loaded on entry and raised by upgrade answers, and adds the
 * bonus of a unit's chip to that unit's properties.
 */
#include "kite/manager/commander/modification_chips.h"

#include "kite/kit/colors.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/build/refit.h"

namespace kite {

void ModificationChips::registerAll() {
  on<ChipExInfoRsp>([this](auto& all) {
    // Levels are written over singly; a chip that isn't listed keeps its level.
    for (const auto& [chip, level] : all.infoList) (*_levels)[chip] = level;
  });
  on<ChipExUpgradeRsp>([this](auto& raised) {
    (*_levels)[raised.id] = raised.lv;
    const Thing unit = the<Things>().find(NeedKind::Weapon, raised.id);
    // The level is already stored here, so a unit without a name loses just the tip.
    if (unit.name.empty()) return;
    const auto color = getQualityRGB(unit.quality);
    showTip("commander_10112", color, unit.name, color, raised.lv);
  });
  askAt(When::Entry, ChipExInfoReq{});
  the<UnitProperties>().add([this](PropertySum& sum) {
    // The level is read whenever a sum is made, so an upgrade needs no new registration.
    const auto chip = chipOfUnit(sum.unit());
    sum.add(modificationBonus(chip, chipLevel(chip)));
  });
}

std::int32_t ModificationChips::chipLevel(std::int32_t id) const {
  const auto found = _levels->find(id);
  return found == _levels->end() ? 0 : found->second;
}

bool ModificationChips::getGZXinPianIsActive(std::int32_t id) const {
  return isModificationOpen(id, *_levels, levelOf(role()));
}

}  // namespace kite
