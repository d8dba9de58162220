/*
 * Drives a war for cities from stage to stage on either map and pays out what it earned.
 * changeStage notes when the fighting begins and, once the stage is 0, runs endWar, which stands
 * the troops down, ranks the merit and settles with each human who took part; then it refreshes
 * the cities and tells everyone online. Merit flows in through addCityMerit into the run of the
 * current event, and boards and settlements are derived from it. A settlement waits with the
 * player until claimed, and an unclaimed one is mailed before the next replaces it.
 */
#include <algorithm>
#include <set>

#include "kite/message/main/main.h"
#include "kite/rule/activity/task/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/city/merit.h"
#include "kite/rule/item_sum.h"
#include "server/activity/ranks.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/city/cities.h"
#include "server/commander/energy.h"
#include "server/deeds.h"
#include "server/main/reminders.h"
#include "server/names.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/world/map.h"
#include "server/world/map_war.h"

// The course of a city war on either map: its start, the merit that is earned, and the settlement.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t warEnergy = 10;      // attacks of a war that cost no ordinary energy
constexpr std::int64_t garrisonMerit = 50;  // for each that came or fought since the last war
constexpr std::int64_t meritPageSize = 50;

struct CityMerit {
  std::int64_t merit = 0, destroyed = 0;
  std::int32_t wins = 0;
  double earnedAt = 0;  // the last of it
};
// corpsMerits is a sum of its own, since adding up the members' merits later would credit a corps
// with what newcomers earned elsewhere.
struct CityWarRun {
  double begun = never;  // the fighting
  std::map<RoleId, CityMerit> merits;
  std::map<std::int64_t, std::int64_t> corpsMerits;  // whoever leaves takes none of it along
  std::vector<RoleId> settlers;                      // who has moved onto the cross-server map
};
// The garrisons that stood at the end of the last war, with their power.
struct CityVeterans {
  std::int64_t id = 0;  // the event
  std::map<std::int64_t, std::int64_t> troops;
};
struct CityChampions {
  std::int64_t id = 0;  // the event
  std::vector<std::string> names;
};

struct EnergyPurchases {
  std::int32_t count = 0;
};

struct CitySettlement {
  CityRewardInfoRsp record;
  bool isClaimed = false;
};
struct CityWarrior {
  std::map<std::int32_t, CitySettlement> settlements;  // the last one of each map
  std::map<std::int32_t, std::int32_t> energyRuns;     // the war whose energy was handed out
};

const CityWarRun& runOn(const World& world, std::int32_t mapId) {
  return readRun<CityWarRun>(world, cityWarOn(mapId));
}

// Ties go by earnedAt: of two players with 300 merit, the one who got there first ranks higher.
Board meritBoard(const World& world, std::int32_t mapId) {
  std::vector<Ranked> entries;
  const auto& merits = runOn(world, mapId).merits;
  for (const auto& [id, earned] : merits) entries.push_back({id, earned.merit});
  return firstComeFirst({std::move(entries)}, [&](RoleId id) { return merits.at(id).earnedAt; });
}

std::vector<CityMeritRow> playerRows(const World& world, const CityMeritListReq& m) {
  std::vector<CityMeritRow> rows;
  const auto ranks = meritBoard(world, m.mapId);
  for (const auto& [id, merit, rank] : ranks.page(m.page, meritPageSize)) {
    const auto& role = roleAt(world, id);
    rows.push_back({id, rank, role.jueSeMing, role.zhanDouLi, merit,
                    runOn(world, m.mapId).merits.at(id).wins});
  }
  return rows;
}

// A corps can be gone before the list is asked for, and corps 0 collects the merit of players
// without one. Both are dropped here, which the lookup by at further down relies on.
std::vector<CityMeritRow> corpsRows(const World& world, const CityMeritListReq& m) {
  std::vector<Ranked> entries;
  for (const auto& [id, merit] : runOn(world, m.mapId).corpsMerits)
    if (world.all<Corps>().find(id)) entries.push_back({id, merit});
  std::vector<CityMeritRow> rows;
  const auto ranks = boardOfCorps(world, std::move(entries));
  for (const auto& [id, merit, rank] : ranks.page(m.page, meritPageSize)) {
    const auto& corps = world.all<Corps>().at(id);
    rows.push_back({id, rank, corps.name, corpsPower(world, corps), merit});
  }
  return rows;
}

bool settlementWaits(const Player& p, std::int32_t mapId) {
  const auto& all = p.read<CityWarrior>().settlements;
  return all.contains(mapId) && !all.at(mapId).isClaimed;
}

