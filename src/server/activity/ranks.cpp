/*
 * Turns what players do in an event into standings of players or corps, and pays rewards by rank.
 * During play the boards are computed from the present counts; at the claim stage the board is
 * awarded and the seats in the corps are frozen, and standingsOf and corpsInRace then answer from
 * these. In races of corps, a player's change of corps books the score so far to the corps left,
 * and corpsRanks adds such sums to what members have gained since. readRanks shows rank and status
 * to the client, and claimRankReward pays.
 */
#include "server/activity/ranks.h"

#include "kite/core/find.h"
#include "kite/rule/bands.h"
#include "kite/rule/role/role.h"
#include "server/corps/corps.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

namespace server {
namespace {

// Stand-in players do no deeds; what they score follows from their level and the time.
std::int64_t scoreOf(const World& world, const State& role, const ActIconInfo& icon,
                     const Ranks& ranks) {
  const bool isOwned =
      ranks.counts.span != Count::Span::Own && isReadFromState(ranks.counts.measure.what);
  if (isOwned || !isStandIn(role.roleId)) return countOf(world, role.roleId, icon, ranks.counts);
  // Each of several rankings of one event has its own leaders.
  ActIconInfo race = icon;
  race.id += ranks.counts.measure.subject;
  const double troops = ranks.paceIsOfTroops ? double(role.get<Role>().zhanDouLi) / 1e7 : 1;
  return pacedScore(world, role, race, double(ranks.pace) * troops);
}

std::string nameOf(const char* number, const Ranks& ranks) {
  return number + std::to_string(ranks.counts.measure.subject);  // an event can have several
}
std::string highestIn(const Ranks& ranks) { return nameOf("highestScore", ranks); }
std::string reachedIn(const Ranks& ranks) { return nameOf("scoreReachedAt", ranks); }

Board inOrder(const World& world, const ActIconInfo& icon, const Ranks& ranks, Board players) {
  return firstComeFirst(std::move(players), [&](RoleId id) {
    return double(std::max(countOf(world, id, icon, own(reachedIn(ranks))), icon.time1));
  });
}

Board presentBoard(const World& world, std::int32_t actId) {
  const auto* activity = findActivity(actId);
  const auto* ranks = activity ? activity->ranks() : nullptr;
  const auto& ownBoard = rulesOf(actId).board;
  // A board in the rules takes precedence over the Ranks part. An event with neither gets an empty
  // board.
  if (!ownBoard) return ranks ? boardFor(world, actId, *ranks) : Board();
  const bool isOfPlayers = ranks && !ranks->isOfCorps;
  return isOfPlayers ? inOrder(world, stateOf(world, actId).icon, *ranks, ownBoard(world))
                     : ownBoard(world);
}

// The flag is needed besides the map: without it, an event decided while nobody had a corps would
// look like one still running.
struct FinalSeats {
  bool isFrozen = false;
  struct Seat {
    std::int64_t corpsId = 0;
    bool isChief = false;
  };
  std::map<RoleId, Seat> byRole;
  Board corps;  // if their members score for them; some of these corps may have ended since
};

FinalSeats::Seat seatOf(const Role& role) {
  return {role.junTuanId, role.junTuanPos == GameDef::CORPS_POS_1};
}

FinalSeats::Seat seatIn(const World& world, EventId event, RoleId id) {
  const auto& final = readRun<FinalSeats>(world, event);
  if (isStandIn(id) || !final.isFrozen) return seatOf(roleAt(world, id));
  return final.byRole.contains(id) ? final.byRole.at(id) : FinalSeats::Seat();
}

struct LeftScores {
  std::map<std::int64_t, std::int64_t> byCorps;  // of its former members
  // What those who have joined or left a corps during the event had scored by then.
  std::map<RoleId, std::int64_t> byMember;
  std::map<std::int64_t, std::vector<RoleId>> scorers;  // who has left something to a corps
};

// Filled through scoresForCorps. The map is a local static, so it exists by the time another
// file's static Feature registers a board.
std::map<EventId, std::function<Board(const World&)>>& playerBoards() {
  static std::map<EventId, std::function<Board(const World&)>> all;
  return all;
}

// Since a player last joined or left a corps. Scores that follow the power of troops can fall.
std::int64_t gainedSince(const LeftScores& left, RoleId id, std::int64_t score) {
  const auto former = left.byMember.find(id);
  return std::max<std::int64_t>(0, score - (former == left.byMember.end() ? 0 : former->second));
}

// Whether the members' scores are their own, and not what they have now.
bool isScored(const Ranks& ranks) {
  // What is merely read from a player's state goes along to the next corps, so nothing of it is
  // left behind or held against a newcomer.
  return ranks.counts.span == Count::Span::Own || !isReadFromState(ranks.counts.measure.what);
}

Board boardOfPlayers(const World& world, const ActivityState& state, const Ranks& ranks,
                     std::int64_t least) {
  const auto score = [&](const State& role) { return scoreOf(world, role, state.icon, ranks); };
  return inOrder(world, state.icon, ranks, board(world, onServer(), score, least));
}

// What players score in an event for their corps.
Board scorersOf(const World& world, EventId event) {
  const auto* activity = findActivity(event);
  const auto* ranks = activity ? activity->ranks() : nullptr;
  // Without a Ranks part the event must have registered a board, or at() throws. leavesScores
  // establishes this before its callers come here.
  if (!ranks || playerBoards().contains(event)) return playerBoards().at(event)(world);
  // Members enter with a score of 1 or more; the minimum of the race applies to the sum of the
  // corps, not to each member.
  return ranks->isOfCorps ? boardOfPlayers(world, stateOf(world, event), *ranks, 1)
                          : standingsOf(world, event);
}

bool leavesScores(EventId event) {
  const auto* activity = findActivity(event);
  const auto* ranks = activity ? activity->ranks() : nullptr;
  return playerBoards().contains(event) || (ranks && !rulesOf(event).board && isScored(*ranks));
}

// What players have scored belongs to the corps that they have left, or to none.
void leaveScore(Player& p, std::int64_t corpsId, EventId event) {
  // Once the seats are frozen, leaving a corps no longer moves any score.
  if (readRun<FinalSeats>(p.world, event).isFrozen) return;
  const auto score = scorersOf(p.world, event).scoreOf(p.id);
  auto& left = ofRun<LeftScores>(p.world, event);
  const auto gained = gainedSince(left, p.id, score);
  if (gained > 0) left.scorers[corpsId].push_back(p.id);
  // A player who leaves corps A with 30 adds 30 to it. On leaving corps B later with 50, the
  // player adds 20 there, and 50 is kept as the new mark.
  left.byCorps[corpsId] += gained;
  auto& former = left.byMember[p.id];
  // The mark never falls. Otherwise a score that drops from 100 to 80 between two moves and then
  // recovers would be counted twice for those 20 points.
  former = std::max(former, score);
}

void bookScores(Player& p, std::int64_t corpsId) {
  for (const EventId event : runningEvents(p.world))
    if (leavesScores(event)) leaveScore(p, corpsId, event);
}

// The ranking that the client has asked for last.
struct SeenRanking {
  using Quiet = void;  // nothing else depends on it
  ActTopRankReq asked;
};

ActTopRankRsp rankingFor(Player& p, const ActTopRankReq& asked) {
  Run run(p, asked.id);
  ActTopRankRsp answer{asked.id};
  if (const auto* ranks = run.activity.ranks())
    fillRanking(run, *ranks, standingsOf(p.world, asked.id), answer);
  // Runs last, so that the event's own rules can add to the common answer or replace parts of it.
  if (run.rules.ranking) run.rules.ranking(run, asked, answer);
  return answer;
}

const Band* bandFor(const std::vector<Band>& bands, std::int32_t rank) {
  return bandOf(bands, rank, &Band::ranks);
}

const Feature races([] {
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const auto* activity = findActivity(event);
    if (stage.state != ClaimStage || !activity) return;
    const bool isRanked = activity->ranks() || rulesOf(event).board;
    // The award has to come before the freezing. Afterwards corpsRanks may return the frozen
    // board, which was cut at a score of 1 and not at the minimum of the race.
    if (isRanked) award(world, event, presentBoard(world, event));
    if (isRanked || rulesOf(event).hasCorpsGoals) freezeSeats(world, event);
  });
  changed<Role>([](Player& p, const Role& was) {
    // Role changes for many other reasons; just a new corps matters here. A player who had none
    // books the score under corps 0, so what was done before joining does not count for the new
    // corps.
    if (was.junTuanId == p.role.junTuanId) return;
    if (was.junTuanId == 0 && isStandIn(p)) return;  // hundreds of them join when a world begins
    bookScores(p, was.junTuanId);
  });
  answer<ActTopRankReq>([](Player& p, auto& m) {
    p.get<SeenRanking>().asked = m;
    return rankingFor(p, m);
  });
  // A new session starts without a seen ranking, so nothing is pushed until the player asks for
  // one.
  atLogin([](Player& p, auto&) { p.get<SeenRanking>() = {}; });
  due(standInsReady, [](World& world, auto) {
    // Iterates over a copy, so the loop stays valid if the players online change meanwhile. Those
    // who have a ranking open get it again, unless its event no longer runs for them.
    for (const auto& [id, presence] : std::map(world.online)) {
      Player p(world, id);
      const auto asked = p.read<SeenRanking>().asked;
      if (asked.id != 0 && runsFor(p, asked.id)) p.push(rankingFor(p, asked));
    }
  });
});

}  // namespace

