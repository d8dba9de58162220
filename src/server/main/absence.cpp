/*
 * Collects what befalls a human role while it is offline and hands it over as one report. Attacks
 * reach noteAttack through the fight watchers, and the mines report their working time and yield
 * through noteMining and noteMined. All three write to the role's Absence and ignore roles that
 * are online. The client's request takes the record out and leaves an empty one for the next
 * absence.
 */
#include "server/main/absence.h"

#include "kite/message/main/notices.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/world/tile_map.h"
#include "server/answer.h"
#include "server/world/mines.h"
#include "server/world/site.h"

namespace server {

struct Absence {
  double seconds = 0;
  std::map<std::int32_t, std::int64_t> mined, lostUnits, lostResources;
  std::vector<std::string> enemies;
};

namespace {

using namespace GameDef;

// Compared with the seconds the mines have worked, so half an hour of mining is enough for a
// report.
constexpr double shortestReported = 1800;
constexpr std::size_t mostEnemies = 10;

bool isAway(const World& world, RoleId id) { return isHuman(id) && !isOnline(world, id); }

std::vector<KeyInt64> amounts(const std::map<std::int32_t, std::int64_t>& counts) {
  std::vector<KeyInt64> list;
  for (const auto& [id, count] : counts)
    if (count > 0) list.push_back({id, count});
  return list;
}

// At home or elsewhere: a garrison and a gatherer are attacked as well.
void noteAttack(World& world, const Clash& fought) {
  const auto& report = fought.report;
  if (!isAway(world, report.defId)) return;
  Player victim(world, report.defId);
  auto& absence = victim.get<Absence>();
  // An attacker is listed once, however often he comes. When ten names are listed, the losses of
  // further attacks are still added up below.
  if (std::ranges::count(absence.enemies, report.atkName) == 0 &&
      absence.enemies.size() < mostEnemies)
    absence.enemies.push_back(report.atkName);
  for (const auto& loss : report.fight.defLoseList) absence.lostUnits[loss.id] += loss.num;
  if (report.mapId != WorldMap) return;  // what a war has lent a base is not the player's own
  for (const auto& [id, count] : {ItemCount{ITEM_GEM, report.baoshi},
                                  {ITEM_IRON, report.tie},
                                  {ITEM_PETROLEUM, report.you},
                                  {ITEM_COPPER, report.tong},
                                  {ITEM_SILICON, report.gui}})
    absence.lostResources[id] += count;
}

const Feature offlineReport([] {
  fightWatchers().push_back(noteAttack);
  answer<OfflineStatDataReq>([](Player& p, auto&) {
    // The record is emptied before the check, so a short absence is dropped and not added to the
    // next one.
    auto away = std::exchange(p.get<Absence>(), {});
    // Mines that have yielded nothing in that time stood still, which is news as well.
    if (away.enemies.empty() && away.seconds < shortestReported) return;
    // Reading a resource that was never mined adds a 0 to this local copy only.
    p.push(OfflineStatDataRsp{away.mined[ITEM_GEM], away.mined[ITEM_IRON], away.mined[ITEM_COPPER],
                              away.mined[ITEM_PETROLEUM], away.mined[ITEM_SILICON], fullLoads(p),
                              away.enemies, amounts(away.lostUnits), amounts(away.lostResources)});
  });
});

}  // namespace

void noteMining(Player& p, double seconds) {
  if (isAway(p.world, p.id)) p.get<Absence>().seconds += seconds;
}

void noteMined(Player& p, std::int32_t resource, std::int64_t amount) {
  if (isAway(p.world, p.id)) p.get<Absence>().mined[resource] += amount;
}

}  // namespace server
