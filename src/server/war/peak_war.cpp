/*
 * Runs the peak war from qualifiers to shop. Stage changes reach changeStage, which drives the
 * course: the draw freezes the qualifier boards and fills the bracket from them, then each round
 * opens its battles, begins them, and is settled in finishRound, which also draws what follows.
 * Merit enters through addPeakMerit, which stores it by player, round and corps and credits shop
 * points. Ranks, match tables and rewards are worked out from the bracket and this merit whenever
 * they are asked for. Bracket, merit and claims belong to one run of the event, while points are
 * held by the player.
 */
#include "server/war/peak_war.h"

#include <algorithm>
#include <bit>
#include <set>

#include "kite/message/war/rewards.h"
#include "kite/rule/item_sum.h"
#include "server/activity/ranks.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/city/cities.h"
#include "server/deeds.h"
#include "server/open_days.h"
#include "server/servers.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/war/event_state.h"
#include "server/war/result_mail.h"
#include "server/world/map_events.h"

// The course of the peak war: qualifiers, draw, results, rewards and the shop.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t pointsPerVictory = 10, pageSize = 20;
constexpr double standInPace = 300;  // the score of the strongest one in a day
constexpr std::int32_t unclaimedMail = 1701;
constexpr ResultMail resultMail{1731, 1732};
constexpr std::size_t troopsPerSide = 10;
// The client's rankSort is passed to qualifierBoard as one of these kinds, and the frozen boards
// are stored under them. Their values therefore have to agree with PeakCorpsRanks and
// PeakPlayerRanks.
enum Boards : std::int32_t { QualifiedCorps = 1, QualifiedPlayers };

// What a player has done in one round. The merit covers the whole round, whichever corps it was
// earned for, and byCorps splits the same sum, so its values add up to merit once it is filled.
struct PeakService {
  std::int64_t corpsId = 0, merit = 0;  // the first one, and the merit of the round
  std::map<std::int64_t, std::int64_t> byCorps;
};
// Older saved games know only one corps.
std::map<std::int64_t, std::int64_t> meritByCorps(const PeakService& served) {
  if (!served.byCorps.empty()) return served.byCorps;
  return {{served.corpsId, served.merit}};
}

struct PeakFighter {
  std::map<std::int32_t, PeakService> rounds;
};
struct PeakFighters {
  std::map<RoleId, PeakFighter> byRole;
};
struct PeakClaims {
  std::vector<std::int32_t> rewards;
  std::map<std::int32_t, std::int32_t> purchases;  // by item
};
struct PeakPoints {
  std::int64_t count = 0;  // the shop takes them
};

const PeakFighters& fighters(const World& world) {
  return readRun<PeakFighters>(world, peakWarEvent);
}

// In the qualifiers a corps scores by the attacks that its members win, wherever that is.
std::int64_t qualifierScore(const World& world, const State& role) {
  const auto begun = stageBegins(world, peakWarEvent, PeakQualifiers);
  if (isStandIn(role.roleId))
    return pacedScore(role, peakWarEvent + stageOf(world, peakWarEvent).run, world.now - begun,
                      standInPace);
  const auto days = since(begun);
  return pointsPerVictory * (counted(role, Deed::DuelWon, days) + counted(role, Deed::Won, days));
}

Board qualifierScores(const World& world) {
  return board(world, onServer(0), [&](const State& role) { return qualifierScore(world, role); });
}

// Once the draw has awarded a board, the frozen copy is returned, so later victories or changes of
// corps no longer move it. Until then it is computed anew with each call.
Board qualifierBoard(const World& world, std::int32_t kind) {
  if (const auto* frozen = awarded(world, peakWarEvent, kind)) return *frozen;
  if (kind == QualifiedCorps) return corpsRanks(world, peakWarEvent);
  auto members = qualifierScores(world).entries;
  // Players without a corps are dropped before boardOf builds the final board, so they leave no
  // gaps in its ranks.
  std::erase_if(members, [&](auto& entry) { return roleAt(world, entry.id).junTuanId == 0; });
  return boardOf(std::move(members));
}

