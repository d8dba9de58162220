#include "kite/core/random.h"
#include "kite/rule/arena/board.h"
#include "kite/rule/bag/item.h"
#include "server/answer.h"
#include "server/arena/board_race.h"
#include "server/as_of.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/deeds.h"
#include "server/open_days.h"
#include "server/rows.h"
#include "server/service/rankings.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/topics.h"

// A member's day on the board: action power, rolls, rewards and rankings.
namespace server {
namespace {

enum RewardStatus : std::int32_t { Unmet, Claimable, Claimed };
constexpr auto standInMove = "boardStandInMove";
constexpr double standInPause = 25;
constexpr auto powerReturns = "boardPowerReturns";

struct BoardDay {
  std::int32_t day = 0;
  std::int32_t power = boardSettings().xingdongli;
  double powerAt = 0;  // from when the next point recovers
  std::int32_t purchases = 0;
  bool hasFinished = false;
  std::vector<std::int32_t> claimedTargets;
};

// Kept outside BoardDay, so a prize not yet claimed doesn't vanish when a new BoardDay begins;
// empty means nothing to claim.
struct FinishPrize {
  std::vector<ItemCount> items;
};

// What the command "dice" has fixed.
struct LoadedDice {
  std::vector<std::int32_t> next;
};

Topic boardTopic(const Player& p) { return {TopicKind::Board, p.role.junTuanId}; }

bool isWatching(const Player& p) {
  const auto presence = p.world.online.find(p.id);
  return presence != p.world.online.end() && presence->second.watched.contains(TopicKind::Board);
}

// Weeks count from 1: days 1 to 7 give week 1, day 8 gives week 2.
std::int32_t gradeOf(const World& world) { return boardGrade((openDays(world) - 1) / 7 + 1); }

// Works on a copy, so callers that merely look store nothing. Say the limit is 10 and a point
// takes 60 seconds: power 7 with powerAt 1000 becomes 9 at time 1150, and powerAt moves to 1120,
// which keeps the 30 seconds towards the next point. Power already above the limit is not cut.
BoardDay recovered(BoardDay today, double now) {
  const auto settings = boardSettings();
  if (today.power < settings.xingdongli) {
    const auto points = std::max(0.0, std::floor((now - today.powerAt) / settings.recovery));
    today.power = std::int32_t(std::min<double>(today.power + points, settings.xingdongli));
    today.powerAt += points * settings.recovery;
  }
  // While power is full the clock stands at the present; otherwise the time spent full would count
  // as recovery as soon as a point is used.
  if (today.power >= settings.xingdongli) today.powerAt = now;
  return today;
}

BoardDay& changeDay(Player& p) {
  auto& today = ofToday<BoardDay>(p);
  return today = recovered(today, p.world.now);
}

// Whoever looks at the board sees each point come back.
void awaitPower(Player& p) {
  const auto today = recovered(readToday<BoardDay>(p), p.world.now);
  // Full power or a closed board sets no deadline, which ends the chain until something calls this
  // again.
  if (isWatching(p) && today.power < boardSettings().xingdongli)
    p.later(std::max(1.0, today.powerAt + boardSettings().recovery - p.world.now), powerReturns);
}

std::int32_t rollFairly() { return std::int32_t(random(1, 6)); }

// Loaded rolls go first, from the front: after the command dice 3 6 1 the piece moves 3, and a
// duel at the end of that leg is won 6 to 1.
std::int32_t rollFor(Player& p) {
  if (p.read<LoadedDice>().next.empty()) return rollFairly();
  auto& next = p.get<LoadedDice>().next;
  const auto rolled = next.front();
  next.erase(next.begin());
  return rolled;
}

// Everything is booked here, so closing the board during the playback loses nothing.
void roll(Player& p) {
  auto& race = raceOf(p);
  auto& today = changeDay(p);
  if (today.hasFinished) refuse(Code::AlreadyAtFinish);
  if (today.power-- <= 0) refuse(Code::NoActionPower);
  // Drawn before movePiece() so that loaded dice serve the move first and duels after it.
  const auto rolled = rollFor(p);
  const auto move = movePiece(p.world, race, p.id, rolled, [&] { return rollFor(p); });

  if (move.prize.id != 0) give(p, move.prize.id, move.prize.count);
  // Sent before the item's effect on power is added; if there is one, the next message carries the
  // corrected figure.
  p.push(BfDiceRsp{rolled, today.power, {move.prize.id, move.prize.count}, today.purchases});
  if (move.powerChange != 0)
    p.push(BfBUffPowerRsp{today.power = std::max(today.power + move.powerChange, 0)});
  if (move.finishRank != 0) {
    today.hasFinished = true;
    // Fixed with today's grade and rank, so a later claim pays the same even if the grade has
    // risen.
    p.get<FinishPrize>().items = finishRewards(move.finishRank, gradeOf(p.world));
    did(p, Deed::BoardFinished);
  }
  did(p, Deed::BoardRolled);
  did(p, Deed::BoardSteps, rolled);
  did(p, Deed::BoardDuelWon, move.duelsWon);
  tell(p.world, boardTopic(p), move.notice);
}

void buyPower(Player& p) {
  raceOf(p);
  auto& today = changeDay(p);
  if (today.hasFinished) refuse(Code::AlreadyAtFinish);
  // A point may have recovered since the client last heard; then nothing is charged.
  if (today.power == 0) {
    const auto price = actionPowerPrice(today.purchases++);
    if (!price) refuse(Code::NoMorePowerSold);
    take(p, GameDef::ITEM_GOLD, *price);
    today.power += boardSettings().powerBought;
  }
  p.push(BfDiceRsp{.power = today.power, .powerBuyTimes = today.purchases});
}

BfnStepRsp roadOf(Player& p, BoardRefresh refresh) {
  const auto& race = raceOf(p);
  BfnStepRsp road{.powerBuyTimes = readToday<BoardDay>(p).purchases, .refreshType = refresh};
  for (std::int32_t grid = 0; grid <= finishGrid(); ++grid)
    road.gList.push_back(gridInfo(p.world, race, grid));
  return road;
}

// Returns ids rather than pointers, because movePiece() reorders the pieces. Those at the finish
// are left out, since movePiece() refuses to move them.
std::vector<RoleId> standInsOnTheRoad(const BoardRace& race) {
  std::vector<RoleId> ids;
  for (const auto& piece : race.pieces)
    if (isStandIn(piece.roleId) && piece.grid != finishGrid()) ids.push_back(piece.roleId);
  return ids;
}

// Stand-ins make up the rolls that they would have made since midnight, each at its time. Whoever
// is watching sees the board change at once.
void catchUpStandIns(Player& p) {
  constexpr double minute = 60;
  auto& race = raceOf(p);
  std::set<std::int32_t> changed;
  const double now = p.world.now;
  // Rolls that were due before the last record come after it, so that the newest record stays
  // first.
  double at = race.records.empty() ? timeOn(race.day) : double(race.records.front().recordTime);
  while (at < now) {
    at = std::min(at + minute, now);
    const AsOf then(p.world, at);
    for (const RoleId id : standInsOnTheRoad(race)) {
      const auto rolls = pacedScore(look(p.world, id), race.day, timeOfDay(at), 45);
      // The piece is looked up anew each time, since a move changes its place in the list.
      while (race.find(id)->rolls < rolls && race.find(id)->grid != finishGrid()) {
        const auto move = movePiece(p.world, race, id, rollFairly(), rollFairly);
        for (const auto& leg : move.notice.roundList)
          for (const auto& grid : leg.gridList) changed.insert(grid.gid);
      }
    }
  }
  // Told after all the rolls, so a grid touched many times is sent once, as it finally stands.
  for (const auto grid : changed)
    tell(p.world, boardTopic(p), BFUpdateGridNotify{gridInfo(p.world, race, grid)});
}

void answerMoves() {
  answer<BfOpenReq>([](Player& p, auto&) { return BfOpenRsp{p.role.junTuanId != 0}; });
  answer<BfnStepReq>([](Player& p, auto&) {
    catchUpStandIns(p);
    return roadOf(p, BoardAsListed);
  });
  // Both branches push their own BfDiceRsp, so this handler returns no answer.
  answer<BfDiceReq>([](Player& p, auto& m) { m.type == BuyActionPower ? buyPower(p) : roll(p); });
  answer<BfRecordReq>([](Player& p, auto&) { return BfRecordRsp{raceOf(p).records}; });
  answer<BfSceneNotify>([](Player& p, auto& m) {
    if (m.hScene != 1 || p.role.junTuanId == 0) return unwatch(p, TopicKind::Board);
    // Must come before awaitPower(), which sets a deadline just for those who watch.
    watch(p, boardTopic(p));
    p.later(standInPause, standInMove);
    awaitPower(p);
  });
  changed<BoardDay>([](Player& p, const BoardDay& before) {
    if (before.power != p.read<BoardDay>().power) awaitPower(p);
  });
  due(powerReturns, [](Player& p, auto) {
    if (!isWatching(p)) return;
    // The recovered point is shown but not stored, so the changed<BoardDay> hook doesn't run for
    // it and the next wait is set here.
    p.push(BfBUffPowerRsp{recovered(readToday<BoardDay>(p), p.world.now).power});
    awaitPower(p);
  });
  due(standInMove, [](Player& p, auto) {
    // Returning without again() ends the chain; opening the board starts it anew.
    if (!isWatching(p) || p.role.junTuanId == 0) return;
    auto& race = raceOf(p);
    const auto ids = standInsOnTheRoad(race);
    if (ids.empty()) return;
    const RoleId mover = ids[std::size_t(random(0, std::ssize(ids) - 1))];
    tell(p.world, boardTopic(p), movePiece(p.world, race, mover, rollFairly(), rollFairly).notice);
    p.again(standInPause, standInMove);
  });
  due("day", [](Player& p, auto) {
    if (isWatching(p) && p.role.junTuanId != 0) p.push(roadOf(p, BoardHasNewRace));
  });
  changed<Role>([](Player& p, const Role& before) {
    if (p.role.junTuanId == before.junTuanId) return;
    for (const auto corps : {before.junTuanId, p.role.junTuanId})
      if (corps != 0 && isHuman(p.id))
        tell(p.world, Topic{TopicKind::Board, corps},
             BfnStepRsp{.refreshType = BoardHasNewMembers});
  });
}

// An unclaimed prize counts whatever its day, so it is checked before today's finish. Takes a
// State so that the ranking can ask about other members.
RewardStatus finishStatus(const State& role, const World& world) {
  if (!role.get<FinishPrize>().items.empty()) return Claimable;
  const auto& today = role.get<BoardDay>();
  return today.day == dayOf(world) && today.hasFinished ? Claimed : Unmet;
}

const DaFuWengMuBiaoCfg& targetsOf(const World& world) {
  return requiredRow<DaFuWengMuBiaoCfg>(gradeOf(world));
}

std::vector<BigRicherDailyInfo> targetProgress(const Player& p) {
  const auto& targets = targetsOf(p.world);
  const auto claimed = readToday<BoardDay>(p).claimedTargets;
  std::vector<BigRicherDailyInfo> progress;
  for (std::size_t at = 0; at < targets.condition.size(); ++at) {
    // Target ids count from 1, so condition[0] belongs to id 1; claimTarget() subtracts the 1
    // again.
    const auto id = std::int32_t(at) + 1;
    const auto value = counted(p.state(), DeedName(targets.deed.at(at)), today(p.world));
    const auto open = value >= targets.condition[at] ? Claimable : Unmet;
    progress.push_back({id, value, contains(claimed, id) ? Claimed : open});
  }
  return progress;
}

// With the finish prize and two targets open, the rank tabs get the counts 1 and 2 apart, and
// other places a sum of 3.
BigRicherRedDotRsp redDots(const Player& p, std::int32_t place) {
  const std::int32_t finish = finishStatus(p.state(), p.world) == Claimable;
  const auto targets =
      std::int32_t(std::ranges::count(targetProgress(p), Claimable, &BigRicherDailyInfo::status));
  if (place == DotsOnRankTabs) return {place, {{1, finish}, {2, targets}}};
  return {place, {{1, finish + targets}}};
}

void claimTarget(Player& p, std::int32_t id) {
  const auto progress = targetProgress(p);
  const auto target = std::ranges::find(progress, id, &BigRicherDailyInfo::id);
  if (target == progress.end() || target->status != Claimable) refuse(Code::NoBoardReward);
  changeDay(p).claimedTargets.push_back(id);
  giveAll(p, required(targetsOf(p.world).reward, std::size_t(id - 1)));
}

void claimFinishPrize(Player& p) {
  if (finishStatus(p.state(), p.world) != Claimable) refuse(Code::NoBoardReward);
  giveAll(p, std::exchange(p.get<FinishPrize>().items, {}));
}

void answerRewards() {
  for (const auto end : {Lasting::Day, Lasting::Corps})
    lastsUntil(end, [](Player& p, auto) { claimFinishPrize(p); });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    for (const auto& target : targetProgress(p))
      if (target.status == Claimable) claimTarget(p, target.id);
  });
  answer<BigRicherDailyReq>([](Player& p, auto&) { return BigRicherDailyRsp{targetProgress(p)}; });
  answer<BfRewardReq>([](Player& p, auto& m) {
    if (m.type == FinishReward) {
      claimFinishPrize(p);
      return BfRewardRsp{FinishReward, Claimed};
    }
    claimTarget(p, m.targetId);
    return BfRewardRsp{DailyTargetReward, Claimed, m.targetId};
  });
  answer<BigRicherRedDotReq>([](Player& p, auto& m) { return redDots(p, m.type); });
  due("day", [](Player& p, auto) {
    if (isOnline(p.world, p.id) && p.role.junTuanId != 0) p.push(redDots(p, DotsOutside));
  });
}

