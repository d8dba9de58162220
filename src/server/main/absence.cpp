#include "server/main/absence.h"

#include "kite/message/main/notices.h"
#include "kite/rule/bag/item.h"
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

constexpr double shortestReported = 1800;
constexpr std::size_t mostEnemies = 10;

bool isAway(Player& p) { return isHuman(p.id) && !isOnline(p.world, p.id); }

std::vector<KeyInt64> amounts(const std::map<std::int32_t, std::int64_t>& counts) {
  std::vector<KeyInt64> list;
  for (const auto& [id, count] : counts)
    if (count > 0) list.push_back({id, count});
  return list;
}

void noteRaid(Player& attacker, Player& victim, MarchingTroop&, Clash& fought) {
  if (!isAway(victim)) return;
  auto& absence = victim.get<Absence>();
  const auto& name = attacker.role.jueSeMing;
  if (std::ranges::count(absence.enemies, name) == 0 && absence.enemies.size() < mostEnemies)
    absence.enemies.push_back(name);
  const auto& report = fought.report;
  for (const auto& loss : report.fight.defLoseList) absence.lostUnits[loss.id] += loss.num;
  for (const auto& [id, count] : {ItemCount{ITEM_GEM, report.baoshi},
                                  {ITEM_IRON, report.tie},
                                  {ITEM_PETROLEUM, report.you},
                                  {ITEM_COPPER, report.tong},
                                  {ITEM_SILICON, report.gui}})
    absence.lostResources[id] += count;
}

const Feature offlineReport([] {
  raidWatchers().push_back(noteRaid);
  answer<OfflineStatDataReq>([](Player& p, auto&) {
    auto away = std::exchange(p.get<Absence>(), {});
    // Mines that have yielded nothing in that time stood still, which is news as well.
    if (away.enemies.empty() && away.seconds < shortestReported) return;
    p.push(OfflineStatDataRsp{away.mined[ITEM_GEM], away.mined[ITEM_IRON], away.mined[ITEM_COPPER],
                              away.mined[ITEM_PETROLEUM], away.mined[ITEM_SILICON], fullLoads(p),
                              away.enemies, amounts(away.lostUnits), amounts(away.lostResources)});
  });
});

}  // namespace

void noteMining(Player& p, double seconds) {
  if (isAway(p)) p.get<Absence>().seconds += seconds;
}

void noteMined(Player& p, std::int32_t resource, std::int64_t amount) {
  if (isAway(p)) p.get<Absence>().mined[resource] += amount;
}

}  // namespace server
