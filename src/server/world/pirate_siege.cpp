/*
 * Sends wave after wave against a player's base until one wins or no further wave is configured. A
 * start request opens the siege and sendWave sets a timer; when it is due, fightWave has the duel,
 * pays for a repelled wave and either sends the next one or ends the siege. Each player's state is
 * kept in SiegeDefense, and infoFor combines it with the stage of the event, so the handlers and
 * fightWave get one answer to whether the siege is on. When claiming begins, the board is stored,
 * and prizes are claimed or mailed according to it.
 */
#include "kite/message/world/pirate.h"
#include "kite/rule/common.h"
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/duel.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/world/map_events.h"

// The pirate siege. Once a player has started it, waves attack the base's defense until one breaks
// through. The defenders lose nothing.
namespace server {
namespace {

constexpr EventId event = GameDef::YYHD_ACT_12147_ID;
constexpr auto waveLands = "pirateWaveLands";
constexpr std::int32_t playing = 1, claiming = 2;

struct SiegeDefense {
  std::int32_t state = PirateSiegeInfoRsp::Ready;
  // Also the id of the last wave beaten, so the next is always one higher. The ids of the waves
  // therefore have to run from 1 without gaps.
  std::int32_t repelled = 0;
  double nextWave = 0;
  std::int64_t lastBattle = 0;
};

Troop waveTroop(std::int32_t wave) {
  return monsterTroop(0, "pirate_siege_wave", placedUnits(requiredRow<HDWCbossCfg>(wave).units));
}

// A troop repels the waves that are about as strong as itself. As stand-ins seldom do all that they
// could, they are credited with a little more.
Board siegeBoard(const World& world) {
  std::vector<std::pair<double, std::int64_t>> waves;
  for (const auto& wave : config<HDWCbossCfg>())
    waves.emplace_back(double(waveTroop(wave.id).power()), wave.score);
  return eventBoard(world, event, [&](double power) {
    double sum = 0;
    // For a power of 1000, a wave of 1499 still counts and one of 1500 doesn't.
    for (const auto& [strength, score] : waves) sum += strength < 1.5 * power ? double(score) : 0;
    return sum;
  });
}

PirateSiegeInfoRsp infoFor(const Player& p) {
  const auto stage = stageOf(p.world, event).state;
  const auto& defense = readRun<SiegeDefense>(p.world, p.id, event);
  PirateSiegeInfoRsp info{.wave = defense.repelled,
                          .score = eventScoreOf(p.world, p.id, event),
                          .btId = defense.lastBattle};
  // A player's own state counts only during play. In any other stage but 0 the siege reads as
  // over, even if the stored state is still Fighting.
  if (stage != 0) info.state = stage == playing ? defense.state : info.Over;
  if (info.state == info.Fighting)
    info.nextWave = {std::int64_t(std::ceil(defense.nextWave - p.world.now))};
  if (stage == claiming && info.score > 0)
    info.rewardState = hasClaimed(p.world, p.id, event) ? 2 : 1;
  return info;
}

void sendWave(Player& p) {
  const auto seconds = double(commonCfg("siegeWaveSeconds"));
  ofRun<SiegeDefense>(p, event).nextWave = p.world.now + seconds;
  p.later(seconds, waveLands);
}

void fightWave(Player& p) {
  // A timer may still be due after the siege has ended, since finishSiege fights waves without
  // waiting for theirs. Such a late call must do nothing.
  if (infoFor(p).state != PirateSiegeInfoRsp::Fighting) return;
  auto& defense = ofRun<SiegeDefense>(p, event);
  const auto& wave = requiredRow<HDWCbossCfg>(defense.repelled + 1);
  // The defense is read anew for each wave, so what the player changes between two waves counts
  // from the next one.
  const Duel result = duel(p.world, waveTroop(wave.id), defenceOf(p.state()),
                           {.purpose = GameDef::TROOP_SIEGE_ATTACK});
  defense.lastBattle = result.reportId;
  if (!result.attackerWon()) {
    ++defense.repelled;
    addEventScore(p, event, wave.score);
    giveAll(p, wave.reward);
  }
  // Ends on a defeat, or when the wave just repelled was the last: if there are 20, there is no
  // row 21 to send.
  if (result.attackerWon() || !config<HDWCbossCfg>().find(wave.id + 1)) {
    defense.state = PirateSiegeInfoRsp::Over;
  } else {
    sendWave(p);
  }
  p.push(infoFor(p));
}

void claimPrizes(Player& p) {
  claimRank(p, event);
  // Needs the board that award() stores when claiming begins.
  giveAll(p, prizesWon(p.world, p.id, event, *awarded(p.world, event), siegePrizes()));
}

// The waves that are left when play ends come all at once.
void finishSiege(Run& run) {
  while (infoFor(run.p).state == PirateSiegeInfoRsp::Fighting) fightWave(run.p);
}

const RulesRow rules(event, {.playEnds = finishSiege,
                             .ends = [](Run& run) { wasGranted([&] { claimPrizes(run.p); }); }});

const Feature pirateSiege([] {
  due(waveLands, [](Player& p, auto) { fightWave(p); });
  scoresForCorps(event, siegeBoard);
  onStage(event, [](World& world, const Stage& stage) {
    if (stage.state == claiming) {
      // From here on the ranks are fixed; until then each request reckons the board again.
      award(world, event, siegeBoard(world));
      freezeSeats(world, event);
    }
    if (stage.state != 0) return;
    // What was not claimed in time comes by mail.
    const Board* final = awarded(world, event);
    if (!final) return;
    for (const auto& [id, score, rank] : Board(*final).entries)
      if (isHuman(id) && !hasClaimed(world, id, event))
        sendMail(world, id,
                 {.cfgId = event,
                  .args = {rank},
                  .items = prizesWon(world, id, event, *final, siegePrizes())});
  });
  answer<PirateSiegeInfoReq>([](Player& p, auto&) { return infoFor(p); });
  answer<PirateSiegeStartReq>([](Player& p, auto&) {
    // Only Ready passes, so a siege that is under way or over can't be started again in the same
    // run.
    if (infoFor(p).state != PirateSiegeInfoRsp::Ready) refuse(Code::MapEventClosed);
    if (!defenceOf(p.state()).stands()) refuse(Code::NoDefenders);
    ofRun<SiegeDefense>(p, event).state = PirateSiegeInfoRsp::Fighting;
    sendWave(p);
    return infoFor(p);
  });
  answer<PirateSiegeScoutReq>([](Player& p, auto& m) {
    if (m.pos != p.role.zuoBiao) refuse(Code::TargetGone);
    const auto wave = infoFor(p).wave + 1;
    const Troop pirates = waveTroop(wave);
    return PirateSiegeScoutRsp{wave, unitCountsOf(pirates.units()), pirates.power(),
                               defenceOf(p.state()).power()};
  });
  answer<PirateSiegeRankReq>([](Player& p, auto& m) {
    auto [rows, own] =
        rankingFor(p, event, siegeBoard(p.world),
                   m.rankType == SiegeCorps ? Contestants::Corps : Contestants::Players);
    return PirateSiegeRankRsp{m.rankType, rows, own};
  });
  answer<PirateSiegeRewardInfoReq>([](Player& p, auto&) {
    // Reckoned from the board of this moment, whereas claimPrizes goes by the stored one.
    return PirateSiegeRewardInfoRsp{
        prizesWon(p.world, p.id, event, siegeBoard(p.world), siegePrizes())};
  });
  answer<PirateSiegeRewardReq>([](Player& p, auto&) {
    requireStage(p.world, event, claiming);
    claimPrizes(p);
    return PirateSiegeRewardRsp{};
  });
});

}  // namespace
}  // namespace server
