/*
 * Runs a shooting event, from laying out a round to paying its prizes. beginRound() stores a
 * schedule of targets in the player's ShootingRound, and a deadline pushes it to the client.
 * shoot() then removes what was hit and adds to both the round's score and the event's, which the
 * ranking and the score prizes draw on. Rounds used and bought are counted by day, while claimed
 * prizes belong to the run of the event.
 */
#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "server/activity/run.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/rows.h"
#include "server/service/unclaimed.h"
#include "server/world/map_events.h"

// The simulated battlefield. The server lays out the targets, and tests each reported hit itself.
namespace server {
namespace {

constexpr EventId event = GameDef::YYHD_ACT_12166_ID;
constexpr std::int32_t playing = 1, claiming = 2;
constexpr auto targetsAppear = "shootingTargetsAppear", roundEnds = "shootingRoundEnds";
constexpr double standInPace = 4400;  // about what the free rounds bring without a miss
constexpr double tolerance = 3;       // seconds that a shot's time may differ from the server's

struct ShootingDay {
  std::int32_t day = 0;
  std::int32_t used = 0, bought = 0;
};

// Kept in the form of the message that is pushed, so a returning player gets the remaining targets
// along with the shots and score so far.
struct ShootingRound {
  MoniZcMonsterNotify field;  // without the targets that are hit
};

struct ShootingClaims {
  std::vector<std::int32_t> claimed;
};

Board shootingBoard(const World& world) {
  return eventBoard(world, event, [](double) { return standInPace; });
}

// The states are 0 for a score not reached, 1 for a prize that can be claimed and 2 for one
// already claimed; infoFor() counts the ones.
std::vector<KeyInt32> scoreRewardsOf(const Player& p) {
  const auto& claimed = readRun<ShootingClaims>(p.world, p.id, event).claimed;
  std::vector<KeyInt32> states;
  for (const auto& row : config<MNZCJiFenRewardCfg>())
    states.push_back(
        {row.id, contains(claimed, row.id) ? 2 : eventScoreOf(p.world, p.id, event) >= row.score});
  return states;
}

// Spending the last shot ends a round before its time, so the next can begin at once. Hitting the
// last target does not.
bool isUnderWay(const World& world, const ShootingRound& round) {
  return world.now < round.field.endTime &&
         round.field.shotsFired < settingsOf<MNZCCommonCfg>().shots;
}

MoniZcInfoRsp infoFor(const Player& p) {
  const auto stage = stageOf(p.world, event).state;
  const auto today = readToday<ShootingDay>(p);
  // The stage `playing` goes out as 2 and `claiming` as 3. A round still under way is not yet
  // counted in tzNum: 3 used gives 2. max() covers a round that outlasts its day, when today's
  // count is still 0.
  return {.status = stage == 0 ? 0 : stage + 1,
          .rewardState = hasClaimed(p.world, p.id, event),
          .selfRank = shootingBoard(p.world).rankOf(p.id),
          .freeNum = settingsOf<MNZCCommonCfg>().freeNum + today.bought,
          .tzNum = std::max(0, today.used - isUnderWay(p.world, p.read<ShootingRound>())),
          .buyNum = today.bought,
          .dotNum = std::int32_t(std::ranges::count(scoreRewardsOf(p), 1, &KeyInt32::value)),
          .score = eventScoreOf(p.world, p.id, event)};
}

void layOutRound(Player& p) {
  constexpr double apart = 0.8, lastEntry = 3;                        // seconds
  constexpr std::int32_t lanes = 6, firstLane = 70, laneHeight = 80;  // all below the horizon
  const auto settings = settingsOf<MNZCCommonCfg>();
  auto& today = ofToday<ShootingDay>(p);
  // Counting before the check is fine because a refusal takes the count back.
  if (++today.used > settings.freeNum + today.bought) refuse(Code::MapLimitReached);
  auto& round = p.get<ShootingRound>() = {{.endTime = p.world.now + settings.seconds}};
  // Targets enter 0.8 seconds apart, none in the last 3 seconds: a round of 30 seconds would get
  // 34, the last entering at 26.4.
  for (std::int32_t id = 0; id * apart < settings.seconds - lastEntry; ++id) {
    const auto lane = std::int32_t(random(0, lanes - 1));
    // The drawn kind is later looked up as a row id, so the rows must be numbered from 1 without
    // gaps. Lanes lie from 70 to 470, and even ones get 1, odd ones -1.
    round.field.monsterList.push_back(
        {id + 1, std::int32_t(random(1, std::int64_t(config<MNZCMonsterCfg>().size()))),
         p.world.now + id * apart, firstLane + lane * laneHeight, lane % 2 == 0 ? 1 : -1});
  }
  p.later(settings.seconds, roundEnds);
}

// Whoever has left a round finds it again while it lasts.
void beginRound(Player& p) {
  requireStage(p.world, event, playing);
  if (!isUnderWay(p.world, p.read<ShootingRound>())) layOutRound(p);
  p.later(0, targetsAppear);  // after the answer, which opens the screen that draws them
}

MoniZcShootingRsp shoot(Player& p, const MoniZcShootingReq& m) {
  auto& round = p.get<ShootingRound>();
  // The shot's own time decides, not its arrival: with an end at 100 and now at 102, a shot at
  // 99.5 counts and one at 100.5 does not.
  const bool isInTime =
      std::abs(m.time - p.world.now) <= tolerance && m.time <= round.field.endTime;
  const bool isInField = m.pos.x >= 0 && m.pos.x <= shootingWidth;
  // A shot that does not count costs nothing and is answered with the unchanged score instead of a
  // refusal.
  if (stageOf(p.world, event).state != playing || !isInTime || !isInField ||
      round.field.shotsFired >= settingsOf<MNZCCommonCfg>().shots)
    return {round.field.score};
  ++round.field.shotsFired;
  // One shot may hit several targets. Each is tested once, and erasing it keeps a later report
  // from scoring it again.
  std::erase_if(round.field.monsterList, [&](const MoniZcMonster& target) {
    if (!contains(m.hitList, target.id) || !isTargetHit(target, m.pos, m.time)) return false;
    const auto score = requiredRow<MNZCMonsterCfg>(target.cfgId).score;
    round.field.score += score;
    addEventScore(p, event, score);
    return true;
  });
  return {round.field.score};
}

// Index 0 stands for the rank prize, any other for the score prize with that row id. Score prizes
// need no particular stage here.
void claim(Player& p, std::int32_t index) {
  if (index == 0)
    return giveAll(p, prizeOfRank(rankPrizes(&MNZCPaiMingRewardCfg::rank), claimRank(p, event)));
  const auto& row = requiredRow<MNZCJiFenRewardCfg>(index);
  if (eventScoreOf(p.world, p.id, event) < row.score) refuse(Code::Impossible);
  claimOnce(ofRun<ShootingClaims>(p, event).claimed, index);
  giveAll(p, row.reward);
}

// When the run ends, each prize is tried in a wasGranted() of its own, because claim() throws
// where the score falls short and the other prizes must still be tried.
const RulesRow rules(event, {.ends = [](Run& run) {
                       wasGranted([&] { claim(run.p, 0); });
                       for (const auto& row : config<MNZCJiFenRewardCfg>())
                         wasGranted([&] { claim(run.p, row.id); });
                     }});

const Feature battlefield([] {
  due(targetsAppear, [](Player& p, auto) { p.push(p.read<ShootingRound>().field); });
  due(roundEnds, [](Player& p, auto) { p.push(infoFor(p)); });
  onStage(event, [](World& world, const Stage& stage) {
    if (stage.state == claiming) award(world, event, shootingBoard(world));
  });
  answer<MoniZcInfoReq>([](Player& p, auto&) { return infoFor(p); });
  answer<MoniZcScoreInfoReq>(
      [](Player& p, auto&) { return MoniZcScoreInfoRsp{scoreRewardsOf(p)}; });
  answer<MoniZcRankReq>([](Player& p, auto&) {
    return MoniZcRankRsp{rankingFor(p, event, shootingBoard(p.world), Contestants::Players)};
  });
  answer<MoniZcBuyTimesReq>([](Player& p, auto&) {
    requireStage(p.world, event, playing);
    // With a limit of 3, the fourth purchase makes this 4 and is refused, which also undoes the
    // increment.
    const auto bought = ++ofToday<ShootingDay>(p).bought;
    if (bought > settingsOf<MNZCCommonCfg>().buyLimit) refuse(Code::MapLimitReached);
    take(p, GameDef::ITEM_GOLD, settingsOf<MNZCCommonCfg>().price);
    p.push(infoFor(p));
    return MoniZcBuyTimesRsp{bought};
  });
  answer<MoniZcChallengeReq>([](Player& p, auto&) {
    beginRound(p);
    return MoniZcChallengeRsp{};
  });
  answer<MoniZcShootingReq>([](Player& p, auto& m) { return shoot(p, m); });
  answer<MoniZcGetRewardReq>([](Player& p, auto& m) {
    claim(p, m.index);
    return MoniZcGetRewardRsp{m.index};
  });
});

}  // namespace
}  // namespace server