Board meritBoard(const World& world) {
  std::vector<Ranked> entries;
  for (const auto& [id, fighter] : fighters(world).byRole)
    entries.push_back({id, peakMeritOf(world, id)});
  return boardOf(std::move(entries));
}

// Keeps the order of the bracket's standings and numbers it 1, 2, 3 and so on. Sides with equal
// scores still get different ranks, because only the position counts here.
Board finalsBoard(const World& world) {
  std::vector<Ranked> entries;
  for (const auto* side : peakBracket(world).standings())
    entries.push_back({side->id, side->score});
  Board table{std::move(entries)};
  for (std::int32_t rank = 0; auto& entry : table.entries) entry.rank = ++rank;
  return table;
}

// Fills one line of a ranking. For players and corps alike, value1 is the fighting power and
// value2 the server's name. A disbanded corps keeps its name and server from the bracket but has
// no power.
RankData rowOf(const World& world, const Ranked& entry, bool isOfCorps) {
  RankData row{.id = entry.id, .rank = entry.rank, .value = entry.score};
  if (!isOfCorps) {
    row.name = roleAt(world, entry.id).jueSeMing;
    row.value1 = roleAt(world, entry.id).zhanDouLi;
    row.value2 = serverName(serverOf(look(world, entry.id)));
  } else if (const auto* corps = world.all<Corps>().find(entry.id)) {
    row.name = corps->name;
    row.value1 = corpsPower(world, *corps);
    row.value2 = serverNameOf(*corps);
  } else if (const auto* side = peakBracket(world).find(entry.id)) {  // it has been disbanded
    row.name = side->name;
    row.value2 = serverName(side->server);
  }
  return row;
}

std::vector<RankData> pageOf(const World& world, const Board& board, std::int32_t page,
                             bool isOfCorps) {
  std::vector<RankData> rows;
  for (const auto& entry : board.page(page, pageSize))
    rows.push_back(rowOf(world, entry, isOfCorps));
  return rows;
}

// The draw and the rounds.

Side sideOf(const World& world, const Corps& corps) {
  // A copy of the corps as it stands at the draw. Members whose troop cannot stand are left out,
  // and the others are sorted by power, strongest first, so that cutting the list to ten drops the
  // weakest. A corps with three such troops keeps three.
  Side side{.id = corps.id, .name = corps.name, .server = corps.server};
  for (const auto& seat : corps.members) {
    const State& member = look(world, seat.roleId);
    auto troop = troopOf(member, tournamentDefault(member));
    if (troop.stands()) side.troops.push_back(std::move(troop));
  }
  std::ranges::stable_sort(side.troops, std::greater(), &Troop::power);
  side.troops.resize(std::min(side.troops.size(), troopsPerSide));
  return side;
}

Tournament& changeBracket(World& world) { return ofRun<Tournament>(world, peakWarEvent); }

// Both boards must be awarded first, since the bracket is filled from the frozen corps board,
// which is read without a null check. The assignment then replaces whatever bracket the run had.
void draw(World& world) {
  for (const auto kind : {QualifiedCorps, QualifiedPlayers})
    award(world, peakWarEvent, qualifierBoard(world, kind), kind);
  auto& bracket = changeBracket(world) = {.terms = {.event = peakWarEvent}};
  for (const auto& [id, score, rank] : awarded(world, peakWarEvent, QualifiedCorps)->entries) {
    // A corps that no longer exists is passed over and takes up no place. If the third of nine is
    // gone, the ninth still gets in as the eighth side.
    const auto* corps = world.all<Corps>().find(id);
    if (corps && bracket.sides.size() < peakWarSides)
      bracket.sides.push_back(sideOf(world, *corps));
  }
  bracket.drawRound();
  freezeSeats(world, peakWarEvent);
}

