/*
 * Runs the battles of the army war from stage to stage. beginStage first fights what is still open
 * from before, then creates cups or plans matches for the new stage, and a timer fights them at
 * the times in their notes. A match is open as long as it has no winner. Results carry over: the
 * selection standings form the segments, the score standings seed the finals, and finals results
 * decide who meets next. The order functions at the end read the same cups.
 */
#include "server/army_war/battles.h"

#include "server/army_war/prizes.h"
#include "server/army_war/views.h"
#include "server/war/event_state.h"
#include "server/war/result_mail.h"

namespace server {
namespace {

constexpr auto battleDue = "armyWarBattle";
constexpr ResultMail resultMail{1807, 1808};
constexpr double firstBattleAfter = 60, betweenBattles = 15;

// A match without a note makes at() throw, so drawRound and planFinals write one for whatever they
// add.
double timeOf(const Battle& battle) { return battle.cup->notes.at(battle.match->id).time; }

// The next in time. The finals are fought as far as this session, everything else at once.
std::optional<Battle> nextBattle(const World& world, std::int32_t session) {
  std::optional<Battle> next;
  for (const ArmyWarCup& cup : world.all<ArmyWarCup>()) {
    for (const Match& match : cup.cup.matches) {
      const Battle battle{&cup, &match};
      if (battle.isDecided() || (battle.type() == FinalsBattle && match.round > session)) continue;
      if (!next || timeOf(battle) < timeOf(*next)) next = battle;
    }
  }
  return next;
}

void bringTroops(const World& world, Side* side, std::vector<std::int32_t>& numbers) {
  const auto* squad = side ? world.all<WarSquad>().find(side->id) : nullptr;
  if (!squad) return;
  side->name = squad->name;  // its leader may have changed it
  for (auto& slot : slotsOf(world, *squad)) {
    if (slot.number == 0) continue;
    side->troops.push_back(std::move(slot.troop));
    // Pushed together with the troop, so both lists share one index although empty slots are
    // skipped.
    numbers.push_back(slot.number);
  }
}

void fight(World& world, const Battle& battle) {
  auto& table = world.all<ArmyWarCup>().change(battle.cup->id);
  Match& match = *std::ranges::find(table.cup.matches, battle.match->id, &Match::id);
  Side &first = *table.cup.find(match.first), *second = table.cup.find(match.second);
  // Replaces the expected time with the real one and starts with empty lists of troop numbers,
  // which bringTroops fills.
  BattleNote& note = table.notes[match.id] = {world.now};
  bringTroops(world, &first, note.first);
  bringTroops(world, second, note.second);
  // This has to leave a winner behind. The loops in beginStage and in the timer go on until
  // nextBattle finds nothing more to fight, and an undecided match would come up again.
  table.cup.playMatch(world, match);
  first.troops.clear();
  if (second) second->troops.clear();
  mailResult(world, table.cup, match, resultMail, [&](std::int64_t id) {
    const auto* squad = world.all<WarSquad>().find(id);
    return squad ? squad->members : std::vector<RoleId>();
  });
  payBattle(world, {&table, &match});
  tellBattle(world, {&table, &match});
}

void awaitBattle(World& world) {
  // An overdue battle is set for now. One timer is enough, as its handler calls here again after
  // its fights.
  if (const auto next = nextBattle(world, armyWarStage(world).sub))
    world.later(std::max(0.0, timeOf(*next) - world.now), battleDue);
}

ArmyWarCup& newCup(World& world, std::int32_t type, std::int32_t part,
                   const std::vector<std::int64_t>& squads) {
  auto& table = world.all<ArmyWarCup>().put(cupId(type, part));
  // In the selection, part is a server, and segment stays 0.
  if (type != SelectionBattle) table.segment = part;
  table.cup = {.pairing = Pairing::ByScore, .terms = {.event = armyWarEvent}};
  for (const auto id : squads) {
    const auto& squad = world.all<WarSquad>().at(id);
    table.cup.sides.push_back({.id = id, .name = squad.name, .server = squad.server});
  }
  return table;
}

template <class Field>
std::vector<std::int64_t> strongestOf(const World& world, Field WarSquad::* field, Field value) {
  // Powers are negated so that an ascending sort puts the strongest first: 80 and 50 become -80
  // and -50. Equal powers go by the lower id.
  std::vector<std::pair<std::int64_t, std::int64_t>> powers;
  for (const WarSquad& squad : world.all<WarSquad>())
    if (squad.*field == value) powers.emplace_back(-squadPower(world, squad), squad.id);
  std::ranges::sort(powers);
  std::vector<std::int64_t> ids;
  for (const auto& [power, id] : powers) ids.push_back(id);
  return ids;
}

void drawRound(World& world, ArmyWarCup& table) {
  // Matches from this index on are new. Three of them are set for now + 60, + 75 and + 90.
  const auto known = table.cup.matches.size();
  table.cup.drawRound();
  double time = world.now + firstBattleAfter;
  for (std::size_t at = known; at < table.cup.matches.size(); ++at, time += betweenBattles)
    table.notes[table.cup.matches[at].id] = {time};
}

void beginSelection(World& world) {
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server)
    if (const auto squads = strongestOf(world, &WarSquad::server, server); !squads.empty())
      drawRound(world, newCup(world, SelectionBattle, server, squads));
}

// Every server sends its best to the first segment, and all segments are equally large.
void formSegments(World& world) {
  std::vector<std::pair<double, std::int64_t>> places;
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server) {
    const auto order = serverOrder(world, server);
    // A place is the middle of the squad's share of its server's order: two squads get 0.25 and
    // 0.75, four get 0.125, 0.375, 0.625 and 0.875. So large and small servers spread evenly over
    // the common list.
    for (std::size_t at = 0; at < order.size(); ++at)
      places.emplace_back((double(at) + 0.5) / double(order.size()), order[at]);
  }
  std::ranges::sort(places);
  // Whole division cuts the list into runs: with 8 squads and 4 segments, 0 and 1 would go to
  // segment 1, 2 and 3 to segment 2.
  for (std::size_t at = 0; at < places.size(); ++at)
    world.all<WarSquad>().change(places[at].second).segment =
        std::int32_t(at * armyWarSegments / places.size()) + 1;
  // Waits until all squads have their segment, which strongestOf reads. An empty segment gets a
  // cup too, since beginScoreRound changes one for each segment.
  for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment)
    newCup(world, ScoreBattle, segment, strongestOf(world, &WarSquad::segment, segment));
  for (const WarSquad& squad : world.all<WarSquad>()) tellSquad(world, squad);
}

