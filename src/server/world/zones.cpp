/*
 * Scores what players gather in two zones of the map, each tied to an event of its own. Gathering
 * calls checkZoneIsOpen and scoreInZone, which ignore other zones. When an event's stage falls to
 * 0, closeZone calls the troops home, settles the ranking and mails the prizes. Before a zone's
 * opening day its board is empty and its event isn't open to players.
 */
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/open_days.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/marches.h"

// The no-man's land and the safe mine: races for what is gathered at the mines of a zone.
namespace server {
namespace {

using namespace GameDef;

// Any value but NoMansLand gives the safe mine, so callers must rule out other zones first.
EventId eventOf(std::int32_t wzzd) {
  return wzzd == NoMansLand ? ACTIVITY_NO_MAN_LAND_ID : ACT_SAFE_MINE_ID;
}

bool hasOpened(const World& world, std::int32_t wzzd) {
  const auto safeMine = settingsOf<ZXZDCommonCfg>();
  // The safe mine opens on the earlier of its two days: settings of 10 and 14 open it from day 10.
  return openDays(world) >=
         (wzzd == NoMansLand ? noMansLandOpenDay : std::min(safeMine.andKaifu, safeMine.iosKaifu));
}

Board zoneBoard(const World& world, std::int32_t wzzd) {
  constexpr double loads = 0.2;  // of a troop's power: what a march or two bring home
  // A power of 1,000 stands for a score of 200 here.
  return hasOpened(world, wzzd)
             ? eventBoard(world, eventOf(wzzd), [](double power) { return power * loads; })
             : Board();
}

// A target without a mine belongs to no zone, so closeZone leaves such a march alone.
std::int32_t zoneOf(const MarchingTroop& march) {
  const auto* mine = tileMap(march.mapId).mineAt(march.target);
  return mine ? mine->wzzd : NoZone;
}

// The troops leave first, so that their loads count.
void closeZone(World& world, std::int32_t wzzd) {
  recall(world, [=](auto& march) { return march.kind == TROOP_GATHER && zoneOf(march) == wzzd; });
  award(world, eventOf(wzzd), zoneBoard(world, wzzd));
  freezeSeats(world, eventOf(wzzd));
  // The board is read again here, after the awards and the freezing of the seats.
  mailPrizes(world, eventOf(wzzd), zoneBoard(world, wzzd), zonePrizes(wzzd));
}

// The four ranking requests differ only in zone and contestants, so one handler serves them all.
template <class Request>
void answerRanking(std::int32_t wzzd, Contestants who) {
  answer<Request>([=](Player& p, auto&) {
    return MapZoneRankRsp{wzzd, who == Contestants::Corps,
                          rankingFor(p, eventOf(wzzd), zoneBoard(p.world, wzzd), who)};
  });
}

// A new server has neither zone yet, so nobody is called to it.
ActivityRules onceOpened(std::int32_t wzzd) {
  return {.isOpenTo = [wzzd](const Player& p) { return hasOpened(p.world, wzzd); }};
}
const RulesRow noMansLand(ACTIVITY_NO_MAN_LAND_ID, onceOpened(NoMansLand));
const RulesRow safeMine(ACT_SAFE_MINE_ID, onceOpened(SafeMineZone));

const Feature zones([] {
  for (const std::int32_t wzzd : {NoMansLand, SafeMineZone}) {
    scoresForCorps(eventOf(wzzd), [wzzd](const World& world) { return zoneBoard(world, wzzd); });
    onStage(eventOf(wzzd), [wzzd](World& world, const Stage& stage) {
      if (stage.state == 0) closeZone(world, wzzd);
    });
  }
  answerRanking<LordlessLandPlayerRankReq>(NoMansLand, Contestants::Players);
  answerRanking<LordlessLandCorpsRankReq>(NoMansLand, Contestants::Corps);
  answerRanking<SafeMinePlayerRankReq>(SafeMineZone, Contestants::Players);
  answerRanking<SafeMineCorpsRankReq>(SafeMineZone, Contestants::Corps);
});

}  // namespace

void checkZoneIsOpen(const World& world, std::int32_t wzzd) {
  // Zones without an event are open at any time.
  if (wzzd != NoMansLand && wzzd != SafeMineZone) return;
  if (!hasOpened(world, wzzd) || !isRunning(world, eventOf(wzzd))) refuse(Code::MapEventClosed);
}

void scoreInZone(Player& p, std::int32_t wzzd, std::int64_t gathered) {
  if (wzzd == NoMansLand || wzzd == SafeMineZone) addEventScore(p, eventOf(wzzd), gathered);
}

}  // namespace server
