/*
 * Keeps each player's three tournament troops and war points, and runs the shop where the points
 * are spent. Only the troops' settings are stored: presentTroops works out the growing ones anew
 * at each reading, and display, changes and battles all go through it. Tournaments register their
 * goods with sellsForWarPoints, and buy looks through these shelves for the key.
 */
#include "server/war/conquest.h"

#include "kite/message/corps/war.h"
#include "kite/message/war/conquest.h"
#include "kite/rule/corps/war.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"

namespace server {
namespace {

constexpr std::int32_t mostTroops = 3;

struct TournamentTroops {
  // A number that is missing here is a troop that was not set; an empty troop is never stored.
  std::map<std::int32_t, CorpsWarTroop> set;
};

// Kept with the player and not with a run, so points outlast the tournament that paid them.
struct WarPoints {
  std::int64_t points = 0;
};

struct WarPurchases {
  std::map<std::int32_t, std::int32_t> counts;
};

struct WarShelf {
  // Purchases are counted in the run of this event, which is how the limits start afresh with each
  // run.
  EventId event;
  std::function<std::vector<WarOffer>()> offers;
};
std::vector<WarShelf>& shelves() {
  static std::vector<WarShelf> all;
  return all;
}

// The troops as they are by now, wherever their units are: the battles cost none. Those placed by
// hand keep their units; the others grow with what is left of the army, one after the other.
std::map<std::int32_t, CorpsWarTroop> presentTroops(const State& role) {
  // Works on a copy, so the stored settings stay untouched. If 1 and 3 grow and 2 was placed by
  // hand, the units of 2 are reserved first, then 1 takes the best of the rest, and 3 what
  // remains. Growth and ammunition stay as they were chosen.
  auto troops = role.get<TournamentTroops>().set;
  std::vector<WeaponFormation> formed;
  for (const auto& [number, troop] : troops)
    if (troop.growth != GrowsWithArmy) formed.push_back(formationOf(troop));
  for (auto& [number, troop] : troops) {
    if (troop.growth != GrowsWithArmy) continue;
    const auto best = strongestLineUp(role, Muster::Everybody, formed);
    troop.unitList = best.unitList;
    troop.generalUnitList = best.generalUnitList;
    troop.shipIndex = best.shipIndex;
    formed.push_back(best);
  }
  return troops;
}

ConquestArmyInfoRsp troopsOf(const Player& p) {
  auto set = presentTroops(p.state());
  for (auto& [number, troop] : set) {
    const auto& pieces = p.read<Ammunition>().pieces;
    const auto piece = pieces.find(std::int32_t(troop.ammoInfo.value));
    troop.ammoNjd = piece == pieces.end() ? 0 : piece->second.value1;
  }
  // Indexing adds an empty troop to the local copy for a number that is not set, so the answer
  // always has three.
  const auto &one = set[1], &two = set[2], &three = set[3];
  return {one.unitList,    one.generalUnitList, one.shipIndex,       one.ammoInfo,
          one.ammoNjd,     two.unitList,        two.generalUnitList, two.shipIndex,
          two.ammoInfo,    two.ammoNjd,         three.unitList,      three.generalUnitList,
          three.shipIndex, three.ammoInfo,      three.ammoNjd,       one.growth,
          two.growth,      three.growth};
}

// An empty troop gives its units back to the other two. A troop that grows with the army makes do
// with what the others leave, so only its ammunition can be in the way.
ConquestArmyModifyRsp setTroop(Player& p, const ConquestArmyModifyReq& request) {
  if (request.index < 1 || request.index > mostTroops) refuse(Code::Impossible);
  const auto troop = warTroopIn(request);
  // Has to be read before the troop is erased: checkLineUp gets the units that held this place so
  // far.
  const auto stored = presentTroops(p.state())[request.index].unitList;
  auto& set = p.get<TournamentTroops>().set;
  set.erase(request.index);
  std::vector<WeaponFormation> others;
  // A growing troop is passed on with its ammunition alone, so that its units are free for the
  // troop being set.
  for (const auto& [number, other] : set)
    others.push_back(other.growth == GrowsWithArmy ? WeaponFormation{.ammoInfo = other.ammoInfo}
                                                   : formationOf(other));
  checkLineUp(p.state(), formationOf(troop), stored, others);
  if (!troop.unitList.empty()) set[request.index] = troop;
  p.push(troopsOf(p));
  return withWarTroop(presentTroops(p.state())[request.index],
                      ConquestArmyModifyRsp{.index = request.index});
}

ConquestStoreInfoRsp storeOf(const Player& p) {
  ConquestStoreInfoRsp store{p.read<WarPoints>().points};
  for (const auto& [event, offers] : shelves())
    for (const auto& [key, count] : readRun<WarPurchases>(p.world, p.id, event).counts)
      store.buyList.push_back({key, count});
  return store;
}

// The limit and the points may be used up exactly. With a limit of 5 the fifth purchase passes and
// the sixth is refused; 300 points pay a price of 300 and leave 0.
ConquestStoreBuyRsp buy(Player& p, std::int32_t key) {
  for (const auto& [event, offers] : shelves()) {
    for (const auto& offer : offers()) {
      if (offer.key != key) continue;
      auto& bought = ofRun<WarPurchases>(p, event).counts[key];
      if (++bought > offer.limit) refuse(Code::WarGoodsSoldOut);
      auto& points = p.get<WarPoints>().points;
      if ((points -= offer.price) < 0) refuse(Code::TooFewWarPoints);
      give(p, offer.item.id, offer.item.count);
      return {points, key, bought};
    }
  }
  refuse(Code::Impossible);
}

const Feature tournamentTroopsAndShop([] {
  answer<ConquestArmyInfoReq>([](Player& p, auto&) { return troopsOf(p); });
  answer<ConquestArmyModifyReq>(setTroop);
  answer<ConquestStoreInfoReq>([](Player& p, auto&) { return storeOf(p); });
  answer<ConquestStoreBuyReq>([](Player& p, auto& m) { return buy(p, m.key); });
  command("warPoints", [](Player& p, const Words& words) { earnWarPoints(p, words.number(0)); });
});

}  // namespace

// The default stands in only if no troop at all is set, and only as number 1. Otherwise an unset
// number yields an empty line-up.
WeaponFormation tournamentLineUp(const State& role, std::int32_t number) {
  auto set = presentTroops(role);
  if (set.empty() && number == 1) return tournamentDefault(role);
  return formationOf(set[number]);
}

// Troops that cannot stand are left out but the others keep their numbers, so the keys can be 1
// and 3.
std::map<std::int32_t, Troop> tournamentTroops(const State& role) {
  std::map<std::int32_t, Troop> troops;
  for (std::int32_t number = 1; number <= mostTroops; ++number) {
    auto troop = troopOf(role, tournamentLineUp(role, number));
    if (troop.stands()) troops[number] = std::move(troop);
  }
  return troops;
}

void earnWarPoints(Player& p, std::int64_t points) {
  if (points != 0) p.get<WarPoints>().points += points;
}

void tellOfFlowers(Player& p, std::int64_t points) {
  constexpr std::int32_t flowersMail = 1715;
  if (points != 0) sendMail(p, {flowersMail, {points}});
}

// Seeding the dice with the side makes the amount repeatable. A draw of 37 gives 370; a world that
// is not populated bets nothing.
std::int64_t standInFlowers(const World& world, std::int64_t side) {
  if (!isPopulated(world)) return 0;
  Dice dice{std::uint64_t(side)};
  return dice.between(12, 90) * 10;
}

void sellsForWarPoints(EventId event, std::function<std::vector<WarOffer>()> offers) {
  shelves().push_back({event, std::move(offers)});
}

}  // namespace server