// Needs a stored settlement for the map, which settlementWaits tells. Prizes that depend on the
// run use the openTimes in the record, so a late claim still pays by the war it belongs to.
void claimSettlement(Player& p, std::int32_t mapId) {
  auto& [record, isClaimed] = p.get<CityWarrior>().settlements.at(mapId);
  isClaimed = true;
  giveAll(p, fromRewardList(record.gxWpList));
  giveAll(p, fromRewardList(record.gjWpList));
  giveAll(p, getPaiHangJiangLiCfg(mapId, record.rank, record.openTimes));
  if (record.isLeader == 1)
    giveAll(p, cityPrize(record.cityId, CityPrize::Leader, record.openTimes));
  payContribution(p, record.gx);
}

// The player needs an entry in this run's merits, and standDown must have added the garrison merit
// already, as the amounts are fixed in the record here and only paid out by claimSettlement.
void settle(Player& p, std::int32_t mapId, std::int32_t rank) {
  const auto& earned = runOn(p.world, mapId).merits.at(p.id);
  CityRewardInfoRsp record{.type = mapId,
                           .openTimes = stageOf(p.world, cityWarOn(mapId)).run,
                           .gx = meritContribution(earned.merit),
                           .gj = earned.merit,
                           .jg = earned.destroyed,
                           .rank = rank};
  // Whoever changes corps during the war shares in the cities of neither.
  const auto corpsId = sharesIn(p, runOn(p.world, mapId).begun) ? p.role.junTuanId : 0;
  std::vector<ItemCount> shares;
  const ChengShiCfg* led = nullptr;
  for (const auto* city : citiesOf(p.world, corpsId)) {
    if (city->kuafu != mapId || !getCityShuXingCfg(city->id)) continue;
    addItems(shares, cityPrize(city->id, CityPrize::Members, record.openTimes));
    // Whoever leads several cities is rewarded for one, that of the highest level. With levels 3,
    // 7 and 7 the first 7 stays, since only a greater level replaces it.
    if (cityRecord(p.world, city->id).leader == p.id && (!led || city->lvl > led->lvl)) led = city;
  }
  if (rank == 0 && shares.empty()) return;
  record.gxWpList = asRewardList(shares);
  record.gjWpList = meritCrates(earned.merit);
  record.cityId = led ? led->id : 0;
  record.isLeader = led != nullptr;
  // Has to come before the assignment below, because claimSettlement pays from the stored record,
  // which is still that of the former war here.
  if (settlementWaits(p, mapId))
    mailUnclaimed(p, p.world.now, {formerWarMail}, [&] { claimSettlement(p, mapId); });
  p.get<CityWarrior>().settlements[mapId] = {record};
  p.push(RewardReminderDrawNotify{.id = cityRewardId(mapId), .state = 0});
  p.push(record);
}

// Occupations end with the war, and so does every stay on the cross-server map.
void standDown(World& world, std::int32_t mapId) {
  constexpr std::int32_t notTakenMail = 1503;
  auto& veterans = world.all<CityVeterans>().put(cityWarOn(mapId)).troops;
  const auto former = std::exchange(veterans, {});
  for (const auto& city : config<ChengShiCfg>()) {
    if (city.kuafu != mapId) continue;
    for (const auto id : troopsAt(world, mapId, tileOf(city))) {
      auto& march = world.all<MarchingTroop>().change(id);
      // The power is noted for the next war in the same step. Troop 7 that stood here with 9000
      // power last time and still has 9000 earns nothing; with 8500, or as a newcomer, it earns
      // its owner 50 merit.
      const auto power = veterans[id] = march.troop.power();
      Player owner(world, march.roleId);
      if (!former.contains(id) || former.at(id) != power) addCityMerit(owner, mapId, garrisonMerit);
      if (march.kind == TROOP_FIGHT_CITY)
        sendMail(owner, {.cfgId = notTakenMail, .args = {MailArgument::nameOf(city.id)}});
      // On the world map only troops of the kind TROOP_FIGHT_CITY leave and the others remain in
      // their city; on the cross-server map all leave.
      if (mapId != WorldMap || march.kind == TROOP_FIGHT_CITY) sendHome(world, march);
    }
  }
  // All troops come home first, or garrisons would read that their host has moved away.
  const auto settlers = runOn(world, mapId).settlers;
  for (const auto leave : {bringHome, leaveMap}) {
    for (const auto id : settlers) {
      Player settler(world, id);
      leave(settler, mapId);
    }
  }
}