// Battles in which nobody has scored are decided by the troops of both corps.
void finishRound(World& world) {
  auto& bracket = changeBracket(world);
  const auto hasUndecided = [&] {
    return std::ranges::count(bracket.matches, 0, &Match::winner) > 0;
  };
  if (!hasUndecided()) return;  // few corps have their champion before the last round
  // Closing the battles receives the bracket and may settle matches in it, which is why the
  // undecided ones are counted again afterwards.
  closePeakBattles(world, bracket);
  if (hasUndecided()) bracket.playRound(world);  // else it would begin the next round
  for (const auto& match : bracket.matchesOf(bracket.round))
    mailResult(world, bracket, match, resultMail, [&](std::int64_t corpsId) {
      // The members are those of this moment, not of the draw. A disbanded corps yields an empty
      // list, so nobody gets its mail.
      std::vector<RoleId> members;
      if (const auto* corps = world.all<Corps>().find(corpsId))
        for (const auto& seat : corps->members) members.push_back(seat.roleId);
      return members;
    });
  bracket.drawRound();
}

// Rewards.

PeakWarFinalsRewardsInfoRsp resultOf(const Player& p) {
  // The facts on which the rewards rest. Players without merit get only their merit rank and
  // qualifier result. For corpsType, bit_width(sides - 1) is the number of rounds needed: with
  // eight sides it is 3, so three wins give 3 + 1 - 3 = 1 and no win gives 4. With four sides, two
  // wins already give 1.
  const auto& world = p.world;
  const auto& bracket = peakBracket(world);
  PeakWarFinalsRewardsInfoRsp result{.meritRank = meritBoard(world).rankOf(p.id)};
  // Only players on the frozen board get a type: 1 if the corps they were in the race for reached
  // the bracket, otherwise 2.
  if (const auto* scores = awarded(world, peakWarEvent, QualifiedPlayers);
      scores && scores->rankOf(p.id) > 0)
    result.preselectType = bracket.find(corpsInRace(world, peakWarEvent, p.id)) ? 1 : 2;
  const auto& all = fighters(world).byRole;
  const auto fighter = all.find(p.id);
  if (fighter == all.end() || fighter->second.rounds.empty()) return result;
  const auto& rounds = fighter->second.rounds;
  // Each round is judged by the first corps the player earned merit for in it, so changing corps
  // during a round cannot turn a loss into a win. Rounds without merit and undecided matches count
  // as neither.
  for (const auto& match : bracket.matches) {
    const auto served = rounds.find(match.round);
    if (served == rounds.end() || match.winner == 0) continue;
    result.wins += match.winner == served->second.corpsId;
    result.losses += match.loser() == served->second.corpsId;
  }
  // Whoever has also fought for another corps still shares in the success of this one.
  const bool hasServed = std::ranges::any_of(rounds, [&](const auto& round) {
    return meritByCorps(round.second).contains(p.role.junTuanId);
  });
  // The champion has won every round. Few corps have fewer of them.
  if (const auto* side = bracket.find(p.role.junTuanId); side && hasServed)
    result.corpsType = std::int32_t(std::bit_width(bracket.sides.size() - 1)) + 1 - side->wins;
  return result;
}

std::vector<ItemCount> rewardFor(const Player& p, std::int32_t reward) {
  const auto state = peakStage(p.world).state;
  // State 0 means that the run has ended. It has to count as over, because mailUnclaimed asks for
  // the rewards in just that state. The qualifier reward is open earlier, as soon as the
  // qualifiers are past.
  const bool isOver = state == PeakResults || state == 0;
  if (reward == QualifierReward ? state == PeakQualifiers : !isOver) return {};
  return peakWarReward(reward, resultOf(p), openDays(p.world));
}

bool isClaimed(const Player& p, std::int32_t reward) {
  return std::ranges::count(readRun<PeakClaims>(p.world, p.id, peakWarEvent).rewards, reward) > 0;
}

