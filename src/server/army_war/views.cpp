/*
 * Turns the state of the squad battles into the messages that players see. Request handlers look
 * up cups, matches and squads in the world, and small row builders shape them into lists, reports,
 * rankings and the table of the finals. Nothing is kept here, so each answer is worked out afresh
 * from the world. Some handlers also make the player watch a topic, and tellBattle() later sends
 * rows from the same builders to that topic.
 */
#include "server/army_war/views.h"

#include "server/topics.h"

namespace server {
namespace {

// Watching and telling both build their topics here, so the key a player subscribes with is the
// one later messages go to: the segment for a list, the battle's id for a single battle.
Topic listTopic(std::int32_t segment) { return {TopicKind::SquadBattles, segment}; }
Topic battleTopic(const Battle& battle) { return {TopicKind::Battle, battle.id()}; }

// An id that no squad has gives a shared empty squad, so callers can read its fields without a
// check. It is static because the reference outlives the call.
const WarSquad& squadIn(const World& world, std::int64_t id) {
  static const WarSquad nobody;
  const auto* squad = world.all<WarSquad>().find(id);
  return squad ? *squad : nobody;
}

// The check for id 0 keeps a side without a squad from being shown with the server that a default
// number would name.
std::string serverOfSquad(const WarSquad& squad) {
  return squad.id == 0 ? "" : serverName(squad.server);
}

// 0 is undecided, 1 a victory of the first side, 2 of the second. A decided match of 7 against 9
// with winner 9 gives 2.
std::int32_t resultOf(const Battle& battle) {
  return !battle.isDecided() ? 0 : battle.match->winner == battle.match->first ? 1 : 2;
}

ArmyWarReportRow battleRow(const World& world, const Battle& battle) {
  const auto &first = squadIn(world, battle.match->first),
             &second = squadIn(world, battle.match->second);
  // The match must have a note in its cup, since at() does not make one. The ids in this row are
  // those of squads, while duelRows() fills the same fields with players.
  return {.time = std::int64_t(battle.cup->notes.at(battle.match->id).time),
          .atkId = first.id,
          .defId = second.id,
          .atkName = first.name,
          .defName = second.name,
          .atkJTName = serverOfSquad(first),
          .defJTName = serverOfSquad(second),
          .result = resultOf(battle),
          .battleId = battle.id(),
          .groupId = battle.cup->segment,
          .type = battle.type()};
}

// One row for each bout whose report is found. The note is read only after such a report turned
// up, so a match without bouts needs none.
std::vector<ArmyWarReportRow> duelRows(const World& world, const Battle& battle) {
  std::vector<ArmyWarReportRow> rows;
  const auto note = battle.cup->notes.find(battle.match->id);
  // A slot past the end of the list counts as 1. With numbers {3, 2}, slot 1 gives 2 and slot 2
  // gives 1.
  const auto numberAt = [](const std::vector<std::int32_t>& numbers, std::int32_t slot) {
    return slot < std::ssize(numbers) ? numbers[std::size_t(slot)] : 1;
  };
  for (const Bout& bout : battle.match->bouts) {
    const auto* report = findReport(world, bout.reportId);
    // Bouts without a report are left out, so there may be fewer rows than bouts.
    if (!report) continue;
    rows.push_back({.time = std::int64_t(report->time),
                    .atkId = report->attacker.owner,
                    .defId = report->defender.owner,
                    .atkName = report->attacker.name,
                    .defName = report->defender.name,
                    .result = bout.firstWon ? 1 : 2,
                    .winNum1 = numberAt(note->second.first, bout.first),
                    .winNum2 = numberAt(note->second.second, bout.second),
                    .battleId = battle.id(),
                    .battleId2 = report->id,
                    .groupId = battle.cup->segment,
                    .type = battle.type()});
  }
  return rows;
}

std::vector<std::string> membersOf(const World& world, std::int64_t squad) {
  std::vector<std::string> names;
  for (const auto id : squadIn(world, squad).members) names.push_back(roleAt(world, id).jueSeMing);
  return names;
}

ArmyWarReportRsp reportOf(const World& world, const Battle& battle) {
  // Tested before resultOf(), so a match without a second squad reports 3 even when it has a
  // winner. Its row in the list comes from resultOf() alone and stays at 0, 1 or 2.
  constexpr std::int32_t withoutOpponent = 3;
  return {membersOf(world, battle.match->first), membersOf(world, battle.match->second),
          battle.match->second == 0 ? withoutOpponent : resultOf(battle), duelRows(world, battle)};
}

std::vector<ArmyWarReportRow> battlesOf(const World& world, std::int32_t segment) {
  std::vector<ArmyWarReportRow> rows;
  if (const auto* table = cupOf(world, ScoreBattle, segment))
    for (const Match& match : table->cup.matches) rows.push_back(battleRow(world, {table, &match}));
  // The match added last to the cup is shown first: 1, 2, 3 becomes 3, 2, 1. A segment without a
  // cup gives an empty list.
  std::ranges::reverse(rows);
  return rows;
}

// The last battle of the player's squad on its server; none before the selection.
std::optional<Battle> selectionBattle(const World& world, RoleId id) {
  const auto* squad = squadOf(world, id);
  // Selection cups are looked up by the number of the squad's server, where score cups go by
  // segment. A player without a squad ends up without a table too.
  const auto* table = squad ? cupOf(world, SelectionBattle, squad->server) : nullptr;
  if (!table) return {};
  // The squad can be on either side, and the search ends at the first match in the cup's order
  // that names it.
  for (const Match& match : table->cup.matches)
    if (match.first == squad->id || match.second == squad->id) return Battle{table, &match};
  return {};
}

// Each victory counts more than all duels of the segment.
std::int64_t scoreOf(const World& world, const WarSquad& squad) {
  // 3 wins with a score of 12 give 312. Wins decide the order only while a score stays below 100.
  // A squad that is not in the cup has 0.
  constexpr std::int64_t forVictory = 100;
  const auto* table = cupOf(world, ScoreBattle, squad.segment);
  const auto* side = table ? table->cup.find(squad.id) : nullptr;
  return side ? side->wins * forVictory + side->score : 0;
}

// The rank is just the place in the given order, nothing is sorted here. The power and the score
// are filled in for every ranking, whichever of them made the order.
std::vector<ArmyWarRankRow> rankRows(const World& world, const std::vector<std::int64_t>& order) {
  std::vector<ArmyWarRankRow> rows;
  for (const auto id : order) {
    const auto& squad = squadIn(world, id);
    rows.push_back({.id = id,
                    .rank = std::int32_t(rows.size()) + 1,
                    .name = squad.name,
                    .value = squadPower(world, squad),
                    .value1 = scoreOf(world, squad),
                    .value2 = roleAt(world, squad.leader()).jueSeMing,
                    .value4 = serverName(squad.server)});
  }
  return rows;
}

// Copies the player's row out of the finished list, so that its rank agrees with what the list
// shows. Without a squad the search is for 0, and when nothing is found the row keeps its
// defaults.
ArmyWarRankRow ownRow(const World& world, RoleId id, const std::vector<ArmyWarRankRow>& rows) {
  const auto* squad = squadOf(world, id);
  const auto own = std::ranges::find(rows, squad ? squad->id : 0, &ArmyWarRankRow::id);
  return own == rows.end() ? ArmyWarRankRow{} : *own;
}

std::vector<std::int64_t> scoreOrder(const World& world, std::int32_t segment) {
  std::vector<std::int64_t> order;
  if (const auto* table = cupOf(world, ScoreBattle, segment))
    for (const Side* side : table->cup.standings()) order.push_back(side->id);
  return order;
}

// Writes through references, so that one function can fill the corps1 and the corps2 fields of a
// pair, which have different names.
void nameSide(const World& world, const Tournament& cup, std::int64_t id, std::int64_t& to,
              std::string& name, std::string& server, std::int32_t& seed) {
  const auto& squad = squadIn(world, id);
  const auto side = std::ranges::find(cup.sides, id, &Side::id);
  to = squad.id;
  name = squad.name;
  server = serverOfSquad(squad);
  // The place among the cup's sides, counted from 1: the third side gets 3. An id that is not
  // among them gets 0.
  seed = side == cup.sides.end() ? 0 : std::int32_t(side - cup.sides.begin()) + 1;
}

// The second squad may be missing. finalsOf() uses this by passing a match made up of a winner
// alone.
ArmyWarMatchPair pairOf(const World& world, const ArmyWarCup& table, const Match& match) {
  ArmyWarMatchPair pair{.btlId = Battle{&table, &match}.id(), .state = resultOf({&table, &match})};
  nameSide(world, table.cup, match.first, pair.corps1Id, pair.corps1Name, pair.corps1SrvName,
           pair.corps1Rank);
  nameSide(world, table.cup, match.second, pair.corps2Id, pair.corps2Name, pair.corps2SrvName,
           pair.corps2Rank);
  return pair;
}

// The cells of each day in their order. Those whose squads are not known yet are empty, and a fifth
// record of the last day is the champion.
ArmyWarMatchListRsp finalsOf(const World& world, std::int32_t segment) {
  ArmyWarMatchListRsp list;
  const auto* table = cupOf(world, FinalsBattle, segment);
  if (!table) return list;
  const Stage stage = armyWarStage(world);
  // Outside the finals this is 0, a day that the plan, which counts from 1, does not have, so no
  // pair is marked as today's.
  const auto today = stage.state == ArmyWarFinals ? finalsDayOf(stage.sub) : 0;
  for (const auto& planned : finalsMatches()) {
    // Adds at most one day per cell, so the plan has to come sorted by day and without gaps. The
    // first cell of day 3 finds two days and adds the third, the next ones find three and add
    // none.
    if (std::ssize(list.list) < planned.day) list.list.push_back({planned.day});
    // A cell of session 0 has no battle of its own. It looks up the match its squad comes from,
    // and shows the winner once there is one.
    const auto* match =
        findMatch(table->cup, planned.session == 0 ? planned.first.of : planned.cell);
    ArmyWarMatchPair pair;
    if (match && planned.session != 0) {
      pair = pairOf(world, *table, *match);
      pair.istoday = planned.day == today;
    } else if (match && match->winner != 0) {
      pair = pairOf(world, *table, {.first = match->winner});
      // pairOf() derived both from a match that is not in the cup, so they refer to no battle and
      // are cleared.
      pair.btlId = pair.state = 0;
    }
    // Empty pairs are added as well, so a cell keeps its position within the day however far the
    // finals have come.
    list.list.back().matchingPairs.push_back(pair);
  }
  if (const auto* last = findMatch(table->cup, championCell); last && last->winner != 0)
    list.list.back().matchingPairs.push_back(pairOf(world, *table, {.first = last->winner}));
  return list;
}

void answerRankings() {
  answer<ArmyWarServerListReq>([](Player&, auto&) { return ArmyWarServerListRsp{serverNames()}; });
  answer<ArmyWarRankInfoReq>([](Player& p, auto& m) {
    // Any type other than the two named ones gives the order of the segment.
    const auto order = m.type == RankingOfScore    ? scoreOrder(p.world, m.index)
                       : m.type == RankingOfFinals ? finalsOrder(p.world, m.index)
                                                   : segmentOrder(p.world, m.index);
    ArmyWarRankInfoRsp ranks{m.type, m.index, rankRows(p.world, order)};
    ranks.myRank = ownRow(p.world, p.id, ranks.rankList);
    return ranks;
  });
  answer<ArmyWarSegmentInfoReq>([](Player& p, auto& m) {
    ArmyWarSegmentInfoRsp info{rankRows(p.world, segmentOrder(p.world, m.index))};
    info.duiWu = std::int32_t(info.rankList.size());
    // The strongest squad is picked by power and need not be in the first row. Among equals the
    // earlier row wins.
    const auto strongest = std::ranges::max_element(info.rankList, {}, &ArmyWarRankRow::value);
    // An empty segment has no strongest squad, and the end iterator must not be read.
    if (strongest != info.rankList.end()) {
      info.name = strongest->name;
      info.duiWuPower = strongest->value;
    }
    const auto own = ownRow(p.world, p.id, info.rankList);
    // These two fields carry the rank and the score of the player's own squad, and stay at their
    // defaults if it is not in this segment.
    info.srvNum = own.rank;
    info.teamNum = own.value1;
    return info;
  });
}

void answerBattles() {
  answer<ArmyWarModOpenReq>([](Player& p, auto& m) {
    if (m.type == 0) return watch(p, listTopic(m.index));
    // Closing ends both kinds of watching, since a report opened from the list has added a topic
    // of its own.
    unwatch(p, TopicKind::SquadBattles);
    unwatch(p, TopicKind::Battle);
  });
  answer<ArmyWarBattleListReq>(
      [](Player& p, auto& m) { return ArmyWarBattleListRsp{battlesOf(p.world, m.index)}; });
  answer<ArmyWarReportReq>([](Player& p, auto& m) {
    // Id 0 asks for the selection battle of the player's own squad. Only that lookup can come back
    // empty.
    const auto battle =
        m.batId == 0 ? selectionBattle(p.world, p.id) : battleWith(p.world, m.batId);
    if (!battle) return ArmyWarReportRsp{};
    // From here on the player also gets what tellBattle() sends about this battle.
    watch(p, battleTopic(*battle));
    return reportOf(p.world, *battle);
  });
  answer<ArmyWarMatchListReq>([](Player& p, auto& m) { return finalsOf(p.world, m.index); });
  answer<ArmyWarFinalsBatInfoReq>([](Player& p, auto& m) {
    const auto battle = battleWith(p.world, m.batId);
    // The row supplies the names of squads and servers, the report the state and the members.
    // Unlike a request for the report, this one does not make the player watch the battle.
    const auto row = battleRow(p.world, battle);
    const auto report = reportOf(p.world, battle);
    return ArmyWarFinalsBatInfoRsp{
        m.batId,       battle.cup->segment, report.state,  battle.isOpenForBets(), row.atkName,
        row.atkJTName, row.defName,         row.defJTName, report.atkName,         report.defName};
  });
}

const Feature armyWarViews([] {
  answerRankings();
  answerBattles();
});

}  // namespace

void tellBattle(World& world, const Battle& battle) {
  // The lists hold score battles only, so no other type changes them. The leading 0 goes with a
  // whole list, the 1 below with the duels of one battle.
  if (battle.type() == ScoreBattle)
    tell(world, listTopic(battle.cup->segment),
         ArmyWarReportNotify{0, battlesOf(world, battle.cup->segment)});
  tell(world, battleTopic(battle), ArmyWarReportNotify{1, duelRows(world, battle)});
  tell(world, battleTopic(battle), reportOf(world, battle));
}

}  // namespace server