void endWar(World& world, std::int32_t mapId) {
  // Comes first because it still hands out garrison merit, which has to count in the board below.
  standDown(world, mapId);
  auto& champions = world.all<CityChampions>().put(cityWarOn(mapId)).names = {};
  const Board board = meritBoard(world, mapId);
  for (const auto& [id, merit, rank] : board.page(1, 3))
    champions.push_back(roleAt(world, id).jueSeMing);
  // Also for those who fought without earning merit, since they share in the cities.
  for (const auto& [id, earned] : std::map(runOn(world, mapId).merits)) {
    if (!isHuman(id)) continue;
    Player p(world, id);
    settle(p, mapId, board.rankOf(id));
  }
  // A set, so that a corps with several cities has its offices filled once.
  std::set<std::int64_t> holders;
  for (const auto& record : world.all<CityRecord>()) holders.insert(record.holder);
  for (const auto id : holders)
    if (const auto* corps = world.all<Corps>().find(id)) fillOffices(world, *corps);
}

CityWarStateNotify warStateFor(const Player& p, std::int32_t mapId) {
  const auto event = cityWarOn(mapId);
  return {mapId, isCityWar(p.world, mapId),
          std::int64_t(stageBegins(p.world, event, fightingStage(mapId))),
          std::int64_t(stageEnds(p.world, event, fightingStage(mapId))),
          readRun<EnergyPurchases>(p.world, p.id, event).count};
}

void sellWarEnergy(Player& p, std::int32_t mapId) {
  if (!isCityWar(p.world, mapId)) refuse(Code::CityWarNotOn);
  auto& bought = ofRun<EnergyPurchases>(p, cityWarOn(mapId)).count;
  // The count picks the offer: the first purchase of a war uses row 1, the second row 2, so the
  // price follows the table.
  const auto& offer = requiredRow<CsNengLiangCfg>(++bought);
  take(p, ITEM_GOLD, offer.cost);
  warEnergyOf(p, mapId) += offer.count;
  p.push(warStateFor(p, mapId));
}

void tellWar(Player& p, std::int32_t mapId) {
  const auto stage = stageOf(p.world, cityWarOn(mapId));
  const bool isWar = isCityWar(p.world, mapId);
  auto& energy = warEnergyOf(p, mapId);
  if (!isWar) energy = 0;
  // Told many times during a war, the player gets the energy once: in run 4 the first call finds
  // another number, stores 4 and sets the energy, and later calls find 4. isWar is tested first,
  // or a call before the fighting would use up the run.
  if (isWar && std::exchange(p.get<CityWarrior>().energyRuns[mapId], stage.run) != stage.run)
    energy = warEnergy;
  p.push(warStateFor(p, mapId));
  if (mapId == WorldMap) return;
  std::set<std::string> servers;
  for (const auto& corps : p.world.all<Corps>()) servers.insert(serverNameOf(corps));
  // Between wars the number is that of the coming one: run 4 gives 4 while it lasts and 5 once the
  // state is back at 0.
  const auto edition = stage.run + (stage.state == 0);
  p.push(HkfActInfoNotity{stage.state, edition, {servers.begin(), servers.end()}});
}

// Center cities have to be repaired, as stand-in chiefs do by the next war. All others recover with
// each war.
void recover(World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  const auto* corps = world.all<Corps>().find(record.holder);
  // True where repairs are left to the holder. A center city without a holding corps counts as
  // such too and keeps its damage.
  const bool isRepaired = hasStyle(city.id, ZhuChengShuXingCfg::Center) &&
                          !(corps && isStandIn(chiefOf(world, *corps)));
  if (record.robbed == 0 && (isRepaired || record.damage == 0)) return;
  auto& recovered = changeCity(world, city.id);
  recovered.robbed = 0;
  if (!isRepaired) recovered.damage = 0;
}

void changeStage(World& world, std::int32_t mapId, const Stage& stage) {
  // settle passes this time to sharesIn to tell who changed corps during the fighting.
  if (stage.state == fightingStage(mapId))
    ofRun<CityWarRun>(world, cityWarOn(mapId)).begun = world.now;
  // Occupations and troops have to be cleared before the cities are mustered and shown, or the
  // tiles would still tell of the war.
  if (stage.state == 0) endWar(world, mapId);
  if (mapId == WorldMap) stage.state == 0 ? seatRegulars(world) : closePubs(world);
  MapCityInfoNotify tiles{mapId};
  for (const auto& city : config<ChengShiCfg>()) {
    if (city.kuafu != mapId) continue;
    musterDefenders(world, city);
    recover(world, city);
    renewAlarmsAt(world, mapId, tileOf(city));  // attacks of a war that is over turn back
    tiles.infoList.push_back(tileInfoOf(world, city));
  }
  tell(world, {TopicKind::Map, mapId}, tiles);
  for (const auto& [id, presence] : std::map(world.online)) {
    Player p(world, id);
    tellWar(p, mapId);
  }
}