std::int64_t pacedScore(const World& world, const State& standIn, const ActIconInfo& icon,
                        double perDay) {
  const double seconds = std::min(world.now, double(icon.time2)) - double(icon.time1);
  return pacedScore(standIn, icon.id + icon.time1, seconds, perDay);
}

Board standingsOf(const World& world, std::int32_t actId) {
  const Board* final = awarded(world, actId);
  return final ? *final : presentBoard(world, actId);
}

void freezeSeats(World& world, EventId event) {
  // Must be computed before the seats are marked as frozen: with the flag set and byRole still
  // empty, players would count as having no corps and their scores would be missing from the sums.
  Board corps = leavesScores(event) ? corpsRanks(world, event) : Board();
  auto& final = ofRun<FinalSeats>(world, event) = {.isFrozen = true, .corps = std::move(corps)};
  for (const auto& [id, role] : world.roles)
    if (!isStandIn(id) && role.get<Role>().junTuanId != 0)
      final.byRole[id] = seatOf(role.get<Role>());
}

std::int64_t corpsInRace(const World& world, EventId event, RoleId id) {
  return seatIn(world, event, id).corpsId;
}

bool hasScored(const World& world, EventId event, RoleId id) {
  const auto* activity = findActivity(event);
  const auto* ranks = activity ? activity->ranks() : nullptr;
  // Having power or the like is no deed, so such rankings answer false even for a player with a
  // final rank.
  if (ranks && !isScored(*ranks)) return false;
  return ranks && ranks->isOfCorps
             ? countOf(world, id, stateOf(world, event).icon, ranks->counts) > 0
             : hasFinalRank(world, event, id);
}