// Having nothing to claim is refused before a repeated claim is, and the claim is noted before the
// items are given.
void claim(Player& p, std::int32_t reward) {
  const auto items = rewardFor(p, reward);
  if (items.empty()) refuse(Code::Impossible);
  if (isClaimed(p, reward)) refuse(Code::WarRewardClaimed);
  ofRun<PeakClaims>(p, peakWarEvent).rewards.push_back(reward);
  giveAll(p, items);
}

// What nobody has claimed by the end of the run arrives by mail.
void mailUnclaimed(World& world) {
  // All open rewards of a player go into a single mail. Each is marked as claimed on the way, so a
  // second pass would find nothing left to send.
  for (const auto id : humansIn(world)) {
    Player p(world, id);
    std::vector<ItemCount> items;
    for (const auto reward : peakWarRewards) {
      if (isClaimed(p, reward) || rewardFor(p, reward).empty()) continue;
      addItems(items, rewardFor(p, reward));
      ofRun<PeakClaims>(p, peakWarEvent).rewards.push_back(reward);
    }
    if (!items.empty()) sendMail(p, {.cfgId = unclaimedMail, .items = items});
  }
}

// The pause after a round and the final results both settle the round just fought. States that are
// not listed, such as the qualifiers, need no preparation here.
void changeStage(World& world, const Stage& stage) {
  switch (stage.state) {
    case 0:
      return mailUnclaimed(world);
    case PeakDraw:
      return draw(world);
    case PeakMuster:
      return openPeakBattles(world, stage.sub);
    case PeakFighting:
      return beginPeakBattles(world);
    case PeakPause:
    case PeakResults:
      return finishRound(world);
  }
}

// Answers.

PeakWarSide describe(const World& world, std::int64_t corpsId, std::int64_t score) {
  // Name and server come from the bracket, so a disbanded corps can still be shown, with a power
  // of 0. An empty side of a match gives an empty description.
  const auto* side = peakBracket(world).find(corpsId);
  if (!side) return {};
  const auto* corps = world.all<Corps>().find(corpsId);
  return {corpsId, side->name, serverName(side->server), corps ? corpsPower(world, *corps) : 0,
          score};
}

PeakWarPair pairOf(const World& world, const Match& match, std::int32_t battleId) {
  PeakWarPair pair{battleId, describe(world, match.first, match.firstWins),
                   describe(world, match.second, match.secondWins), match.winner};
  // Battle ids are used again in each round, so the match must agree too. Otherwise a finished
  // match would show the score of a later battle with the same id. While its own battle is on, the
  // current score, cut to a whole number, replaces the wins.
  if (const auto* battle = findPeakBattle(world, battleId); battle && battle->match == match.id) {
    pair.first.score = std::int64_t(peakScore(world, *battle, 0));
    pair.second.score = std::int64_t(peakScore(world, *battle, 1));
  }
  return pair;
}

std::vector<PeakWarPair> pairsOf(const World& world, std::int32_t round) {
  std::vector<PeakWarPair> pairs;
  // Whoever has nobody to fight has no battle; those numbers come last.
  std::int32_t next = firstPeakBattle, unused = lastPeakBattle;
  // With ids from 11 to 14, a fought match, one without an opponent and another fought match get
  // 11, 14 and 12.
  for (const auto& match : peakBracket(world).matchesOf(round))
    pairs.push_back(pairOf(world, match, match.second == 0 ? unused-- : next++));
  return pairs;
}