void beginScoreRound(World& world) {
  for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment)
    drawRound(world, world.all<ArmyWarCup>().change(cupId(ScoreBattle, segment)));
}

void beginFinals(World& world) {
  for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment) {
    // Without a finals cup this is the order of the score rounds. It becomes the seeding, as
    // squadFrom takes seed 1 from the first side.
    auto squads = segmentOrder(world, segment);
    squads.resize(std::min<std::size_t>(squads.size(), finalsSquads));
    newCup(world, FinalsBattle, segment, squads);
  }
}

// Gives 0 for nobody: a seed beyond the number of sides, or a match that was not planned.
std::int64_t squadFrom(const Tournament& cup, const FinalsFeed& feed) {
  if (feed.from == FinalsFeed::Seed)
    return feed.of <= std::ssize(cup.sides) ? cup.sides[std::size_t(feed.of - 1)].id : 0;
  const auto* match = findMatch(cup, feed.of);
  if (!match) return 0;
  return feed.from == FinalsFeed::WinnerOf ? match->winner : match->loser();
}

// Plans those matches of the day whose squads are known when the session begins.
void planFinals(World& world, const Stage& stage) {
  // When session 3 begins, results of session 2 are known, because beginStage has just fought
  // them. A match fed by session 3 waits for a later call.
  const auto isKnown = [&](const FinalsFeed& feed) {
    return feed.from == FinalsFeed::Seed ||
           sessionOf(finalsMatches()[std::size_t(feed.of - 1)]) < stage.sub;
  };
  for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment) {
    auto& table = world.all<ArmyWarCup>().change(cupId(FinalsBattle, segment));
    for (const auto& planned : finalsMatches()) {
      // Several sessions can share a day, so findMatch keeps a cell from being planned twice.
      if (planned.session == 0 || planned.day != finalsDayOf(stage.sub) ||
          findMatch(table.cup, planned.cell) || !isKnown(planned.first) || !isKnown(planned.second))
        continue;
      auto first = squadFrom(table.cup, planned.first);
      auto second = squadFrom(table.cup, planned.second);
      if (first == 0) std::swap(first, second);  // whoever has no opponent goes on
      // With both squads missing the cell stays out, and squadFrom then gives 0 to the cells that
      // it feeds.
      if (first == 0) continue;
      // The battle waits for the end of its session, so that there is time for bets.
      table.notes[planned.cell] = {
          stageEnds(world, armyWarEvent, ArmyWarFinals, sessionOf(planned))};
      table.cup.matches.push_back({planned.cell, sessionOf(planned), first, second});
      beginBets(world, {&table, &table.cup.matches.back()});
    }
  }
}

void forgetLastWar(World& world) {
  // The ids are collected first, because erasing from a table while walking through it could break
  // the loop.
  std::vector<std::int64_t> squads, cups;
  for (const WarSquad& squad : world.all<WarSquad>()) squads.push_back(squad.id);
  for (const ArmyWarCup& cup : world.all<ArmyWarCup>()) cups.push_back(cup.id);
  for (const auto id : squads) world.all<WarSquad>().erase(id);
  for (const auto id : cups) world.all<ArmyWarCup>().erase(id);
}

