/*
 * Fights a whole corps war in one go and then makes its results known one by one. fightWar seeds a
 * tournament with the corps that signed up, plays it to the end and stores a record whose results
 * have times spread over the fighting stage. A chain of deadlines pushes each result to the
 * players online who follow the war. Reports and rankings see only results whose time has come,
 * and work out scores and states from those. This needs the results to stay in order of time,
 * because the known ones are taken as the front part of the list.
 */
#include <ranges>

#include "server/corps/war/war.h"
#include "server/names.h"
#include "server/tournament.h"

namespace server {
namespace {

constexpr auto resultDue = "corpsWarResult";
constexpr std::int64_t pointsForVictory = 10, pointsForDefeat = 2;

struct WarContender {
  CorpsWarRank row;           // with the final rank
  std::int32_t outAfter = 0;  // the result that knocks it out; 0: the champion
};

// One run of a war, from the moment that it is fought. A result is secret until its time has come.
struct WarRecord {
  // Ordered by time, fights first and placings last. WarContender::outAfter counts positions in
  // this list, so nothing may be inserted or removed later.
  std::vector<CorpsWarBattlePair> results;
  std::vector<WarContender> corps;
  std::vector<RankedWarrior> warriors;
};

// The wars that a player is watching. The key alone counts: a war no longer followed is erased,
// not set to false.
struct FollowedWars {
  std::map<std::int32_t, bool> byKind;
};

const WarRecord& recordOf(const World& world, CorpsWarKind war) {
  // It stays until the next war is fought, also while that one is being prepared.
  return lastRun<WarRecord>(world, warEventOf(war));
}

// The results up to the first one that still lies in the future. The span points into the stored
// record and is good only while that record is unchanged.
std::span<const CorpsWarBattlePair> knownResults(const World& world, CorpsWarKind war) {
  const auto& all = recordOf(world, war).results;
  return {all.begin(),
          std::ranges::find_if(all, [&](auto& one) { return double(one.time) > world.now; })};
}

// By role, or by corps.
std::map<std::int64_t, std::int64_t> pointsOf(std::span<const CorpsWarBattlePair> results,
                                              std::int64_t CorpsWarBattlePair::* attacker,
                                              std::int64_t CorpsWarBattlePair::* defender) {
  std::map<std::int64_t, std::int64_t> points;
  for (const auto& fight : results) {
    if (fight.type != CorpsWarBattlePair::Fight) continue;
    // Both sides score from every fight, so two victories and a defeat make 22 points. Whoever has
    // no known fight gets no entry, which the rankings read as 0.
    points[fight.*attacker] += fight.result == 1 ? pointsForVictory : pointsForDefeat;
    points[fight.*defender] += fight.result == 1 ? pointsForDefeat : pointsForVictory;
  }
  return points;
}

Tournament bracketOf(const World& world, CorpsWarKind war) {
  Tournament bracket{.terms = {.event = warEventOf(war)}};
  for (const Corps& corps : world.all<Corps>()) {
    if (!isSignedUp(world, war, corps)) continue;
    Side side{corps.id, corps.name, fieldedTroops(world, war, corps), corps.server};
    // A corps that signed up but fields no troops takes no part, and so appears in no ranking and
    // gets no prize.
    if (!side.troops.empty()) bracket.sides.push_back(std::move(side));
  }
  // Strongest first; corps of equal power keep the order in which they were found.
  std::ranges::stable_sort(bracket.sides, std::greater(), &Side::power);
  return bracket;
}

CorpsWarBattlePair resultOf(const Side& first, const Side& second, const Bout& bout) {
  const Troop &attacker = first.troops.at(std::size_t(bout.first)),
              &defender = second.troops.at(std::size_t(bout.second));
  return {.type = CorpsWarBattlePair::Fight,
          .battleId = bout.reportId,
          .atkId = attacker.owner,
          .defId = defender.owner,
          .atkName = attacker.name,
          .defName = defender.name,
          .atkCorpsId = first.id,
          .defCorpsId = second.id,
          .atkJTName = first.name,
          .defJTName = second.name,
          .result = bout.firstWon ? 1 : 2};
}

// The rank is the place in record.corps, so this must be called in the order of the final
// standings.
void addContender(const World& world, WarRecord& record, const Side& side, std::int32_t outAfter) {
  std::map<RoleId, CorpsWarMemberRank> members;
  for (const Troop& troop : side.troops) {
    auto& member = members[troop.owner];
    // The old power is read before the row is replaced, so troops of 300 and 200 with one owner
    // add up to 500.
    member = {.roleId = troop.owner, .name = troop.name, .power = member.power + troop.power()};
  }
  for (const auto& [id, row] : members) record.warriors.push_back({row, side.id});
  const auto chief = chiefOf(world, world.all<Corps>().at(side.id));
  record.corps.push_back({{.rank = std::int32_t(record.corps.size()) + 1,
                           .corpsId = side.id,
                           .corpsName = side.name,
                           .leaderId = chief,
                           .leaderName = roleAt(world, chief).jueSeMing,
                           .memberAmount = std::int32_t(members.size()),
                           .power = side.power()},
                          outAfter});
}

WarRecord recordOf(const World& world, const Tournament& played) {
  WarRecord record;
  std::map<std::int64_t, std::int32_t> outAfter;
  for (const Match& match : played.matches) {
    for (const Bout& bout : match.bouts)
      record.results.push_back(
          resultOf(*played.find(match.first), *played.find(match.second), bout));
    // Number of results up to and including the match that was lost. If the first match has 3
    // bouts and the second 2, their losers are out after 3 and after 5.
    outAfter[match.loser()] = std::int32_t(record.results.size());
  }
  // A corps that lost no match gets 0 from the map, which marks the champion.
  for (const Side* side : played.standings())
    addContender(world, record, *side, outAfter[side->id]);
  constexpr std::int32_t podium = 3;  // the rankings have the others
  // Backwards, so that the third place is announced first and the champion last.
  for (const auto& [row, out] : record.corps | std::views::reverse) {
    if (row.rank > podium) continue;
    record.results.push_back({.type = CorpsWarBattlePair::Placing,
                              .atkCorpsId = row.corpsId,
                              .atkJTName = row.corpsName,
                              .result = row.rank});
  }
  return record;
}

// The deadline's subject names both the war and the result.
constexpr std::int64_t resultsPerWar = 1'000'000;

void awaitResult(World& world, CorpsWarKind war, std::size_t index) {
  const auto& results = recordOf(world, war).results;
  // The chain of deadlines ends after the last result.
  if (index >= results.size()) return;
  world.later(std::max(0.0, double(results[index].time) - world.now), resultDue,
              war * resultsPerWar + std::int64_t(index));
}

void tellResult(World& world, std::int64_t subject) {
  // Undoes the sum made in awaitResult: 2000005 is result 5 of war kind 2. An index therefore has
  // to stay below resultsPerWar.
  const auto war = CorpsWarKind(subject / resultsPerWar);
  const auto index = std::size_t(subject % resultsPerWar);
  const auto& results = recordOf(world, war).results;
  // A deadline may arrive when the fighting stage is over or the record has been replaced. Nothing
  // is pushed then, and the chain stops.
  if (stageOfWar(world, war).state != WarFighting || index >= results.size()) return;
  for (const auto& [id, presence] : world.online) {
    const auto& followed = look(world, id).get<FollowedWars>().byKind;
    if (followed.contains(war)) pushWarResult(world, war, id, results[index]);
  }
  awaitResult(world, war, index + 1);
}

const Feature warResults([] {
  due(resultDue, tellResult);
  atLogin([](Player& p, auto&) {
    // Following does not last beyond a login; the client has to ask again.
    if (!p.read<FollowedWars>().byKind.empty()) p.get<FollowedWars>() = {};
  });
});

}  // namespace

void fightWar(World& world, CorpsWarKind war) {
  constexpr double longestPause = 4;
  // Emptied before anything else, so that a war without contenders leaves an empty record.
  ofRun<WarRecord>(world, warEventOf(war)) = {};
  Tournament bracket = bracketOf(world, war);
  if (bracket.sides.empty()) return;
  while (!bracket.isOver()) bracket.playRound(world);

  auto& record = ofRun<WarRecord>(world, warEventOf(war)) = recordOf(world, bracket);
  const Stage stage = stageOfWar(world, war);
  // The results share the stage evenly, but no pause exceeds longestPause. In a stage of 600
  // seconds, 299 results come 2 seconds apart, while 99 would come 6 apart and are held to 4. The
  // extra one in the divisor keeps the last result ahead of the stage's end.
  const double pause =
      std::min(longestPause, (stage.until - stage.from) / double(record.results.size() + 1));
  std::int32_t idx = 0;
  for (auto& result : record.results) {
    result.idx = ++idx;
    // The first result comes one pause after the stage begins. Cutting to whole seconds may give
    // neighbours the same time but never swaps them.
    result.time = std::int64_t(stage.from + idx * pause);
  }
  awaitResult(world, war, 0);
}

void revealAllResults(World& world, CorpsWarKind war) {
  if (knownResults(world, war).size() == recordOf(world, war).results.size()) return;
  // Times already past stay as they were; later ones become the present second, which makes them
  // known at once.
  for (auto& result : ofRun<WarRecord>(world, warEventOf(war)).results)
    result.time = std::min(result.time, std::int64_t(world.now));
}

void followWar(Player& p, CorpsWarKind war, bool isFollowing) {
  if (p.read<FollowedWars>().byKind.contains(war) == isFollowing) return;
  auto& followed = p.get<FollowedWars>().byKind;
  isFollowing ? void(followed[war] = true) : void(followed.erase(war));
}

std::vector<CorpsWarBattlePair> warReports(const Player& p, CorpsWarKind war, std::int32_t type) {
  if (type < ReportsOfCorps || type > ReportsOfAll) refuse(Code::Impossible);
  std::vector<CorpsWarBattlePair> found;
  // Newest first.
  for (const auto& one : knownResults(p.world, war) | std::views::reverse) {
    const bool isOwn = type == ReportsOfMine ? one.atkId == p.id || one.defId == p.id
                                             : one.atkCorpsId == p.role.junTuanId ||
                                                   one.defCorpsId == p.role.junTuanId;
    // Placings are shown only among all reports, even to the corps that they are about.
    if (type == ReportsOfAll || (isOwn && one.type == CorpsWarBattlePair::Fight))
      found.push_back(one);
  }
  return found;
}

std::vector<CorpsWarRank> corpsRanking(const World& world, CorpsWarKind war) {
  const auto known = knownResults(world, war);
  auto points = pointsOf(known, &CorpsWarBattlePair::atkCorpsId, &CorpsWarBattlePair::defCorpsId);
  std::vector<CorpsWarRank> rows;
  // Copied by value, so that today's names and scores do not get into the stored record.
  for (auto [row, outAfter] : recordOf(world, war).corps) {
    row.corpsName = nameOfCorps(world, row.corpsId);
    row.leaderName = nameToday(world, row.leaderId, row.leaderName);
    row.score = points[row.corpsId];
    // A corps counts as still in until the result that knocked it out is known. With outAfter 5,
    // it is in while 4 results are known and out from the fifth.
    row.state = outAfter == 0 || outAfter > std::ssize(known);
    rows.push_back(row);
  }
  // The order of those who are still in must not give the outcome away.
  std::ranges::sort(rows, std::greater(), [](auto& row) {
    // Corps still in come first, by score and then power. Those already out follow by final rank,
    // negated so that 2 sorts before 5. The negated id settles ties for the lower id.
    return row.state == 1 ? std::tuple(1, row.score, row.power, -row.corpsId)
                          : std::tuple(0, std::int64_t(-row.rank), row.power, -row.corpsId);
  });
  // Replaces the final rank, which would be a secret, with the place in the list as it stands.
  for (std::int32_t rank = 0; auto& row : rows) row.rank = ++rank;
  return rows;
}

std::vector<RankedWarrior> memberRanking(const World& world, CorpsWarKind war) {
  const auto known = knownResults(world, war);
  auto points = pointsOf(known, &CorpsWarBattlePair::atkId, &CorpsWarBattlePair::defId);
  std::map<std::int64_t, std::int32_t> states;
  // A warrior is in for as long as the corps is, whatever became of the warrior's own troops.
  for (const auto& corps : corpsRanking(world, war)) states[corps.corpsId] = corps.state;
  auto warriors = recordOf(world, war).warriors;
  for (auto& [row, corpsId] : warriors) {
    row.name = nameToday(world, row.roleId, row.name);
    row.score = points[row.roleId];
    row.state = states[corpsId];
  }
  std::ranges::sort(warriors, std::greater(), [](auto& one) {
    return std::tuple(one.row.score, one.row.power, -one.row.roleId);
  });
  for (std::int32_t rank = 0; auto& one : warriors) one.row.rank = ++rank;
  return warriors;
}

}  // namespace server
