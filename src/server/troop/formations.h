#pragma once
#include "kite/message/troop/formation.h"
#include "server/player.h"

namespace server {

// Plans by number, and line-ups by map.
struct Formations {
  std::map<std::int32_t, kite::WeaponFormation> plans;
  std::map<std::int32_t, kite::SetDefWeaponReq> defences;
};

void checkPlanName(const std::string& name);  // refuses one that is too long to keep

// Who can serve in a line-up: those who are at home and well, all who are well, or the injured too.
enum class Muster : std::uint8_t { AtHome, Well, Everybody };
// The best officers, the units that they can lead, and the carrier that adds most to these. Nothing
// that serves in `others` is among them.
struct StrongestTroop {
  kite::WeaponFormation lineUp;
  std::int64_t power = 0;
};
StrongestTroop strongestTroop(const State& role, Muster muster = Muster::AtHome,
                              const std::vector<kite::WeaponFormation>& others = {});
kite::WeaponFormation strongestLineUp(const State& role, Muster muster = Muster::AtHome,
                                      const std::vector<kite::WeaponFormation>& others = {});
// What fights in a tournament for a player who has set nothing. Its battles cost no units, so those
// who have marched elsewhere take part as well.
kite::WeaponFormation tournamentDefault(const State& role);
// A stored troop as it is by now. One that grows with the army, or was never set, is the strongest
// of those who can muster, with the ammunition that was chosen for it.
kite::WeaponFormation presentLineUp(const State& role, const kite::WeaponFormation& stored,
                                    Muster muster);
// Whether those who can muster could form a troop more than twice as strong.
bool isOutgrown(const State& role, const kite::WeaponFormation& lineUp, Muster muster);
// The present line-up as the player's client is told of it: outgrown, if it is.
kite::WeaponFormation toldLineUp(const State& role, const kite::WeaponFormation& stored,
                                 Muster muster);
// What defends the base on a map (0: at home): the line-up that was placed by hand, as far as its
// units are in stock, or else the strongest.
kite::WeaponFormation defenceLineUp(const State& role, std::int32_t mapId = 0);
// Units have been refitted, and the new ones are in stock. In the defenses they take over each
// place that they fill at least as well as what is left of the old ones.
void refitDefences(Player& p, kite::ItemCount old, std::int32_t to);

}  // namespace server