bool sharesInCorpsPrize(const World& world, EventId event, RoleId id) {
  const auto& left = readRun<LeftScores>(world, event);
  // Without an entry in byMember the player has not changed corps during the event, and shares as
  // a member from the start.
  if (!leavesScores(event) || !left.byMember.contains(id)) return true;
  // Two ways lead to a share after a move: having once left a score to this very corps, as on a
  // return to it, or having gained something since the last move. A player who leaves A with 30
  // and joins B has no share in B until the score exceeds 30.
  const auto returned = left.scorers.find(corpsInRace(world, event, id));
  return (returned != left.scorers.end() && contains(returned->second, id)) ||
         gainedSince(left, id, scorersOf(world, event).scoreOf(id)) > 0;
}

// Books twice around the deed. The first booking secures for the present corps what the player has
// gained so far; the second then finds just what the deed has added and gives it to corpsId. The
// callback must therefore raise the score before it returns. If both corps are the same, the usual
// count is already right.
void scoreFor(Player& p, std::int64_t corpsId, const std::function<void()>& score) {
  const auto present = p.role.junTuanId;
  if (present != corpsId) bookScores(p, present);
  score();
  if (present != corpsId) bookScores(p, corpsId);
}

void scoresForCorps(EventId event, std::function<Board(const World&)> players) {
  playerBoards()[event] = std::move(players);
}