void greet(Player& p) {
  tellCityBonuses(p);
  tellWaitingTax(p);
  for (const auto mapId : {WorldMap, CrossServerMap}) {
    tellWar(p, mapId);
    if (settlementWaits(p, mapId)) p.push(p.read<CityWarrior>().settlements.at(mapId).record);
  }
}

const Feature cityWars([] {
  for (const std::int32_t mapId : {WorldMap, CrossServerMap}) {
    onStage(cityWarOn(mapId), [=](World& world, auto& stage) { changeStage(world, mapId, stage); });
    reminds(cityRewardId(mapId), {[=](const Player& p) { return settlementWaits(p, mapId); },
                                  [=](Player& p) { claimSettlement(p, mapId); }});
    sellsEnergy(cityEnergyKind(mapId), [=](Player& p) { sellWarEnergy(p, mapId); });
  }
  answer<HkfActInfoReq>([](Player& p, auto&) { greet(p); });
  answer<CityJoinInterReq>([](Player& p, auto& m) {
    corpsOf(p);
    joinCrossServerMap(p, m.pos);
    return CityJoinInterRsp{*basePos(p.state(), CrossServerMap)};
  });
  answer<CityMeritListReq>([](Player& p, auto& m) {
    return CityMeritListRsp{cityMap(m.mapId), m.type,
                            m.type == 0 ? playerRows(p.world, m) : corpsRows(p.world, m)};
  });
  answer<CityLastMeritListReq>([](Player& p, auto& m) {
    const auto* last = p.world.all<CityChampions>().find(cityWarOn(cityMap(m.mapId)));
    CityLastMeritListRsp answer{m.mapId, last ? last->names : std::vector<std::string>{}};
    for (auto& name : answer.infoList) name = nameToday(p.world, name);
    return answer;
  });
  answer<CityRewardInfoReq>([](Player& p, auto& m) {
    const auto& all = p.read<CityWarrior>().settlements;
    if (all.contains(m.type)) p.push(all.at(m.type).record);
  });
});

}  // namespace

std::int64_t& warEnergyOf(Player& p, std::int32_t mapId) {
  return mapId == WorldMap ? p.role.csNengLiang : p.role.kfcNengLiang;
}

void addCityMerit(Player& p, std::int32_t mapId, std::int64_t merit, std::int64_t destroyed,
                  std::int32_t wins) {
  did(p, Deed::CityMeritEarned, merit);
  auto& run = ofRun<CityWarRun>(p.world, cityWarOn(mapId));
  auto& earned = run.merits[p.id];
  // earnedAt moves only with merit above 0, so a fight that brings none does not cost anybody
  // their place among equals.
  earned = {earned.merit + merit, earned.destroyed + destroyed, earned.wins + wins,
            merit > 0 ? p.world.now : earned.earnedAt};
  // Goes to the corps of this moment; without one it adds up under 0.
  run.corpsMerits[p.role.junTuanId] += merit;
}

std::vector<KeyInt32> meritCrates(std::int64_t merit) {
  // Rounds down and then caps. If a crate took 100 merit, 250 would give 2 crates and 99 none, and
  // none means an empty list rather than a row with count 0.
  const auto crates = std::min(merit / meritPerCrate, mostMeritCrates);
  return crates > 0 ? std::vector{KeyInt32{meritCrate, std::int32_t(crates)}}
                    : std::vector<KeyInt32>{};
}

std::int64_t meritContribution(std::int64_t merit) {
  return std::min(merit / meritPerContribution, mostMeritContribution);
}

void payContribution(Player& p, std::int64_t points) {
  // Without a corps the points come as an item instead.
  p.role.junTuanId != 0 ? earnContribution(p, points) : give(p, ITEM_JUNTUAN_GONGXIAN, points);
}

std::int64_t cityMeritOf(const World& world, std::int32_t mapId, RoleId id) {
  const auto& merits = runOn(world, mapId).merits;
  return merits.contains(id) ? merits.at(id).merit : 0;
}

void joinCrossServerMap(Player& p, std::int32_t near) {
  if (!isRunning(p.world, crossCityWarEvent)) refuse(Code::CityWarNotOn);
  // Joining again changes nothing, so settlers gets one entry for each base that is placed.
  if (basePos(p.state(), CrossServerMap)) return;
  placeBase(p, CrossServerMap, freeTileNear(p.world, CrossServerMap, near));
  ofRun<CityWarRun>(p.world, crossCityWarEvent).settlers.push_back(p.id);
}

}  // namespace server
