/*
 * Decides by edition which buildings, technologies and deeds exist: only the few that belong to a
 * feature are tested, everything else passes.
 */
#include "kite/rule/role/edition.h"

#include "kite/message/campaign/fight.h"
#include "kite/rule/arena/fair_play.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/research.h"

namespace kite {

bool hasBuilding(int language, std::int32_t type) {
  return type != AmmoPlant || hasAmmunition(language);
}

bool hasTechnology(int language, std::int32_t tech) {
  return tech != ammoTech || hasAmmunition(language);
}

// A victory depends on the edition only when its subject is TrialFight.
bool hasDeed(int language, DeedName deed, std::int32_t subject) {
  if (deed == Deed::FairPlayFought) return hasFairPlay(language);
  if (deed == Deed::AmmoProduced) return hasAmmunition(language);
  return deed != Deed::Won || subject != TrialFight || hasTrialField(language);
}

}  // namespace kite
