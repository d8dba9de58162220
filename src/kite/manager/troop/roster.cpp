/*
 * Answers which officers and carriers a troop can be given. The Roster defaults work everything
 * out by scanning officers() and carriers() on each call and keep nothing between calls. OwnRoster
 * instead passes the questions to CommanderListManager and ShipManager, which hold the player's
 * data.
 */
#include "kite/manager/troop/roster.h"

#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/rule/campaign/fight.h"

namespace kite {
namespace {

class OwnRoster final : public Roster {
  static CommanderListManager& staff() { return the<CommanderListManager>(); }
  static ShipManager& fleet() { return the<ShipManager>(); }

  std::vector<OfficerView> officers() const override {
    return staff().getRecruited(OfficerKind::Combat, OfficerOrder::Picker);
  }
  std::optional<OfficerView> officer(std::int32_t id) const override {
    auto officer = staff().serving(id);
    // Keeps the lookup in line with officers(), which asks for combat officers only.
    return officer && !officer->isLogistics() ? officer : std::nullopt;
  }
  bool isBusy(std::int32_t officerId, Formation purpose) const override {
    return staff().getCommanderRenMingData(officerId, purpose);
  }
  Ids bestOfficers(Formation purpose, const Taken& taken) const override {
    return staff().getCommanderCanFightList(purpose, taken);
  }
  std::int64_t addedCapacity(const Ids& officerIds) const override {
    return staff().getCommanderDaiBingCount(officerIds);
  }

  std::vector<Carrier> carriers(AttackType type) const override {
    using Order = ShipManager::Order;
    const auto order = type == AttackType::March ? Order::HomeFirst : Order::Power;
    // A ship for which carrier() gives nothing is left out; the rest keep the chosen order.
    std::vector<Carrier> all;
    for (const auto& ship : fleet().getShipDatasInOrder(order))
      if (auto one = carrier(ship.index)) all.push_back(std::move(*one));
    return all;
  }
  std::optional<Carrier> carrier(std::int32_t index) const override {
    return fleet().carrier(index);
  }
  std::int32_t strongestCarrier(AttackType type, const Taken& taken) const override {
    using Which = ShipManager::Which;
    // A march can only take a carrier that is at home; for other attack types its whereabouts do
    // not matter.
    return fleet().getMaxPowerShipIndex(type == AttackType::March ? Which::AtHome : Which::All,
                                        taken);
  }
  std::int32_t roomiestCarrier(AttackType type) const override {
    return fleet().getMaxRateShipIndex(type);
  }
  std::int32_t leadingCarrier(std::int32_t wanted, AttackType type) const override {
    return fleet().getFreeShip(wanted, type);
  }
};

template <class Worth>
std::int32_t bestIndex(const std::vector<Carrier>& carriers, Worth worth) {
  // max_element gives the first of equals, so list order settles ties: worths 5, 9, 9 pick the
  // second carrier. An empty list gives 0, the index for none.
  const auto best = std::ranges::max_element(carriers, {}, worth);
  return best == carriers.end() ? 0 : best->data.index;
}

}  // namespace

std::optional<OfficerView> Roster::officer(std::int32_t id) const {
  for (auto& officer : officers())
    if (officer.info.id == id) return officer;
  return {};
}

// The purpose plays no part here. Walks down the rating and skips taken officers: with eight
// officers, the best one taken and six places, ranks 2 to 7 are returned.
Roster::Ids Roster::bestOfficers(Formation, const Taken& taken) const {
  auto all = officers();
  CommanderListManager::sort(all, OfficerOrder::Rating);
  Ids ids;
  for (const auto& officer : all)
    if (!taken.contains(officer.info.id) && ids.size() < troopPlaces)
      ids.push_back(officer.info.id);
  return ids;
}

// Goes through the officers, not the ids, so an id given twice counts once and an unknown id adds
// nothing.
std::int64_t Roster::addedCapacity(const Ids& officerIds) const {
  std::int64_t sum = 0;
  for (const auto& officer : officers())
    if (std::ranges::count(officerIds, officer.info.id) > 0) sum += capacityOf(officer);
  return sum;
}

// Searches the list for AttackType::Fight, so a carrier listed only for another type is not found.
std::optional<Carrier> Roster::carrier(std::int32_t index) const {
  for (auto& carrier : carriers(AttackType::Fight))
    if (carrier.data.index == index) return carrier;
  return {};
}

std::int32_t Roster::strongestCarrier(AttackType type, const Taken& taken) const {
  auto free = carriers(type);
  // Taken carriers must go before the comparison; if none is left, the result is 0.
  std::erase_if(free, [&](auto& carrier) { return taken.contains(carrier.data.index); });
  return bestIndex(free, strengthUnder);
}

std::int32_t Roster::roomiestCarrier(AttackType type) const {
  return bestIndex(carriers(type), [](auto& carrier) { return getShipRate(carrier); });
}

// Being found by carrier() is enough to go. Otherwise the strongest one leads, with no carrier
// counted as taken.
std::int32_t Roster::leadingCarrier(std::int32_t wanted, AttackType type) const {
  return carrier(wanted) ? wanted : strongestCarrier(type, {});
}

const Roster& ownRoster() {
  // Built on the first call and shared by all callers, so the returned reference stays valid
  // between calls.
  static const OwnRoster own;
  return own;
}

}  // namespace kite