void answerRankings() {
  const auto standings = [](const Player& p) {
    std::vector<Ranked> entries;
    // Looks without raceOf(), which would refuse a player without a corps and could change the
    // race; a race of another day yields an empty list.
    const auto* race = p.world.all<BoardRace>().find(p.role.junTuanId);
    if (race && race->day == dayOf(p.world))
      for (const auto& piece : race->standings()) entries.push_back({piece.roleId, piece.grid});
    return boardOf(std::move(entries), 0);
  };
  const auto describe = [](const World& world, RankData& row) {
    const State& role = look(world, row.id);
    const auto& held = role.get<BoardDay>();
    const auto today = held.day == dayOf(world) ? held : BoardDay();
    row.name = role.get<Role>().jueSeMing;
    row.value1 = recovered(today, world.now).power;
    row.value3 = finishStatus(role, world);
    row.level = row.value == finishGrid() || today.hasFinished;
  };
  ranks(RankType::Race, {.board = standings, .describe = describe, .isPaged = false});

  // Ranks by the sum of dice rolled, which items and duels don't change, so the order can differ
  // from the places on the road.
  answer<CorpsBigRicherStepRankReq>([](Player& p, auto&) {
    std::vector<Ranked> entries;
    for (const auto& piece : raceOf(p).pieces) entries.push_back({piece.roleId, piece.steps});
    CorpsBigRicherStepRankRsp ranking;
    for (const auto& [id, steps, rank] : boardOf(std::move(entries)).entries)
      ranking.rankList.push_back({id, rank, roleAt(p.world, id).jueSeMing, steps, id == p.id});
    return ranking;
  });
}