PeakWarBattleInfoRsp battleInfo(const World& world, const PeakWarBattleInfoReq& m) {
  constexpr std::size_t shown = 5;
  const auto pairs = pairsOf(world, m.round);
  const auto pair = std::ranges::find(pairs, m.btlId, &PeakWarPair::btlId);
  if (pair == pairs.end()) refuse(Code::Impossible);
  PeakWarBattleInfoRsp info{m.round, *pair};
  // The fighters of both corps are merged, with value1 changed from their power to their corps id
  // so that the client can tell the sides apart. The five with the most merit remain, and on equal
  // merit those of the first corps come first.
  for (const auto corpsId : {pair->first.corpsId, pair->second.corpsId})
    for (auto& row : peakFighters(world, m.round, corpsId)) {
      row.value1 = corpsId;
      info.heroes.push_back(row);
    }
  std::ranges::stable_sort(info.heroes, std::greater(), &RankData::value);
  info.heroes.resize(std::min(info.heroes.size(), shown));
  return info;
}

PeakWarItemExchangeRsp exchange(Player& p, const PeakWarItemExchangeReq& m) {
  const auto* goods = config<DFDJshangdianCfg>().find(m.itemId);
  if (!goods || m.amount < 1) refuse(Code::Impossible);
  if (!isRunning(p.world, peakWarEvent)) refuse(Code::PeakWarShopClosed);
  auto& bought = ofRun<PeakClaims>(p, peakWarEvent).purchases[m.itemId];
  // The limit holds for the whole run, as purchases are stored with it. With a limit of 5 and 3
  // bought, 2 more are accepted and 3 are refused.
  if (m.amount > goods->limit - bought) refuse(Code::PeakWarSoldOut);
  bought += m.amount;
  auto& points = p.get<PeakPoints>().count;
  points -= goods->price * m.amount;
  if (points < 0) refuse(Code::PeakWarTooFewPoints);
  give(p, m.itemId, std::int64_t(goods->count) * m.amount);
  return {m.itemId, bought, points};
}

void answerRanks() {
  answer<PeakWarPreselectRankReq>([](Player& p, auto& m) {
    if (m.rankSort != PeakCorpsRanks && m.rankSort != PeakPlayerRanks) refuse(Code::Impossible);
    return PeakWarPreselectRankRsp{
        m.page, m.rankSort,
        pageOf(p.world, qualifierBoard(p.world, m.rankSort), m.page, m.rankSort == PeakCorpsRanks)};
  });
  answer<PeakWarFinalsRankInfoReq>([](Player& p, auto& m) {
    const bool isOfCorps = m.type == PeakCorpsRanks;
    const auto board = isOfCorps ? finalsBoard(p.world) : meritBoard(p.world);
    const auto own = isOfCorps ? p.role.junTuanId : p.id;
    return PeakWarFinalsRankInfoRsp{
        m.type, rowOf(p.world, {own, board.scoreOf(own), board.rankOf(own)}, isOfCorps), m.page,
        pageOf(p.world, board, m.page, isOfCorps)};
  });
}

const Feature leavers([] {
  // resultOf looks up the corps by the player's present membership, so its success can no longer
  // be found after leaving. The reward is therefore claimed when the membership ends.
  lastsUntil(server::Lasting::Corps, [](Player& p, auto) { claim(p, CorpsReward); });
  scoresForCorps(peakWarEvent, qualifierScores);
});

