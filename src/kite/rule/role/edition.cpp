#include "kite/rule/role/edition.h"

#include "kite/message/campaign/fight.h"
#include "kite/rule/arena/fair_play.h"

namespace kite {

bool hasDeed(int language, DeedName deed, std::int32_t subject) {
  if (deed == Deed::FairPlayFought) return hasFairPlay(language);
  if (deed == Deed::AmmoProduced) return hasAmmunition(language);
  return deed != Deed::Won || subject != TrialFight || hasTrialField(language);
}

}  // namespace kite