void addCommands() {
  // dice N...: the player's next rolls, duels included.
  command("dice", [](Player& p, const Words& words) {
    auto& next = p.get<LoadedDice>().next = {};
    for (std::size_t at = 0; at < words.size(); ++at)
      next.push_back(std::min(words.number(at, 1), 6));
  });
  // boardScene OWN OTHER [TRAP_GRID ITEM]...: the player and one other member stand on these grids,
  // the rest at the start, with only these traps. Stand-ins have no rolls to make up.
  command("boardScene", [](Player& p, const Words& words) {
    auto& race = raceOf(p);
    auto other = words.number(1);
    for (auto& piece : race.pieces) {
      // The first other piece in the list takes the second grid and leaves 0 for those after it.
      const auto grid = piece.roleId == p.id ? words.number(0) : std::exchange(other, 0);
      piece.grid = std::min(grid, finishGrid());
      piece.rolls = 100;
    }
    race.traps.clear();
    for (std::size_t at = 2; at < words.size(); at += 2)
      race.traps[words.number(at)] = words.number(at + 1);
    tell(p.world, boardTopic(p), roadOf(p, BoardAsListed));
    p.cancel(standInMove);
  });
}

const Feature boardGame([] {
  answerMoves();
  answerRewards();
  answerRankings();
  addCommands();
});

}  // namespace
}  // namespace server
