/*
 * Plays the tournament from the score rounds through the group brackets to the finals, driven by
 * beginStage at each change of stage. Score rounds are drawn and fought at once, whereas knockout
 * matches are drawn when one stage begins and fought when the next one does. All of it lives in
 * the ConquestRun of the event: rounds holds the score groups, cups the brackets, thirdPlace a cup
 * of its own. The functions at the end read that run for views, winners and the final order.
 */
#include "server/war/conquest_matches.h"

#include <bit>

#include "kite/message/bag/bag.h"
#include "kite/message/war/event_state.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/servers.h"
#include "server/stand_ins.h"
#include "server/topics.h"
#include "server/war/conquest.h"
#include "server/war/event_state.h"
#include "server/war/result_mail.h"

namespace server {
namespace {

constexpr std::size_t groupSize = 16;
constexpr ResultMail resultMail{1713, 1714};

struct ConquestEntry {
  bool isIn = false;
};

// The name is copied, which is why followName has to carry later changes into the cups.
Side sideOf(const World& world, RoleId id) {
  const State& role = look(world, id);
  return {.id = id, .name = role.get<Role>().jueSeMing, .server = serverOf(role)};
}

// A side that the cup does not know, such as the missing opponent of a walkover, leaves its fields
// at their defaults. Result 1 means that the first side won, 2 that it did not.
ConquestReport reportOf(const World& world, const Tournament& cup, const Match& match,
                        std::int32_t groupId) {
  ConquestReport report{.time = std::int64_t(world.now), .groupId = groupId};
  const auto name = [&](std::int64_t id, std::int64_t& to, std::string& called,
                        std::string& server) {
    const Side* side = cup.find(id);
    if (!side) return;
    to = id;
    called = side->name;
    server = serverName(side->server);
  };
  name(match.first, report.atkId, report.atkName, report.atkSrvName);
  name(match.second, report.defId, report.defName, report.defSrvName);
  report.type = match.second == 0 ? ConquestReport::Walkover : ConquestReport::Fought;
  report.result = match.winner == match.first ? 1 : 2;
  return report;
}

// To those who have the list on view, and to both players.
void tellReport(World& world, const ListedReport& listed) {
  const ConquestReportNotify push{listed.list, listed.info};
  const Topic topic{TopicKind::Conquest, listed.list};
  tell(world, topic, push);
  // A player who has the list on view was reached through the topic already and must not get the
  // report twice.
  for (const auto id : {listed.info.atkId, listed.info.defId})
    if (!watches(world, id, topic)) tell(world, id, push);
}

// Fights all matches of a cup that are drawn. The troops go as they stand at this moment.
template <class IdOf>
void fight(World& world, ConquestRun& run, Tournament& cup, std::int32_t list, IdOf idOf) {
  // Matches with a winner are skipped, so a cup can be passed in again after each draw. The troops
  // are loaded right before a match and dropped after it.
  const auto settings = conquestSettings();
  // The numbers under which the players set their troops, by place in Side::troops. Someone with
  // only troops 1 and 3 has them at places 0 and 1, and the report must say 3 for place 1.
  std::map<std::int64_t, std::vector<std::int32_t>> numbers;
  const auto bring = [&](std::int64_t id) {
    Side* side = cup.find(id);
    if (!side) return;
    side->troops.clear();
    for (auto& [number, troop] : tournamentTroops(look(world, id))) {
      side->troops.push_back(std::move(troop));
      numbers[id].push_back(number);
    }
  };
  for (Match& match : cup.matches) {
    if (match.winner != 0) continue;
    bring(match.first);
    bring(match.second);
    cup.playMatch(world, match);
    auto report = reportOf(world, cup, match, idOf(match));
    for (const Bout& bout : match.bouts) {
      report.duels.push_back({bout.reportId, numbers[match.first][std::size_t(bout.first)],
                              numbers[match.second][std::size_t(bout.second)],
                              bout.firstWon ? 1 : 2});
      constexpr std::int64_t powerForMerit = 100;
      // The winner of a bout earns merit by the power of the beaten troop: 12,300 brings 123. This
      // reads the loser's troops, so it has to happen before they are cleared below.
      const Side& loser = *cup.find(bout.firstWon ? match.second : match.first);
      const auto place = std::size_t(bout.firstWon ? bout.second : bout.first);
      run.merit[bout.firstWon ? match.first : match.second] +=
          loser.troops[place].power() / powerForMerit;
    }
    for (const auto id : {match.first, match.second}) {
      if (Side* side = cup.find(id)) side->troops.clear();
      if (!isHuman(id)) continue;
      Player p(world, id);
      earnWarPoints(p, match.winner == id ? settings.shengli : settings.shibai);
    }
    if (list != ScoreBattles)
      mailResult(world, cup, match, resultMail,
                 [](std::int64_t id) { return std::vector<RoleId>{id}; });
    run.reports.push_back({list, std::move(report)});
    // Refers to the entry just added, since the report itself has been moved into the list.
    tellReport(world, run.reports.back());
  }
}

// Groups of equal strength: the strongest four lead one each, the next four follow in reverse.
void formGroups(World& world, ConquestRun& run) {
  // Humans take part if they have signed up, all other roles if they have a name. Equal power is
  // ordered by the higher id, as the pairs are compared as a whole.
  std::vector<std::pair<std::int64_t, RoleId>> entrants;
  for (const auto& [id, role] : world.roles)
    if (isHuman(id) ? hasSignedUp(world, id) : !role.template get<Role>().jueSeMing.empty())
      entrants.emplace_back(conquestPower(world, id), id);
  std::ranges::stable_sort(entrants, std::greater());
  for (std::size_t at = 0; at < entrants.size(); ++at) {
    // With four groups the entrants 0 to 3 go to groups 1, 2, 3, 4 and the entrants 4 to 7 to 4,
    // 3, 2, 1. Entrant 5, for example, has lap 1 and place 1, and so 4 - 1 - 1 + 1 = 3.
    const auto lap = at / conquestGroups, place = at % conquestGroups;
    const auto group = std::int32_t(lap % 2 == 0 ? place : conquestGroups - 1 - place) + 1;
    run.rounds[group].pairing = Pairing::ByScore;
    run.rounds[group].sides.push_back(sideOf(world, entrants[at].second));
  }
}

void playScoreRound(World& world, ConquestRun& run, std::int32_t round) {
  // Reports of earlier rounds are kept only for the humans who fought.
  std::erase_if(run.reports, [&](const ListedReport& old) {
    if (isHuman(old.info.atkId) || isHuman(old.info.defId)) return false;
    // The duels' reports are released together with the entry that refers to them.
    for (const auto& duel : old.info.duels) releaseReport(world, duel.reportId);
    return true;
  });
  for (auto& [group, cup] : run.rounds) {
    // In each round, since a tournament from an older saved game has no terms yet.
    cup.terms = {.event = conquestEvent};
    cup.drawRound();
    // In the score rounds the report's groupId carries the number of the round.
    fight(world, run, cup, ScoreBattles, [round](auto&) { return round; });
  }
}

std::int32_t roundsOf(std::int32_t group) {
  return group == conquestFinalGroup ? finalRounds : groupRounds;
}

// A group with few players joins the bracket in a later round.
std::int32_t groupIdOf(std::int32_t group, const Tournament& cup, const Match& match) {
  // Five sides need a bracket of 8 and so three rounds. In a group of four rounds their first
  // match then counts as round 4 - 3 + 1 = 2. The last part is the match's place within its round,
  // counted from 1, which relies on consecutive ids.
  const auto rounds = std::countr_zero(std::bit_ceil(cup.sides.size()));
  const auto first = std::ranges::find(cup.matches, match.round, &Match::round);
  return ConquestMatchId(group, roundsOf(group) - rounds + match.round, match.id - first->id + 1)
      .groupId();
}

void drawKnockout(ConquestRun& run, std::int32_t group, std::int32_t round) {
  Tournament& cup = run.cups[group];
  // Draws only if there are more sides than may be left after this round. In a group of four
  // rounds, round 1 may leave 8: five sides wait. Round 2 may leave 4, so they are drawn then,
  // which agrees with the round that groupIdOf works out.
  const auto left =
      std::ranges::count_if(cup.sides, [&](const Side& side) { return cup.isIn(side); });
  if (left > std::int64_t(1) << (roundsOf(group) - round)) cup.drawRound();
}

// Takes over identity and order but no wins, losses or score, so that everybody starts the new cup
// afresh. The order is the seeding that viewOf shows.
Tournament cupOf(const std::vector<Side>& sides) {
  Tournament cup{.terms = {.event = conquestEvent}};
  for (const Side& side : sides)
    cup.sides.push_back({.id = side.id, .name = side.name, .server = side.server});
  return cup;
}

void seedGroups(ConquestRun& run) {
  // The standings are in order of rank, so the first 16 qualify and keep that order as their
  // seeds.
  for (const auto& [group, round] : run.rounds) {
    std::vector<Side> best;
    for (const Side* side : round.standings())
      if (best.size() < groupSize) best.push_back(*side);
    run.cups[group] = cupOf(best);
  }
}

// Null while matches are open and for a cup without sides. The pointer leads into the cup and is
// good only as long as its sides stay in place.
const Side* winnerOf(const Tournament& cup) {
  const auto last = std::ranges::find_if(cup.sides, [&](auto& side) { return cup.isIn(side); });
  return cup.isOver() && last != cup.sides.end() ? &*last : nullptr;
}

void seedFinals(ConquestRun& run) {
  std::vector<Side> winners;
  // A group without a winner sends nobody, and the finals then start with fewer sides.
  for (std::int32_t group = 1; group <= conquestGroups; ++group)
    if (const Side* winner = winnerOf(run.cups[group])) winners.push_back(*winner);
  run.cups[conquestFinalGroup] = cupOf(winners);
}

// Must run after the semi-finals have been fought and before the final is: at that point the sides
// with a loss are the two that play for third place.
void drawThirdPlace(ConquestRun& run) {
  std::vector<Side> losers;
  for (const Side& side : run.cups[conquestFinalGroup].sides)
    if (side.losses > 0) losers.push_back(side);
  run.thirdPlace = cupOf(losers);
  run.thirdPlace.drawRound();
}

// The open matches are listed before the fights, because afterwards they can no longer be told
// from older ones. Without open matches it returns at once, so beginStage can call it at every
// stage.
void finishKnockouts(World& world, ConquestRun& run) {
  ConquestRaceResultNotify results;
  for (const auto& each : knockoutMatches(run))
    if (each.match->winner == 0) results.infoList.push_back({each.groupId, 0});
  if (results.infoList.empty()) return;
  for (auto& [group, cup] : run.cups)
    fight(world, run, cup,
          group == conquestFinalGroup ? std::int32_t(FinalBattles) : GroupBattles + group - 1,
          [&, id = group](const Match& match) { return groupIdOf(id, cup, match); });
  fight(world, run, run.thirdPlace, FinalBattles, [](auto&) { return thirdPlaceMatch; });
  // The results are looked up again by groupId, now that the fights have set the winners.
  for (auto& [groupId, result] : results.infoList)
    result = viewOf(knockoutWith(run, groupId)).result;
  tell(world, {TopicKind::Everyone}, results);
  tell(world, {TopicKind::Everyone}, ConquestWinInfoNotify{conquestWinners(run)});
}

void beginStage(World& world, const Stage& stage) {
  auto& run = ofRun<ConquestRun>(world, conquestEvent);
  // Has to come first: seeding and drawing below build on the winners of the matches drawn in the
  // stage before.
  finishKnockouts(world, run);
  if (stage.state == ConquestScoreRounds) {
    if (stage.sub == 1) formGroups(world, run);
    playScoreRound(world, run, stage.sub);
  }
  if (stage.state == ConquestLast16) seedGroups(run);
  if (stage.state >= ConquestLast16 && stage.state <= ConquestGroupFinals)
    for (std::int32_t group = 1; group <= conquestGroups; ++group)
      drawKnockout(run, group, stage.state - ConquestLast16 + 1);
  // The first final stage fills the cup from the group winners. The last one also draws the match
  // for third place, so it is fought together with the final.
  if (stage.state == ConquestFinals) {
    if (stage.sub == 1) seedFinals(run);
    if (stage.sub == finalRounds) drawThirdPlace(run);
    drawKnockout(run, conquestFinalGroup, stage.sub);
  }
  if (stage.state == ConquestOver) settleConquest(world);
  if (stage.state == ConquestOff) payConquestBets(world);
}

void signUp(Player& p) {
  if (stageOf(p.world, conquestEvent).state != ConquestSignUp) refuse(Code::ConquestSignUpOver);
  if (levelOf(p.role) < conquestSettings().baomingLv) refuse(Code::LevelTooLow);
  // Sets the mark and learns in the same step whether it was set before.
  if (std::exchange(ofRun<ConquestEntry>(p, conquestEvent).isIn, true))
    refuse(Code::ConquestSignedUp);
}

// When battles are fought next; 0: none in this tournament.
double nextBattles(const World& world) {
  const Stage stage = stageOf(world, conquestEvent);
  if (stage.state == ConquestOver) return 0;
  // The round of the last 16 only draws its matches when it begins; they are fought when it ends.
  // So after the last score round the next battles are a whole stage further on. In other stages
  // they come with the next change.
  const bool wasLastRound = stage.state == ConquestScoreRounds &&
                            stage.until == stageEnds(world, conquestEvent, ConquestScoreRounds);
  return wasLastRound ? stageEnds(world, conquestEvent, ConquestLast16) : stage.until;
}

void followName(Player& p, const Role& was) {
  // Without score groups there is no side to rename, and the run is not opened for writing.
  if (was.jueSeMing == p.role.jueSeMing || conquestRun(p.world).rounds.empty()) return;
  auto& run = ofRun<ConquestRun>(p.world, conquestEvent);
  std::vector<Tournament*> all{&run.thirdPlace};
  for (auto* groups : {&run.rounds, &run.cups})
    for (auto& [group, cup] : *groups) all.push_back(&cup);
  for (auto* cup : all)
    if (Side* side = cup->find(p.id)) side->name = p.role.jueSeMing;
}

const Feature conquestMatches([] {
  changed<Role>(followName);
  onStage(conquestEvent, beginStage);
  enrolls(conquestEvent, ConquestSignUp, signUp);
  announces(conquestEvent, KfzEvent::Conquest,
            [](const World& world, RoleId, KfzStateNotify& notice) {
              notice.subTime1 = std::int64_t(nextBattles(world));
              notice.srvNameList = serverNames();
            });
  answer<ConquestSignReq>([](Player& p, auto&) {
    signUp(p);
    return ConquestSignRsp{};
  });
});

}  // namespace

const ConquestRun& conquestRun(const World& world) {
  return readRun<ConquestRun>(world, conquestEvent);
}

std::int64_t conquestPower(const World& world, RoleId id) {
  std::int64_t power = 0;
  for (const auto& [number, troop] : tournamentTroops(look(world, id))) power += troop.power();
  return power;
}

bool hasSignedUp(const World& world, RoleId id) {
  return readRun<ConquestEntry>(world, id, conquestEvent).isIn;
}

bool isInKnockout(const ConquestRun& run, RoleId id) {
  // Looks at the group and final cups alone; the match for third place does not keep anyone in.
  return std::ranges::any_of(run.cups, [id](const auto& each) {
    const Side* side = each.second.find(id);
    return side && each.second.isIn(*side);
  });
}

// The entries point into the run and must be used before its cups or matches change.
std::vector<Knockout> knockoutMatches(const ConquestRun& run) {
  std::vector<Knockout> all;
  for (const auto& [group, cup] : run.cups)
    for (const Match& match : cup.matches)
      all.push_back({groupIdOf(group, cup, match), &cup, &match});
  for (const Match& match : run.thirdPlace.matches)
    all.push_back({thirdPlaceMatch, &run.thirdPlace, &match});
  return all;
}

Knockout knockoutWith(const ConquestRun& run, std::int32_t groupId) {
  for (const auto& each : knockoutMatches(run))
    if (each.groupId == groupId) return each;
  // A groupId from a client that matches nothing ends here.
  refuse(Code::Impossible);
}

ConquestMatch viewOf(const Knockout& knockout) {
  const auto& [groupId, cup, match] = knockout;
  ConquestMatch view{.groupId = groupId,
                     .result = match->winner == 0              ? 0
                               : match->winner == match->first ? 1
                                                               : 2};
  const auto name = [&](std::int64_t id, std::int64_t& to, std::string& called, std::string& server,
                        std::int32_t& seed) {
    const Side* side = cup->find(id);
    if (!side) return;
    to = id;
    called = side->name;
    server = serverName(side->server);
    // The seed is the side's position in the cup, counted from 1, so the order of sides must not
    // change once a cup is seeded.
    seed = std::int32_t(side - cup->sides.data()) + 1;
  };
  name(match->first, view.atkId, view.atkName, view.atkSrvName, view.atkSeed);
  name(match->second, view.defId, view.defName, view.defSrvName, view.defSeed);
  return view;
}

// Group winners are listed under their group's number, the champion under conquestFinalGroup, the
// runner-up one above and the winner of the third-place match two above.
std::vector<ConquestWinner> conquestWinners(const ConquestRun& run) {
  std::vector<ConquestWinner> winners;
  const auto add = [&](std::int32_t group, const Side* side) {
    if (side) winners.push_back({group, side->id, side->name, serverName(side->server)});
  };
  for (const auto& [group, cup] : run.cups) {
    const Side* winner = winnerOf(cup);
    add(group, winner);
    if (group != conquestFinalGroup || !winner) continue;
    // The last match of the finished cup is the final, so its loser is the runner-up.
    const auto* second = cup.matches.empty() ? nullptr : cup.find(cup.matches.back().loser());
    add(conquestFinalGroup + 1, second);
  }
  add(conquestFinalGroup + 2, winnerOf(run.thirdPlace));
  return winners;
}

std::vector<std::int64_t> conquestOrder(const ConquestRun& run) {
  // In a full group of 16, a loss in the first round gives 1 + 4 - 4 + 0 = 1 and winning the group
  // gives 5. In a final of four the semi-final losers have 6, the runner-up 8 and the champion 10;
  // winning the match for third place lifts a 6 to 7.
  std::map<std::int64_t, std::int32_t> reached;
  for (const auto& [group, cup] : run.cups) {
    const auto rounds = std::countr_zero(std::bit_ceil(cup.sides.size()));
    const bool isFinal = group == conquestFinalGroup;
    // Whoever wins a group has reached 5; the final lies above that, and the match for the third
    // place between its losers.
    for (const Side& side : cup.sides)
      reached[side.id] = isFinal ? 6 + 2 * side.wins : 1 + groupRounds - rounds + side.wins;
  }
  for (const Side& side : run.thirdPlace.sides) reached[side.id] += side.wins;

  std::vector<std::pair<std::int32_t, const Side*>> order;
  for (const auto& [group, cup] : run.rounds)
    for (const Side& side : cup.sides) order.emplace_back(reached[side.id], &side);
  std::ranges::stable_sort(order, std::greater(), [](const auto& each) {
    return std::tuple(each.first, each.second->wins, each.second->score);
  });
  std::vector<std::int64_t> ids;
  for (const auto& [place, side] : order) ids.push_back(side->id);
  return ids;
}

}  // namespace server
