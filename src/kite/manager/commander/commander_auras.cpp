/*
 * Keeps the set of activated aura ids, which the server's full list replaces and each activation
 * answer extends, and turns it into bonuses for units. The same set decides which auras can still
 * be activated; their number goes to tab 2 as a badge. Whether a kind's auras are open at all is
 * asked of the chips, so this code leans on their records as well.
 */
#include "kite/manager/commander/commander_auras.h"

#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/armory/armory.h"

namespace kite {

void CommanderAuras::registerAll() {
  on<ChipSkillInfoRsp>(
      [this](auto& all) { *_active = {all.auraIdList.begin(), all.auraIdList.end()}; });
  // The insert stands before the recount because canActivate rejects auras that are in the set;
  // the other way round the badge would still count this one.
  on<ChipAuraActivateRsp>(
      insert(*_active, &ChipAuraActivateRsp::id), [this] { checkAuraActive(); },
      [] { the<AudioManager>().playAudio(3073); }, tip("commander_auraActive"));
  // After the armory has heard it.
  addEvent<WeaponInfoNotify>([this] { checkAuraActive(); }, {.priority = NORMAL_LEVEL});
  // Wherever a unit stands, its own aura is with it.
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto* aura : getTroopAuras({sum.unit()}))
      sum.addFraction(aura->shuxing, auraValue(*aura, the<XiKaManager>().getKezhiAndGuanHuanValue(
                                                          aura->bingzhong, auraBonus)));
  });
}

bool CommanderAuras::checkAuraIsOpen(std::int32_t kind) const {
  // A kind opens through one skill, which must have all its chips; its level plays no part.
  return the<CommanderManager>().chips.checkSkillIsActive(skillThatOpens(Opens::Auras, kind));
}

std::vector<const GuangHuanCfg*> CommanderAuras::getTroopAuras(
    const std::vector<std::int32_t>& units) const {
  return troopAuras(units, [this](std::int32_t aura) { return getAuraActiveId(aura); });
}

// Owning exactly the required number is enough: with a shuliang of 10, 10 units pass and 9 do not.
bool CommanderAuras::canActivate(const GuangHuanCfg& aura) const {
  return checkAuraIsOpen(aura.type) && !getAuraActiveId(aura.id) &&
         ownedAmount(NeedKind::Weapon, aura.bingzhong) >= aura.shuliang;
}

int CommanderAuras::getWeaponAuraCanActive(std::int32_t kind) const {
  return int(std::ranges::count_if(aurasOfKind(kind),
                                   [this](const auto* aura) { return canActivate(*aura); }));
}

int CommanderAuras::countAuras() const {
  // Kinds run from 1 to 4 inclusive. A further kind would be left out of the badge until this
  // number grows.
  constexpr std::int32_t unitKinds = 4;
  int count = 0;
  for (std::int32_t kind = 1; kind <= unitKinds; ++kind) count += getWeaponAuraCanActive(kind);
  return count;
}

// Below auraLevel nothing is sent, not even a zero.
void CommanderAuras::checkAuraActive() const {
  if (levelOf(role()) >= auraLevel) CommanderChips::showOnTab(2, countAuras());
}

}  // namespace kite