// Each id must belong to an existing corps, since the result of find is dereferenced. The corps
// are put in order of power first, and boardOf is relied on to keep that order among equal scores.
Board boardOfCorps(const World& world, std::vector<Ranked> corps, std::int64_t least) {
  std::map<std::int64_t, std::int64_t> powers;
  for (const Ranked& entry : corps)
    powers[entry.id] = corpsPower(world, *world.all<Corps>().find(entry.id));
  std::ranges::stable_sort(corps, std::greater(), [&](auto& entry) { return powers.at(entry.id); });
  return boardOf(std::move(corps), least);
}

Board corpsRanks(const World& world, EventId event, std::int64_t least) {
  if (const auto& final = readRun<FinalSeats>(world, event).corps; !final.entries.empty())
    return final;
  const auto& left = readRun<LeftScores>(world, event);
  // Works on a copy, so that reading the ranks does not add to the stored sums. If A holds 30 from
  // former members and one of its members has 50 with a mark of 40, A stands at 40.
  auto sums = left.byCorps;
  for (const auto& [id, score, rank] : scorersOf(world, event).entries)
    if (const auto corps = corpsInRace(world, event, id))
      sums[corps] += gainedSince(left, id, score);
  std::vector<Ranked> entries;
  // A corps that has ended may still have a sum from former members; it gets no place, and
  // boardOfCorps could not look up its power.
  for (const auto& [corps, sum] : sums)
    if (world.all<Corps>().find(corps)) entries.push_back({corps, sum});
  return boardOfCorps(world, std::move(entries), least);
}

std::int64_t rankedIdOf(const Run& run, const Ranks& ranks) {
  return ranks.isOfCorps ? corpsInRace(run.p.world, run.id, run.p.id) : run.p.id;
}

Board boardFor(const World& world, std::int32_t actId, const Ranks& ranks) {
  const ActivityState state = stateOf(world, actId);
  // A minimum of 0 is raised to 1, so that those without any score are not ranked.
  const auto least = std::max<std::int64_t>(state.common().wuziban, 1);
  return ranks.isOfCorps ? corpsRanks(world, actId, least)
                         : boardOfPlayers(world, state, ranks, least);
}

// A corps also carries its number of members in `value3`, and its chief's name in `value4`.
RankData rankRowOf(const World& world, const Ranked& entry, bool isOfCorps) {
  // An id without a role still gives a row with id, rank and score. For a corps that has ended the
  // name is filled in as well, and the rest stays empty.
  RankData row{.id = entry.id, .rank = entry.rank, .value1 = entry.score};
  if (const auto* found = isOfCorps ? nullptr : findRole(world, entry.id)) {
    const Role& role = found->get<Role>();
    row.name = role.jueSeMing;
    row.level = std::int32_t(levelOf(role));
    row.value = role.zhanDouLi;
    row.value2 = role.junTuan;
  } else if (isOfCorps) {
    row.name = row.value2 = nameOfCorps(world, entry.id);
    const Corps* corps = world.all<Corps>().find(entry.id);
    if (!corps) return row;
    row.level = corps->level();
    row.value = corpsPower(world, *corps);
    row.value3 = std::ssize(corps->members);
    if (const auto* chief = findRole(world, chiefOf(world, *corps)))
      row.value4 = chief->get<Role>().jueSeMing;
  }
  return row;
}

void noteScore(Run& run, const Ranks& ranks) {
  if (!run.isPlayed() || ranks.isOfCorps || isStandIn(run.p)) return;
  const auto score = run.count(ranks.counts);
  const auto highest = highestIn(ranks), reached = reachedIn(ranks);
  // A stored time of 0 means that there was no reading yet. A first reading of 40 counts from the
  // start of the run; 60 read later gets the present time. Falling to 50 and returning to 60
  // leaves that time as it was, because only a new highest score moves it.
  const bool isFirst = run.number(reached) == 0;
  if (!isFirst && score <= run.number(highest)) return;
  run.set(reached, isFirst ? run.state.icon.time1 : std::int64_t(run.p.world.now));
  run.set(highest, score);
}