const Feature peakWars([] {
  onCorpsRenamed([](World& world, const Corps& corps) {
    // The bracket holds its own copy of the name, which has to follow the change. The read-only
    // lookup comes first, so a corps outside the bracket touches nothing.
    if (peakBracket(world).find(corps.id)) changeBracket(world).find(corps.id)->name = corps.name;
  });
  onStage(peakWarEvent, changeStage);
  // The players learn of a stage only after everything has been made ready for it.
  announces(peakWarEvent, KfzEvent::PeakWar, [](const World& world, RoleId id, auto& notice) {
    notice.subState = peakBattleOf(world, id);
  });
  enrolls(peakWarEvent, PeakQualifiers, [](Player& p) {
    constexpr std::int64_t victories = 200;  // enough for any corps to qualify
    // At 10 points each, these victories add 2000 to the qualifier score.
    did(p, Deed::DuelWon, victories);
  });
  answerRanks();
  answer<PeakWarServerTableReq>([](Player& p, auto&) {
    std::set<std::string> servers;
    for (const auto& corps : p.world.all<Corps>()) servers.insert(serverNameOf(corps));
    return PeakWarServerTableRsp{{servers.begin(), servers.end()}};
  });
  answer<PeakWarMatchTableReq>([](Player& p, auto&) {
    PeakWarMatchTableRsp table;
    for (std::int32_t round = 1; round <= peakWarRounds; ++round)
      table.matchTable.push_back({round, pairsOf(p.world, round)});
    return table;
  });
  answer<PeakWarBattleInfoReq>([](Player& p, auto& m) { return battleInfo(p.world, m); });
  answer<PeakWarRewardsInfoReq>([](Player& p, auto&) {
    PeakWarRewardsInfoRsp rewards;
    // The state sent is 2 for claimed, 1 for ready to claim and 0 for not available.
    for (const auto reward : peakWarRewards)
      rewards.list.push_back({reward, isClaimed(p, reward) ? 2 : !rewardFor(p, reward).empty()});
    return rewards;
  });
  answer<PeakWarRewardsGetReq>([](Player& p, auto& m) {
    claim(p, m.type);
    return PeakWarRewardsGetRsp{m.type};
  });
  answer<PeakWarFinalsRewardsInfoReq>([](Player& p, auto&) { return resultOf(p); });
  answer<PeakWarShopInfoReq>([](Player& p, auto&) {
    const auto stage = peakStage(p.world);
    return PeakWarShopInfoRsp{
        stage.state != 0 ? std::int64_t(stage.runUntil) : 0, p.read<PeakPoints>().count,
        countersOf(readRun<PeakClaims>(p.world, p.id, peakWarEvent).purchases)};
  });
  answer<PeakWarItemExchangeReq>([](Player& p, auto& m) { return exchange(p, m); });
});

}  // namespace

Stage peakStage(const World& world) { return stageOf(world, peakWarEvent); }

const Tournament& peakBracket(const World& world) {
  return readRun<Tournament>(world, peakWarEvent);
}

void addPeakMerit(Player& p, std::int32_t round, std::int64_t merit) {
  auto& served = ofRun<PeakFighters>(p.world, peakWarEvent).byRole[p.id].rounds[round];
  // The split must be filled before the new merit is added, or old merit would be counted twice. A
  // saved 30 for corps 7 and a new 10 for corps 9 become 7: 30 and 9: 10, with a merit of 40.
  served.byCorps = meritByCorps(served);
  if (served.corpsId == 0) served.corpsId = p.role.junTuanId;
  served.merit += merit;
  served.byCorps[p.role.junTuanId] += merit;
  p.get<PeakPoints>().count += merit;
}

// Adds up the merit for all corps, so changing corps costs a player nothing here. Someone who has
// not fought has 0.
std::int64_t peakMeritOf(const World& world, RoleId id, std::int32_t round) {
  const auto& all = fighters(world).byRole;
  if (!all.contains(id)) return 0;
  std::int64_t sum = 0;
  for (const auto& [each, served] : all.at(id).rounds)
    if (round == 0 || round == each) sum += served.merit;
  return sum;
}

// Lists who fought for this corps in the round, each with only the merit earned for it. Someone
// who changed corps during the round can thus appear under both, with different values.
std::vector<RankData> peakFighters(const World& world, std::int32_t round, std::int64_t corpsId) {
  std::vector<Ranked> entries;
  for (const auto& [id, fighter] : fighters(world).byRole)
    if (const auto served = fighter.rounds.find(round); served != fighter.rounds.end())
      for (const auto& [corps, merit] : meritByCorps(served->second))
        if (corps == corpsId) entries.push_back({id, merit});
  std::vector<RankData> rows;
  for (const auto& entry : boardOf(std::move(entries)).entries)
    rows.push_back(rowOf(world, entry, false));
  return rows;
}

}  // namespace server
