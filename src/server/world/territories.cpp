/*
 * Runs the fights for towers, the daily output and the scans of the territories around them.
 * checkTower() serves as the check of the march kind and runs again on arrival; if the march then
 * beats the garrisons and the guards, passTower() changes the holder in the tower's Site, sends
 * stationed troops home and tells both corps. ManorDay keeps a player's claim, finds and donations
 * for one day, while ScanEnergy refills with time. The Feature at the end ties this to requests,
 * to the map and to changes of corps.
 */
#include "kite/core/find.h"
#include "kite/core/random.h"
#include "kite/message/world/manor.h"
#include "server/corps/corps.h"
#include "server/rows.h"
#include "server/service/reports.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

// The corps that holds a tower holds its territory. Its members claim the output once a day, and
// scan the territory's tiles for buried supplies.
namespace server {
namespace {

using namespace GameDef;

constexpr EventId event = YYHD_ACT_12145_ID;

// The stored points are out of date until energyNow() has counted them. They can exceed the
// maximum, because donate() adds to them without a cap.
struct ScanEnergy {
  std::int32_t points = 0;
  double countedAt = 0;  // 0: never, so it is full
  double lastScan = 0;
};

struct ManorDay {
  std::int32_t day = 0;
  bool hasClaimed = false;
  std::vector<std::int32_t> heldBefore;  // by the corps, when the player joined it today
  std::vector<ManorFind> finds;
  std::map<std::int32_t, std::int32_t> donations;
};

const JunTuanLingDiCfg& towerAt(std::int32_t pos) {
  const auto* row = config<JunTuanLingDiCfg>().find(tileMap().objectAt(pos));
  // refuse() mustn't return, because the next line dereferences the row.
  if (!row) refuse(Code::TargetGone);
  return *row;
}

// A corps that has been dissolved holds nothing.
ManorInfo holderOf(const World& world, std::int32_t tower) {
  const auto* site = findSite(world, WorldMap, tower);
  const auto* corps = site ? world.all<Corps>().find(site->holder) : nullptr;
  return corps ? ManorInfo{tower, corps->id, corps->name} : ManorInfo{tower};
}

// Without the test for 0, a player who has no corps would seem to hold each tower that nobody
// holds.
bool holdsTower(const Player& p, std::int32_t tower) {
  return p.role.junTuanId != 0 && holderOf(p.world, tower).corpsId == p.role.junTuanId;
}

// Goes by the Site alone and doesn't ask whether the corps still exists. That way the towers of a
// dissolved corps can still be found and freed, although holderOf() names nobody for them.
std::vector<const JunTuanLingDiCfg*> territoriesOf(const World& world, std::int64_t corpsId) {
  std::vector<const JunTuanLingDiCfg*> held;
  for (const auto& row : config<JunTuanLingDiCfg>())
    if (const auto* site = findSite(world, WorldMap, towerOf(row));
        site && corpsId != 0 && site->holder == corpsId)
      held.push_back(&row);
  return held;
}

// Those whose output of today the player has a share in.
std::vector<const JunTuanLingDiCfg*> sharedWith(const Player& p) {
  auto held = territoriesOf(p.world, p.role.junTuanId);
  const auto today = readToday<ManorDay>(p);
  // A tower that the corps takes after the player has joined isn't in heldBefore, so it counts at
  // once.
  std::erase_if(held, [&](auto* row) { return contains(today.heldBefore, row->id); });
  return held;
}

ManorBonusStateNotify bonusOf(const Player& p) {
  using Bonus = ManorBonusStateNotify;
  // One claim covers the whole day: a tower that is won after it brings nothing until tomorrow.
  if (readToday<ManorDay>(p).hasClaimed || territoriesOf(p.world, p.role.junTuanId).empty())
    return {Bonus::Nothing};
  return {sharedWith(p).empty() ? Bonus::FromTomorrow : Bonus::Waiting};
}

void recallFrom(World& world, std::int32_t pos) {
  recall(world, [=](auto& march) {
    return !march.isMoving && march.mapId == WorldMap && march.target == pos;
  });
}

void tellHolder(World& world, std::int32_t tower) {
  tell(world, {TopicKind::Server, homeServer}, ManorInfoNotify{{holderOf(world, tower)}});
}

void tellBonus(World& world, std::int64_t corpsId) {
  if (const auto* corps = world.all<Corps>().find(corpsId))
    tellEach(world, *corps, [](Player& member) { member.push(bonusOf(member)); });
}

// The tower and the mines of its territory.
std::vector<std::int32_t> placesOf(std::int32_t tower) {
  std::vector<std::int32_t> places{tower};
  for (const auto pos : tilesOfTerritory(towerAt(tower)))
    if (const auto* mine = tileMap().mineAt(pos); mine && mine->wzzd == ManorZone)
      places.push_back(pos);
  return places;
}

// The recall takes whoever is stationed on these tiles, so a victor must be stationed only after
// this call, or it would be sent home too. The holder changes before the messages go out, since
// they read it from the Site. A corpsId of 0 frees the tower, and tellBonus() finds no corps for
// it.
void passTower(World& world, std::int32_t tower, std::int64_t corpsId) {
  for (const auto pos : placesOf(tower)) recallFrom(world, pos);
  const auto former = std::exchange(changeSite(world, WorldMap, tower).holder, corpsId);
  tellHolder(world, tower);
  for (const auto concerned : {former, corpsId}) tellBonus(world, concerned);
}

// The player takes the tower for a corps, or gives it up.
void passTower(Player& p, std::int32_t tower, std::int64_t corpsId) {
  // tellOfLoss() finds the members concerned by their stationed troops, so it has to come before
  // the recall in the other passTower().
  if (const auto former = holderOf(p.world, tower).corpsId; former != 0)
    tellOfLoss(p, {former, towerAt(tower).id, WorldMap, placesOf(tower)});
  passTower(p.world, tower, corpsId);
}

Troop guardsOfTower(const JunTuanLingDiCfg& row) {
  return monsterTroop(row.id, row.name, placedUnits(row.guards));
}

void checkTower(Player& p, MarchingTroop& march) {
  const auto& row = towerAt(march.target);
  requireStage(p.world, event);
  if (march.mapId != WorldMap) refuse(Code::TargetGone);
  if (p.role.junTuanId == 0) refuse(Code::MapNeedsCorps);
  // The limit is for additional towers: if mostHeld is 3, a corps with three can still send troops
  // to its own but can't attack a fourth.
  if (!holdsTower(p, march.target) && std::ssize(territoriesOf(p.world, p.role.junTuanId)) >=
                                          settingsOf<LingDiCommonCfg>().mostHeld)
    refuse(Code::TooManyTerritories);
  // fightAt() takes the losses and the report's name and level of the target from these fields, so
  // they have to be set before a fight.
  march.targetId = row.id;
  march.targetName = row.name;
  march.targetLv = row.lvl;
}

// A troop attacks the corps that held the tower when it set out, or the guards alone, but nobody
// who has taken it meanwhile. One that came to join comrades there attacks nobody.
bool isTargetThere(const World& world, const MarchingTroop& march) {
  // For a member of corps 9 who saw corps 7 there, holder 7 or 0 is a target, but holder 8 isn't.
  // If the player saw corps 9, there is no target, whoever holds the tower now.
  const auto holder = holderOf(world, march.target).corpsId;
  return march.seenId != roleAt(world, march.roleId).junTuanId &&
         (holder == 0 || holder == march.seenId);
}

void arriveAtTower(Player& p, MarchingTroop& march) {
  checkTower(p, march);
  // If the player's corps holds the tower by now, even through comrades who were faster, the troop
  // joins them without a fight.
  if (!holdsTower(p, march.target)) {
    if (!isTargetThere(p.world, march)) refuse(Code::TargetGone);
    // The garrisons come first, and the guards then meet what is left of the march.
    // beatDefenders() has concluded its own fights, so a defeat needs no report here.
    if (!beatDefenders(p, march)) return;
    // The guards are built from the row for each attack, so their losses in an earlier one don't
    // carry over.
    const auto fought = clash(p, march, guardsOfTower(towerAt(march.target)));
    conclude(p, fought);
    if (!fought.won) return;
    passTower(p, march.target, p.role.junTuanId);
  }
  station(p.world, march, TROOP_MANOR_FIGHT);
}

ScanEnergy energyNow(const Player& p) {
  const auto settings = settingsOf<LingDiCommonCfg>();
  auto energy = p.read<ScanEnergy>();
  // Counts whole points only and moves countedAt on by just the time they took. With 600 seconds a
  // point, 3 points counted at 1000 become 5 at 2500, counted at 2200, and the remaining 300
  // seconds go towards the next one. The lower bound of 1 prevents a division by zero.
  const double gained =
      std::floor((p.world.now - energy.countedAt) / std::max(settings.energySeconds, 1));
  // Full energy is counted as of now, so time spent at the maximum can't be saved up. A surplus
  // from donations is kept.
  if (energy.points + gained >= settings.mostEnergy)
    return {std::max(energy.points, settings.mostEnergy), p.world.now, energy.lastScan};
  return {energy.points + std::int32_t(gained), energy.countedAt + gained * settings.energySeconds,
          energy.lastScan};
}

ManorSelfInfoRsp selfInfoOf(const Player& p) {
  const auto settings = settingsOf<LingDiCommonCfg>();
  const auto energy = energyNow(p);
  const auto today = readToday<ManorDay>(p);
  // The third value is the time of the next point, or 0 if the energy is full: counted at 2200
  // with 600 seconds a point, it is 2800.
  return {today.finds,
          energy.points,
          energy.points >= settings.mostEnergy
              ? 0
              : std::int64_t(std::ceil(energy.countedAt)) + settings.energySeconds,
          std::int64_t(energy.lastScan),
          std::int32_t(today.finds.size()),
          countersOf(today.donations)};
}

ManorScanRsp scan(Player& p, const std::vector<std::int32_t>& tiles) {
  // Stores the energy as of now before points are spent, so that a refill from full starts at this
  // moment.
  auto& energy = p.get<ScanEnergy>() = energyNow(p);
  auto& finds = ofToday<ManorDay>(p).finds;
  for (const auto pos : tiles) {
    const auto* territory = territoryAt(pos);
    // A player can scan a tile once a day. Finds are entered within the loop, so a tile that is
    // listed twice in one request is refused too. An empty reward has to be refused here, because
    // the draw below needs at least one entry.
    if (!territory || territory->reward.empty() || !holdsTower(p, towerOf(*territory)) ||
        std::ranges::count(finds, pos, &ManorFind::pos) > 0)
      refuse(Code::Impossible);
    if (--energy.points < 0) refuse(Code::NoScanEnergy);
    auto item = territory->reward[std::size_t(random(0, std::ssize(territory->reward) - 1))];
    // Takes 5 to 25 percent of the territory's reward: 200 gives 10 to 50. Of 3 the division would
    // leave 0, so it gives 1.
    item.count = std::max<std::int64_t>(1, item.count * random(5, 25) / 100);
    give(p, item.id, item.count);
    finds.push_back({pos, item});
    energy.lastScan = p.world.now;
  }
  const auto info = selfInfoOf(p);
  return {info.infoList, info.scanEnergy, info.time, info.lastTime, info.scanNum};
}

ManorDonateRsp donate(Player& p, std::int32_t type) {
  const auto& row = requiredRow<SaoMiaoJuanXianCfg>(type);
  if (p.role.junTuanId == 0) refuse(Code::MapNeedsCorps);
  // Counts first and compares afterwards: with a limit of 3, the fourth donation of this type in a
  // day is refused.
  const auto count = ++ofToday<ManorDay>(p).donations[type];
  if (count > row.limit) refuse(Code::MapLimitReached);
  take(p, row.cost.id, row.cost.count);
  auto& energy = p.get<ScanEnergy>() = energyNow(p);
  // May go beyond the maximum. energyNow() then adds nothing until scans have brought the points
  // below it again.
  energy.points += row.energy;
  return {type, count, energy.points, selfInfoOf(p).time};
}

void claimOutput(Player& p) {
  // The request and both lastsUntil() handlers come through here, so this test is what keeps a
  // player from getting the output twice in a day.
  if (bonusOf(p).state != ManorBonusStateNotify::Waiting) refuse(Code::Impossible);
  ofToday<ManorDay>(p).hasClaimed = true;
  for (const auto* territory : sharedWith(p)) giveAll(p, territory->reward);
}

// The first corps that stand-ins have founded hold the best territories.
void handOutTerritories(World& world) {
  std::vector<std::int64_t> holders;
  for (const Corps& corps : world.all<Corps>())
    if (corps.server == homeServer && isStandIn(chiefOf(world, corps))) holders.push_back(corps.id);
  auto next = holders.begin();
  // Goes through the table in its order and gives each corps one tower until either runs out. A
  // tower that has a Site already is passed over, even if its holder is 0.
  for (const auto& row : config<JunTuanLingDiCfg>())
    if (next != holders.end() && row.pinzhi >= 5 && !findSite(world, WorldMap, towerOf(row)))
      changeSite(world, WorldMap, towerOf(row)).holder = *next++;
}

const Feature territories([] {
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    if (wasThere(p, today(p.world))) claimOutput(p);
  });
  lastsUntil(Lasting::Corps, [](Player& p, auto) { claimOutput(p); });
  marchKind(TROOP_MANOR, {.check = [](Player& p, auto& march, auto&) { checkTower(p, march); },
                          .arrive = arriveAtTower,
                          .threatens =
                              [](const World& world, const MarchingTroop& march) {
                                // A troop that comes to join comrades, or whose target has gone to
                                // another corps, will attack nobody and so threatens nobody.
                                return isTargetThere(world, march) ? enemiesAt(world, march)
                                                                   : std::vector<RoleId>();
                              }});
  mapObjectKind(TROOP_MANOR, {.scout = [](Player& p, ScoutReportDetail& report) {
                  describeDefender(p.world, guardsOfTower(towerAt(report.pos)), report);
                  describeGarrisons(p.world, troopsAt(p.world, WorldMap, report.pos), report);
                }});
  onStage(event, [](World& world, const Stage& stage) {
    if (stage.state != 0) return;
    // Only the troops at the towers are recalled. The Sites keep their holders, and troops at the
    // mines stay.
    for (const auto& row : config<JunTuanLingDiCfg>()) recallFrom(world, towerOf(row));
  });
  changed<Role>([](Player& p, const Role& was) {
    if (was.junTuanId == p.role.junTuanId) return;
    // What the new corps holds at this moment gives no share today. Entries are only added during
    // the day, so leaving and coming back doesn't restore a share. For a player who is now without
    // a corps, territoriesOf() finds nothing to add.
    for (const auto* territory : territoriesOf(p.world, p.role.junTuanId))
      ofToday<ManorDay>(p).heldBefore.push_back(territory->id);
    p.push(bonusOf(p));
  });
  atLogin([](Player& p, auto&) {
    if (bonusOf(p).state != 0) p.push(bonusOf(p));
  });
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    recall(p.world, [&](auto& march) {
      // A troop that was to join comrades in a tower must not attack them.
      const bool wasToJoin =
          march.kind == TROOP_MANOR &&
          (march.seenId == corpsId || holderOf(p.world, march.target).corpsId == corpsId);
      return march.roleId == p.id && (wasToJoin || march.kind == TROOP_MANOR_FIGHT ||
                                      march.kind == TROOP_MANOR_KUANG_GATHER);
    });
    // Goes on only if the corps is gone. Its towers are then freed directly in the World, as no
    // corps is left to be told of the loss.
    if (p.world.all<Corps>().find(corpsId)) return;
    for (const auto* row : territoriesOf(p.world, corpsId)) passTower(p.world, towerOf(*row), 0);
  });
  onCorpsRenamed([](World& world, const Corps& corps) {
    // ManorInfo carries the name of the corps, so it has to be sent again for each tower.
    for (const auto* row : territoriesOf(world, corps.id)) tellHolder(world, towerOf(*row));
  });
  afterPopulating(handOutTerritories);
  answer<ManorInfoReq>([](Player& p, auto&) {
    ManorInfoRsp answer;
    for (const auto& row : config<JunTuanLingDiCfg>())
      answer.infoList.push_back(holderOf(p.world, towerOf(row)));
    p.push(bonusOf(p));
    return answer;
  });
  answer<ManorScoutReq>([](Player& p, auto& m) {
    const Troop guards = guardsOfTower(towerAt(m.pos));
    // The last value counts each troop at the tower, whereas describeGarrisons() counts only those
    // that defend.
    return ManorScoutRsp{m.pos, unitCountsOf(guards.units()), guards.power(),
                         std::int32_t(troopsAt(p.world, WorldMap, m.pos).size())};
  });
  answer<ManorSelfInfoReq>([](Player& p, auto&) { return selfInfoOf(p); });
  answer<ManorScanReq>([](Player& p, auto& m) { return scan(p, m.posList); });
  answer<ManorDonateReq>([](Player& p, auto& m) { return donate(p, m.type); });
  answer<ManorRewardReq>([](Player& p, auto&) {
    claimOutput(p);
    p.push(bonusOf(p));
    return ManorRewardRsp{};
  });
  answer<ManorGiveUpReq>([](Player& p, auto& m) {
    corpsOf(p, CORPS_POS_2);
    if (!holdsTower(p, towerOf(towerAt(m.pos)))) refuse(Code::Impossible);
    passTower(p, m.pos, 0);
  });
});

}  // namespace
}  // namespace server
