#pragma once
#include <array>

#include "kite/rule/campaign/fight.h"

namespace kite {

// The record of a fight as it is shown. Whatever the record says, places lie within the formation,
// no squad loses more than it has, and there are few enough beats to watch.
struct FightScript {
  static constexpr std::size_t mostBeats = 22;
  static constexpr std::int32_t attacker = 0, defender = 1;

  struct Place {
    std::int32_t id = 0, kind = TankKind;
    std::int64_t amount = 0, left = 0;  // before and after the fight; 0: the place is empty
  };
  // What strikes one place during a beat. Places count from 0.
  struct Shot {
    std::int32_t side = attacker;  // the one that fires
    std::int32_t from = 0, to = 0;
    bool critical = false;
    std::int64_t damage = 0;
    std::int64_t left = 0;  // units there afterwards
  };
  // One salvo, or in a long fight several that follow each other.
  struct Beat {
    std::int32_t round = 1;
    std::vector<Shot> shots;
  };

  explicit FightScript(const FightRecord& record);
  // The units of a side: total(side, &Place::left).
  std::int64_t total(std::int32_t side, std::int64_t Place::* count) const;

  std::array<std::array<Place, troopPlaces>, 2> places;
  std::vector<Beat> beats;  // none: there is nothing to play
};

// A count of a record, within what can be shown and added up.
std::int64_t credible(std::int64_t count);

}  // namespace kite
