#pragma once
#include "kite/message/service/report.h"
#include "kite/rule/bag/item.h"
#include "server/duel.h"

// The reports in a player's mail.
namespace server {

// Where officers and carriers are looked up, if not in the roles of the troops' owners.
struct DuelOwners {
  const State *attacker = nullptr, *defender = nullptr;
};
// Both sides of a duel as a report shows them. The troops are those that went into it.
kite::ArenaReportDetail describeDuel(const World& world, const Troop& attacker,
                                     const Troop& defender, const Duel& duel,
                                     DuelOwners owners = {});
// Why a side has lost, as its copy of the report says: rows of ZhanBaoFenXiCfg. A feature that
// knows a reason of its own writes it into the report; the others are seen from the two troops.
enum LoseReason : std::int32_t {
  TooFewUnits = 1,
  NoOfficers,
  Outclassed,
  OutgrownDefence,
  NobodyAtHome,
  TooFewInArena
};
// The report as one of the two sides reads it.
kite::ArenaReportDetail ownCopyOf(kite::ArenaReportDetail fight, bool isAttacker);

// Gives a copy to each side that is a human player, and to the owner of a base that a garrison has
// saved. The items and the merit in it are the attacker's.
void fileFightReport(World& world, const kite::FightReportDetail& report);
// A battle report in that role's mail; null if there is none with this id.
const kite::FightReportDetail* findFightReport(const World& world, RoleId owner, std::int64_t id);
// Files it as read and returns it with its id and time.
kite::ScoutReportDetail fileScoutReport(Player& p, kite::ScoutReportDetail report);

// Writes resources into the fields that fight and scout reports have for them.
template <class Report>
void describeLoot(const std::vector<kite::ItemCount>& loot, Report& report) {
  using namespace kite::GameDef;
  const std::pair<std::int32_t, std::int64_t*> fields[] = {{ITEM_GEM, &report.baoshi},
                                                           {ITEM_IRON, &report.tie},
                                                           {ITEM_PETROLEUM, &report.you},
                                                           {ITEM_COPPER, &report.tong},
                                                           {ITEM_SILICON, &report.gui}};
  for (const auto& item : loot)
    for (const auto& [id, amount] : fields)
      if (item.id == id) *amount = item.count;
}

// Fills the units, officers and power of a scout report.
void describeDefender(const World& world, const Troop& troop, kite::ScoutReportDetail& report);

}  // namespace server