void fillRanking(Run& run, const Ranks& ranks, const Board& all, ActTopRankRsp& answer) {
  constexpr std::int64_t listed = 50;
  const auto rowOf = [&](const Ranked& entry) {
    RankData row = rankRowOf(run.p.world, entry, ranks.isOfCorps);
    if (ranks.namesChiefs) row.name = row.value4;
    return row;
  };
  for (const Ranked& entry : all.page(1, listed)) answer.rankList.push_back(rowOf(entry));
  const auto self = rankedIdOf(run, ranks);
  const auto rank = all.rankOf(self);
  // The board leaves out players below the minimum, so their score comes from their own count:
  // with a minimum of 100, a player with 40 sees rank 0 and score 40. A corps has no such count
  // and takes what the board says.
  const auto score = rank != 0 || ranks.isOfCorps ? all.scoreOf(self) : run.count(ranks.counts);
  answer.selfRank = rowOf({self, score, rank});
}

void readRanks(Run& run, const Ranks& ranks) {
  const World& world = run.p.world;
  const bool isFinal = awarded(world, run.id) != nullptr;
  const auto self = rankedIdOf(run, ranks);
  // Comes before the standings are read, so that a new score is already ranked by the time at
  // which it was reached.
  noteScore(run, ranks);
  const bool isShown = ranks.rankIn != 0 && run.isForPage();
  // Outside of the page and before the final board, the rank is given as 0 without building the
  // board.
  const auto rank = isFinal || isShown ? standingsOf(world, run.id).rankOf(self) : 0;
  run.state.setParam(ranks.rankIn, rank);
  if (ranks.scoreIn != 0) run.state.setParam(ranks.scoreIn, run.count(ranks.counts));
  if (ranks.claimKey == 0) return;
  const auto key = ranks.stateKey != 0 ? ranks.stateKey : ranks.claimKey;
  ActDetailRow& row = ranks.isInRankRows ? run.state.putRankRow(key) : run.state.put(key);
  row.value = rank;
  // A reward can be claimed once the board is final and the rank lies in a band. In a race of
  // corps the player must also have a share in the prize, so a newcomer who has not scored sees it
  // as unmet.
  row.status = hasClaimed(world, run.p.id, run.id) ? ActClaimed
               : isFinal && bandFor(bandsOf(run.state, ranks), rank) &&
                       (!ranks.isOfCorps || sharesInCorpsPrize(world, run.id, run.p.id))
                   ? ActClaimable
                   : ActUnmet;
}

void claimRankReward(Run& run, const Ranks& ranks) {
  const auto status = rankRewardStatus(run.state, ranks);
  if (status == ActClaimed) refuse(Code::ActivityClaimed);
  if (status != ActClaimable) refuse(Code::ActivityGoalUnmet);
  // The band found below points into this vector, which therefore has to live until the reward is
  // given.
  const auto bands = bandsOf(run.state, ranks);
  const auto* band = bandFor(bands, claimRank(run.p, run.id, 0, rankedIdOf(run, ranks)));
  if (!band) refuse(Code::ActivityGoalUnmet);
  // The chief is the one of the moment when the seats were frozen; a later change of chief does
  // not move the reward. Bands without a reward for chiefs pay the chief like a member.
  const bool isChief = seatIn(run.p.world, run.id, run.p.id).isChief;
  run.give(isChief && !band->chiefReward.empty() ? band->chiefReward : band->reward);
}

// The event must have a Ranks part, as it is dereferenced unchecked. Ranks outside of the bands
// get no mail.
void mailRankRewards(World& world, std::int32_t actId, std::int32_t mail) {
  const ActivityState race = stateOf(world, actId);
  const Ranks& ranks = *race.activity().ranks();
  const auto bands = bandsOf(race, ranks);
  const Board final = standingsOf(world, actId);
  for (const Ranked& entry : final.entries) {
    const auto* band = bandFor(bands, entry.rank);
    if (!band) continue;
    std::vector<RoleId> winners;
    if (!ranks.isOfCorps) {
      winners = {entry.id};
    } else {
      for (const auto& seat : corpsWithId(world, entry.id).members)
        if (sharesInCorpsPrize(world, actId, seat.roleId)) winners.push_back(seat.roleId);
    }
    for (RoleId winner : winners)
      if (!isStandIn(winner))
        sendMail(world, winner, {.cfgId = mail, .args = {entry.rank}, .items = band->reward});
  }
}

}  // namespace server