void beginStage(World& world, const Stage& stage) {
  // In the finals this fights the earlier sessions, at other stages whatever is open, due or not.
  // It comes first because the steps below read the results.
  const auto finished = stage.state == ArmyWarFinals ? stage.sub - 1 : INT32_MAX;
  while (const auto battle = nextBattle(world, finished)) fight(world, *battle);
  world.cancel(battleDue);

  if (stage.state == ArmyWarOff) payUnclaimed(world);
  if (stage.state == ArmyWarArena) forgetLastWar(world);
  if (stage.state == ArmyWarForming) makeStandInSquads(world, stage.run);
  if (stage.state == ArmyWarSelection) beginSelection(world);
  if (stage.state == ArmyWarScore) {
    if (stage.sub == 1) {
      paySelection(world);
      formSegments(world);
    }
    beginScoreRound(world);
  }
  if (stage.state == ArmyWarFinals) {
    // The cups have to exist before planFinals changes them.
    if (stage.sub == 1) beginFinals(world);
    planFinals(world, stage);
  }
  if (stage.state == ArmyWarOver) settleArmyWar(world);
  awaitBattle(world);
}

const Feature armyWarBattles([] {
  onStage(armyWarEvent, beginStage);
  due(battleDue, [](World& world, auto) {
    const auto session = armyWarStage(world).sub;
    // Several battles may be due at once, as cups drawn together share the same times.
    for (auto next = nextBattle(world, session); next && timeOf(*next) <= world.now;
         next = nextBattle(world, session))
      fight(world, *next);
    awaitBattle(world);
  });
  announces(armyWarEvent, KfzEvent::ArmyWar, [](const World&, RoleId, KfzStateNotify& notice) {
    notice.subTime1 = notice.subState;  // the round
    notice.subState = isLineUpOpen(notice.state);
    notice.srvNameList = serverNames();
  });
});

}  // namespace

const ArmyWarCup* cupOf(const World& world, std::int32_t type, std::int32_t part) {
  return world.all<ArmyWarCup>().find(cupId(type, part));
}

const Match* findMatch(const Tournament& cup, std::int32_t id) {
  const auto found = std::ranges::find(cup.matches, id, &Match::id);
  return found == cup.matches.end() ? nullptr : &*found;
}

Battle battleWith(const World& world, std::int64_t id) {
  // Number 203007 is match 7 of cup 203. This holds as long as match ids stay below 1000.
  const auto* table = world.all<ArmyWarCup>().find(id / Battle::ofOneCup);
  const auto* match = table ? findMatch(table->cup, std::int32_t(id % Battle::ofOneCup)) : nullptr;
  if (!match) refuse(Code::BattleForgotten);
  return {table, match};
}

static std::vector<std::int64_t> standingsOf(const ArmyWarCup* table) {
  std::vector<std::int64_t> ids;
  if (table)
    for (const Side* side : table->cup.standings()) ids.push_back(side->id);
  return ids;
}

std::vector<std::int64_t> serverOrder(const World& world, std::int32_t server) {
  return standingsOf(cupOf(world, SelectionBattle, server));
}

std::vector<std::int64_t> finalsOrder(const World& world, std::int32_t segment) {
  const auto* table = cupOf(world, FinalsBattle, segment);
  if (!table) return {};
  // Where the losers of a cell end up. Whoever is still in stands above them.
  static constexpr std::pair<std::int32_t, int> places[] = {
      {championCell, 2}, {13, 3}, {12, 4}, {11, 5}, {10, 5}, {8, 7}, {7, 7}};
  const auto placeOf = [&](std::int64_t squad) {
    const auto* last = findMatch(table->cup, championCell);
    if (last && last->winner == squad) return 1;
    // The first cell in the list that a squad has lost decides its place. Losers of 11 and 10
    // share place 5, and the stable sort leaves them in their seeding order.
    for (const auto& [cell, place] : places)
      if (const auto* match = findMatch(table->cup, cell); match && match->loser() == squad)
        return place;
    return 1;
  };
  std::vector<std::int64_t> ids;
  for (const Side& side : table->cup.sides) ids.push_back(side.id);
  std::ranges::stable_sort(ids, {}, placeOf);
  return ids;
}

std::vector<std::int64_t> segmentOrder(const World& world, std::int32_t segment) {
  auto order = finalsOrder(world, segment);
  // Squads outside the finals follow in score order; before the finals everyone comes from here.
  for (const auto id : standingsOf(cupOf(world, ScoreBattle, segment)))
    if (std::ranges::count(order, id) == 0) order.push_back(id);
  return order;
}

}  // namespace server
