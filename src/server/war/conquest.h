#pragma once
#include "kite/config/table.h"
#include "kite/core/item_count.h"
#include "server/calendar.h"
#include "server/duel.h"

// What the cross-server tournaments have in common: the three troops that a player sets for them,
// and the points that they pay.
namespace server {

// The troops that stand ready, by number, with the units that they were set with. Whoever has set
// none, as all stand-ins, fields the strongest line-up as the first.
std::map<std::int32_t, Troop> tournamentTroops(const State& role);
kite::WeaponFormation tournamentLineUp(const State& role, std::int32_t number);

void earnWarPoints(Player& p, std::int64_t points);
// Mails the player that their flowers have won these points, which they had not claimed.
void tellOfFlowers(Player& p, std::int64_t points);

// What the stand-ins bet on one side of a match. The same number always brings the same.
std::int64_t standInFlowers(const World& world, std::int64_t side);

// One shop sells the goods of every tournament. Their keys differ, and each run of the tournament
// sells them anew.
struct WarOffer {
  std::int32_t key = 0;
  kite::ItemCount item;
  std::int64_t price = 0;
  std::int32_t limit = 0;
};
// All rows of a shop's table.
template <class Row>
std::vector<WarOffer> offersOf() {
  std::vector<WarOffer> offers;
  for (const auto& row : kite::config<Row>())
    offers.push_back({row.id, row.item, row.price, row.limit});
  return offers;
}
void sellsForWarPoints(EventId event, std::function<std::vector<WarOffer>()> offers);

}  // namespace server
