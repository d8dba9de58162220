/*
 * Runs the race as a chain of phases on one shared RaceRound. The timer `moves` calls moveOn,
 * which acts by the phase: sign-up, pause, racing, announcing, then rest until the next round.
 * enter changes the phase, sets the next timer and tells the watchers. Boats are not moved by the
 * clock itself: measure works out a position from the last known one, so it has to run before
 * effects change. Sign-ups and skills of players change the same round between the timer's calls,
 * and finish stores the best scores that the ranking reads.
 */
#include "kite/rule/activity/game/boat_race.h"

#include "kite/core/random.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/role/role.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/ship/ship.h"
#include "server/stand_ins.h"
#include "server/topics.h"

// The boat race. Rounds begin at fixed times: boats sign up, sail to the beach and use their skills
// on each other. Stand-ins take the lanes that are left.
namespace server {
namespace {

constexpr EventId race = GameDef::YYHD_ACT_12156_ID;
constexpr auto moves = "boatRaceMoves";
constexpr Topic watchers{TopicKind::BoatRace, race};

struct RaceEffect {
  std::int32_t skill = 0;
  double until = 0;
};

// speed is fixed at sign-up; effects are applied to it when it is needed. distance and since
// belong together and have to change together. A finishedAt of 0 means that the boat has not
// arrived.
struct Racer {
  RoleId id = 0;
  std::int32_t ship = 0;  // HangMuCfg
  double speedBonus = 0;  // in percent
  double speed = 0;       // without effects
  double distance = 0;    // at `since`
  double since = 0, finishedAt = 0;
  std::vector<RaceEffect> effects;
  std::map<std::int32_t, double> readyAt;  // skills that are cooling
};

struct RaceNews {
  std::int32_t id = 0;  // GongGaoCfg
  std::string names;
};

// A fresh round is RoundOver with opened at 0, so moveOn leads it to rest, which looks for the
// next round.
struct RaceRound {
  std::int32_t phase = RoundOver, number = 0;
  double opened = 0;           // when sign-up for it began
  double from = 0, until = 0;  // of the phase; racing ends when all have arrived
  std::vector<Racer> racers;   // by lane
};

// The values count up from 460 and are ids of GongGaoCfg rows, so the order must stay: Stunned is
// 461 and Started 464.
enum News : std::int32_t { Froze = 460, Stunned, SpedPast, Won, Started };

// A state that has just the activity's id, to look up its cells and rules where there is no Run.
ActivityState tables() { return {.icon = {.id = race}}; }
const RaceRound& roundOf(const World& world) { return readRun<RaceRound>(world, race); }

// The rounds of a day: when sign-up opens, and when the boats start.
double signUpSeconds() { return tables().cell("signchixu").real(); }
double pauseSeconds() { return tables().cell("baomingjiange").real(); }

double opensAt(std::int32_t day, int round) {
  // The table writes the time as hours and minutes in one number: 1930 gives 19 * 3600 + 30 * 60 =
  // 70200 seconds into the day.
  const auto clock = tables().cell("signtime")[round].number();
  return timeOn(day, double(clock / 100 * 3600 + clock % 100 * 60));
}

struct NextRound {
  int number;
  double opens;
};
// The one whose sign-up is open or comes next; none comes twice.
NextRound nextRound(double now, double lastOpened) {
  // With sign-up at 12:00 and 19:00, a server that starts during the noon sign-up still gets the
  // noon round. Once that round has been opened, the search goes on to 19:00, and after the last
  // round to the first one of tomorrow.
  const int rounds = raceRules(tables()).rounds;
  for (int number = 1; number <= rounds; ++number)
    if (const double opens = opensAt(dayOf(now), number);
        now < opens + signUpSeconds() && opens > lastOpened)
      return {number, opens};
  return {1, opensAt(dayOf(now) + 1, 1)};
}

// Speeds.

double speedOf(const Racer& racer) {
  double speed = racer.speed;
  for (const auto& effect : racer.effects) {
    // Effects are judged at the time of the boat's last position, so the result holds from there
    // until the next effect ends.
    if (effect.until <= racer.since) continue;
    const double strength = skillRules(tables(), effect.skill).strength;
    // Effects multiply: a speed of 10 with a frost of 0.3 and a speed-up of 0.5 is 10 * 0.7 * 1.5
    // = 10.5. A stun makes it 0, whatever else is active.
    speed *= effect.skill == Stun ? 0 : effect.skill == Frost ? 1 - strength : 1 + strength;
  }
  return speed;
}

// Sails from the end of one effect to that of the next, since the phone may have slept meanwhile.
void measure(Racer& racer, double now) {
  const double whole = raceRules(tables()).distance;
  while (racer.finishedAt == 0 && racer.since < now) {
    // The speed is constant within one step. At speed 10 with a speed-up of 0.5 that ends after 4
    // seconds, 10 seconds make two steps of 60 each. Each step ends later than it began, so the
    // loop comes to an end.
    double until = now;
    for (const auto& effect : racer.effects)
      if (effect.until > racer.since) until = std::min(until, effect.until);
    const double speed = speedOf(racer);
    const double sailed = racer.distance + speed * (until - racer.since);
    // The arrival is computed inside the step, not rounded to the timer: 10 short of the finish at
    // speed 10, a boat arrives one second after `since`. A stunned boat is left out, as its speed
    // would be a division by zero.
    if (sailed >= whole && speed > 0)
      racer.finishedAt = racer.since + (whole - racer.distance) / speed;
    racer.distance = std::min(sailed, whole);
    racer.since = until;
  }
}

// What the clients are told.

std::string nameOf(const World& world, RoleId id) { return roleAt(world, id).jueSeMing; }

ActBeachInfoNotify noticeOf(const World& world, const RaceNews& news = {}) {
  const auto& round = roundOf(world);
  // Yesterday's last round remains stored overnight; its number is then sent as 0.
  const bool isOfToday = dayOf(round.opened) == dayOf(world.now);
  ActBeachInfoNotify notice{.status = round.phase,
                            .round = isOfToday ? round.number : 0,
                            .tipsParam = std::int64_t(round.until),
                            .number = std::int32_t(round.racers.size()),
                            .annId = news.id,
                            .contentInfo = news.names};
  for (std::int32_t lane = 0; const auto& racer : round.racers) {
    const auto& role = roleAt(world, racer.id);
    auto& boat = notice.raceList.emplace_back(ActBeachBoat{++lane, racer.id, role.jueSeMing,
                                                           std::int32_t(role.touXiang), 0,
                                                           racer.since, racer.distance});
    // For a boat that has arrived, the time of its position is that of the arrival.
    if (racer.finishedAt != 0) boat.curSpeedTime = racer.finishedAt;
    boat.curSpeed = round.phase == Racing && racer.finishedAt == 0 ? speedOf(racer) : 0;
    for (const auto& effect : racer.effects) boat.skillIdList.push_back(effect.skill);
  }
  return notice;
}

void tellRace(World& world, const RaceNews& news = {}) {
  tell(world, watchers, noticeOf(world, news));
}

// Signing up.

double raceSpeed(double speedBonus) {
  constexpr double usualSeconds = 150, bonusShare = 0.004, mostBonus = 50;
  // Form varies by up to 3 percent either way, and the bonus counts up to 50, for 20 percent. The
  // fastest boat thus needs 150 / (1.2 * 1.03), about 121 seconds, without skills.
  const double form = 1 + double(random(-30, 30)) / 1000;
  return raceRules(tables()).distance / usualSeconds *
         (1 + std::min(speedBonus, mostBonus) * bonusShare) * form;
}

// The pointer leads into the round's vector, so it must not be kept while racers are added or
// removed.
const Racer* racerOf(const World& world, RoleId id) {
  const auto& racers = roundOf(world).racers;
  const auto found = std::ranges::find(racers, id, &Racer::id);
  return found == racers.end() ? nullptr : &*found;
}

std::vector<std::int32_t> raceShips() {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<HangMuCfg>()) ids.push_back(row.id);
  return ids;
}

void addStandIns(World& world, std::size_t upTo) {
  const auto all = standIns(world);
  const auto ships = raceShips();
  auto& racers = ofRun<RaceRound>(world, race).racers;
  while (racers.size() < std::min<std::size_t>(upTo, raceLanes) && racers.size() < all.size()) {
    const auto id = all[std::size_t(random(0, std::ssize(all) - 1))];
    if (std::ranges::count(racers, id, &Racer::id) > 0) continue;
    const double bonus = double(random(4, 24));
    racers.push_back({.id = id,
                      .ship = ships[std::size_t(random(0, std::ssize(ships) - 1))],
                      .speedBonus = bonus,
                      .speed = raceSpeed(bonus)});
  }
}

ActBeachApplyRsp signUp(Player& p, const ActBeachApplyReq& request) {
  const Run run(p, race);
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  const auto& round = roundOf(p.world);
  const auto carrier = carrierAtHome(p, request.shipIndex);
  // Being in the round already counts as closed, so nobody signs up twice.
  const bool isOpen = round.phase == RaceSignUp && !racerOf(p.world, p.id);
  // The ship named by the client must be the one that lies at that index. Any problem gives the
  // same refusal.
  if (carrier.data.id != request.shipId ||
      signUpProblem(raceRules(tables()), levelOf(p.role), std::ssize(round.racers),
                    getShipSudu(carrier), isOpen ? CanSignUp : CannotSignUp))
    refuse(Code::RaceSignUpRefused);
  ofRun<RaceRound>(p.world, race)
      .racers.push_back({.id = p.id,
                         .ship = request.shipId,
                         .speedBonus = getShipSudu(carrier),
                         .speed = raceSpeed(getShipSudu(carrier))});
  tellRace(p.world);
  tellActivities(p.world);  // the others see one more boat
  return {1};
}

// The skills.

bool canUse(const Racer& racer, std::int32_t skill, double now) {
  const auto* ship = config<HangMuCfg>().find(racer.ship);
  const auto ready = racer.readyAt.find(skill);
  // Skill 0 is ruled out first, since it would match a ship whose skill column holds 0.
  return ship && skill != 0 && (ship->qtdlSkill1 == skill || ship->qtdlSkill2 == skill) &&
         racer.finishedAt == 0 && (ready == racer.readyAt.end() || ready->second <= now);
}

// The lane on which it takes effect: the user's own, or one of those ahead. 0: there is none.
int targetOf(const RaceRound& round, std::size_t user, std::int32_t skill) {
  if (skill == SpeedUp) return int(user) + 1;
  std::vector<int> ahead;
  for (std::size_t i = 0; i < round.racers.size(); ++i) {
    const auto& other = round.racers[i];
    // Boats that have arrived or are level with the user can't be hit, so the leader finds no
    // target.
    if (other.finishedAt == 0 && other.distance > round.racers[user].distance)
      ahead.push_back(int(i) + 1);
  }
  return ahead.empty() ? 0 : ahead[std::size_t(random(0, std::ssize(ahead) - 1))];
}

int useSkill(World& world, std::size_t user, std::int32_t skill) {
  auto& round = ofRun<RaceRound>(world, race);
  // All boats are brought up to the present first. Otherwise the new effect would also change the
  // stretch already sailed, and targetOf would compare positions of different times.
  for (auto& racer : round.racers) measure(racer, world.now);
  auto& racer = round.racers[user];
  const int lane = canUse(racer, skill, world.now) ? targetOf(round, user, skill) : 0;
  if (lane == 0) return 0;
  const auto rules = skillRules(tables(), skill);
  auto& target = round.racers[std::size_t(lane) - 1];
  // The same skill doesn't add up on one boat; a new hit starts its time again.
  std::erase_if(target.effects, [&](auto& effect) { return effect.skill == skill; });
  target.effects.push_back({skill, world.now + rules.seconds});
  racer.readyAt[skill] = world.now + rules.cooldown;
  const auto own = nameOf(world, racer.id);
  tellRace(world, skill == SpeedUp ? RaceNews{SpedPast, own}
                                   : RaceNews{skill == Frost ? Froze : Stunned,
                                              own + "#" + nameOf(world, target.id)});
  return lane;
}

ActBeachUseSkillRsp answerSkill(Player& p, const ActBeachUseSkillReq& request) {
  ActBeachUseSkillRsp answer{request.skillId};
  const auto& round = roundOf(p.world);
  const auto* racer = racerOf(p.world, p.id);
  // Skill 0 just asks for the cooling times. Someone who isn't racing gets an empty list for it,
  // but is refused a real skill.
  if (!racer && request.skillId == 0) return answer;
  if (!racer) refuse(Code::Impossible);
  if (request.skillId != 0) {
    if (round.phase != Racing) refuse(Code::Impossible);
    answer.raceId = useSkill(p.world, std::size_t(racer - round.racers.data()), request.skillId);
    if (answer.raceId == 0) refuse(Code::RaceSkillUseless);
  }
  // Rounded up, so that a skill ready at 12.3 is announced for 13 and not for a moment when it
  // would still be refused.
  for (const auto& [skill, readyAt] : racerOf(p.world, p.id)->readyAt)
    answer.skillList.push_back({skill, std::int64_t(std::ceil(readyAt))});
  return answer;
}

// The phases.

// Every hundredth of a second counts; the ranking has the best time of each player.
constexpr std::int64_t slowest = 100000;
// A shorter time gives a higher score: 123.45 seconds score 100000 - 12345 = 87655. The least
// score is 1, because 0 stands for no time at all.
std::int64_t scoreFor(double seconds) {
  return std::max<std::int64_t>(slowest - std::int64_t(std::round(seconds * 100)), 1);
}
// Turns a score back into whole seconds, rounded to the nearest: 87655 gives (12345 + 50) / 100 =
// 123.
std::int64_t secondsOf(std::int64_t score) { return (slowest - score + 50) / 100; }

// A round that has begun also goes on while the server is stopped; the next one waits.
void enter(World& world, std::int32_t phase, double seconds, const RaceNews& news = {}) {
  auto& round = ofRun<RaceRound>(world, race);
  round.phase = phase;
  round.from = world.now;
  round.until = world.now + seconds;
  // Sign-up and racing go on in small steps, so their first call comes after one second whatever
  // `seconds` says. The other phases wait for their full length.
  phase == RoundOver ? world.again(seconds, moves)
                     : world.later(phase == Racing || phase == RaceSignUp ? 1 : seconds, moves);
  tellRace(world, news);
  tellActivities(world);
}

// Between two rounds the boats lie at the beach.
void rest(World& world) {
  auto& round = ofRun<RaceRound>(world, race);
  const auto next = nextRound(world.now, round.opened);
  // The next sign-up is still to come: the boats are laid at the finish, and the timer leads back
  // here when it opens.
  if (next.opens > world.now) {
    addStandIns(world, raceLanes);
    for (auto& racer : round.racers) {
      racer.distance = raceRules(tables()).distance;
      racer.effects.clear();
    }
    return enter(world, RoundOver, next.opens - world.now);
  }
  constexpr std::size_t early = 3;
  round.racers.clear();
  round.number = next.number;
  // Remembered so that nextRound doesn't offer this round again.
  round.opened = next.opens;
  addStandIns(world, early);
  // Sign-up ends at its fixed time even if it is entered late: two minutes into ten, eight are
  // left.
  enter(world, RaceSignUp, next.opens + signUpSeconds() - world.now);
}

// While sign-up is open, stand-ins come one after another. They leave some lanes to the players.
void gather(World& world) {
  constexpr std::size_t left = 4;
  const auto& round = roundOf(world);
  const auto before = round.racers.size();
  // One more boat at most, and none once just four lanes are free.
  addStandIns(world, std::min(before + 1, raceLanes - left));
  if (round.racers.size() > before) {
    tellRace(world);
    tellActivities(world);
  }
  // The wait is cut short at the end of sign-up, so that the next phase isn't late. moveOn calls
  // this only before that end, so the wait is above zero.
  world.later(std::min(double(random(15, 45)), round.until - world.now), moves);
}

void start(World& world) {
  auto& round = ofRun<RaceRound>(world, race);
  // Sailing is measured from here; with an older `since`, the boats would also be credited with
  // the time spent waiting.
  for (auto& racer : round.racers) racer.since = world.now;
  enter(world, Racing, 0, {Started});
}

void finish(World& world) {
  const auto& round = roundOf(world);
  constexpr double announcing = 4;
  for (const auto& racer : std::vector(round.racers)) {
    if (!isHuman(racer.id) || racer.finishedAt == 0) continue;
    Player p(world, racer.id);
    Run run(p, race);
    const auto score = scoreFor(racer.finishedAt - round.from);
    // The ship is stored with the score, so both belong to the player's best race.
    if (score <= run.number("score")) continue;
    run.set("score", score);
    run.set("ship", racer.ship);
  }
  // Boats that have not arrived come after all others. The list can't be empty here, as moveOn
  // doesn't start a race without boats.
  const auto first = std::ranges::min_element(round.racers, {}, [](auto& racer) {
    return racer.finishedAt == 0 ? never : racer.finishedAt;
  });
  enter(world, Announcing, announcing, {Won, nameOf(world, first->id)});
}

// One second of the race: effects end, boats arrive, and stand-ins use their skills.
void sail(World& world) {
  constexpr double longest = 400;
  constexpr std::int64_t rarely = 25;
  auto& round = ofRun<RaceRound>(world, race);
  bool hasChanged = false;
  for (auto& racer : round.racers) {
    const bool wasSailing = racer.finishedAt == 0;
    measure(racer, world.now);
    // Effects are removed after measure, which still needs their end to split the distance.
    const auto ended =
        std::erase_if(racer.effects, [&](auto& effect) { return effect.until <= world.now; });
    hasChanged |= ended > 0 || (wasSailing && racer.finishedAt != 0);
  }
  // Without an arrival or an ended effect the speeds are the same as before, so there is nothing
  // to tell.
  if (hasChanged) tellRace(world);
  for (std::size_t lane = 0; lane < round.racers.size(); ++lane) {
    const bool acts = isStandIn(round.racers[lane].id) && random(1, rarely) == 1;
    if (acts) useSkill(world, lane, std::int32_t(random(1, raceSkills)));
  }
  // Checked after the skills, which measure the boats again. A race of more than 400 seconds ends
  // even if boats are still at sea.
  const bool isOver =
      std::ranges::all_of(round.racers, [](auto& racer) { return racer.finishedAt != 0; });
  isOver || world.now - round.from > longest ? finish(world) : world.later(1, moves);
}

void moveOn(World& world) {
  // No new timer is set here, so the chain of phases stops outside the play stage.
  if (stageOf(world, race).state != PlayStage) return;
  const auto& round = roundOf(world);
  switch (round.phase) {
    case RaceSignUp: {
      if (world.now < round.until) return gather(world);
      const bool hasHuman =
          std::ranges::any_of(round.racers, [](auto& racer) { return isHuman(racer.id); });
      // A race that nobody sails or watches is skipped. As this round counts as opened, rest goes
      // on to the next.
      if (!hasHuman && watching(world, watchers).empty()) return rest(world);
      addStandIns(world, raceLanes);
      return enter(world, RaceStartPending, pauseSeconds());
    }
    case RaceStartPending:
      return round.racers.empty() ? rest(world) : start(world);
    case Racing:
      return sail(world);
    // Announcing and RoundOver both lead to rest, which either waits or opens sign-up.
    default:
      return rest(world);
  }
}

// What one player is told.

void showRound(Run& run) {
  const World& world = run.p.world;
  const auto& round = roundOf(world);
  // After a round its boats still lie at the beach, but the player no longer counts as signed up.
  const auto* own = round.phase == RoundOver ? nullptr : racerOf(world, run.p.id);
  const auto rules = raceRules(run.state);
  run.state.detail.param1 = own ? own->ship : 0;
  run.state.detail.param3 = std::ssize(round.racers);
  // Sent in hundredths of a percent: 12.5 becomes 1250.
  run.state.detail.param4 = own ? std::int64_t(own->speedBonus * 100) : 0;
  auto& state = run.state.put(raceStateRow);
  state.status = own                                           ? SignedUp
                 : run.isPlayed() && round.phase == RaceSignUp ? CanSignUp
                                                               : CannotSignUp;
  state.value = round.phase;
  if (const auto* reward = run.state.findRankRow(1)) state.value1 = std::to_string(reward->status);
  for (int number = 1; number <= rules.rounds; ++number) {
    auto& row = run.state.put(firstRaceRow + number - 1);
    const double opens = opensAt(dayOf(world.now), number),
                 starts = opens + signUpSeconds() + pauseSeconds();
    // round.number may still be that of an earlier day, so today's opening time must have passed
    // too.
    const bool isNow = number == round.number && opens <= world.now;
    row.value = std::int64_t(starts);
    row.value1 = std::to_string(std::int64_t(opens));
    // The round in progress is decided first. Others are over once their sign-up has closed, or if
    // they would open at or after the activity's end.
    row.status = isNow && round.phase == RaceSignUp                                    ? RaceOpen
                 : isNow && (round.phase == Racing || round.phase == RaceStartPending) ? RaceRuns
                 : opens + signUpSeconds() <= world.now || opens >= double(run.state.icon.time2)
                     ? RaceOver
                     : RaceToCome;
  }
}

// Stand-ins have a time as soon as the first rounds are over.
Board bestTimes(const World& world) {
  const auto icon = iconOf(world, race);
  constexpr double best = 118, spread = 60;
  return board(world, onServer(), [&](const State& role) -> std::int64_t {
    if (!icon) return 0;
    if (isHuman(role.roleId)) return countOf(world, role.roleId, *icon, own("score"));
    const double seconds = std::min(world.now, double(icon->time2)) - double(icon->time1);
    const auto luck = double((role.roleId * 7919 + icon->time1) % 1000) / 1000;
    return seconds > luck * secondsOfDay ? scoreFor(best + spread * std::fmod(luck * 7, 1.0)) : 0;
  });
}

std::string shipNameOf(const World& world, RoleId id) {
  const auto raced =
      std::int32_t(countOf(world, id, iconOf(world, race).value_or(ActIconInfo()), own("ship")));
  if (const auto* ship = config<HangMuCfg>().find(raced)) return ship->name;
  // Where no stored ship is found, the role's id selects one, so the name doesn't change between
  // calls.
  const auto ships = raceShips();
  return config<HangMuCfg>().find(ships[std::size_t(id) % ships.size()])->name;
}

void tellTimes(Run& run, const ActTopRankReq&, ActTopRankRsp& answer) {
  const auto tell = [&](RankData& row) {
    // The rows arrive with scores and leave with seconds; a score of 0 stays 0, for no time.
    row.value = row.value1 > 0 ? secondsOf(row.value1) : 0;
    row.value2 = shipNameOf(run.p.world, row.id);
    row.value3 = row.id == run.p.id;
  };
  std::ranges::for_each(answer.rankList, tell);
  tell(answer.selfRank);
}

void answerClaim(Run&, const ActRewardDrawReq&, ActRewardDrawRsp& answer) {
  answer.rewardStatus = ActClaimed;
}

const RulesRow rules(
    race, {.detail = showRound, .claimed = answerClaim, .board = bestTimes, .ranking = tellTimes});

const Feature boatRace([] {
  onStage(race, [](World& world, const Stage& stage) {
    if (stage.state == PlayStage) return rest(world);
    // Without this, a timer set during play would still fire after it. The round is emptied before
    // the watchers are told, so they see no boats.
    world.cancel(moves);
    ofRun<RaceRound>(world, race) = {};
    if (stage.state != 0) tellRace(world);
  });
  due(moves, [](World& world, auto) { moveOn(world); });
  answer<ActBeachSceneReq>([](Player& p, auto& m) {
    if (m.scene == 0) return unwatch(p, watchers.kind);
    watch(p, watchers);
    if (runsFor(p, race)) p.push(noticeOf(p.world));
  });
  answer<ActBeachApplyReq>([](Player& p, auto& m) { return signUp(p, m); });
  answer<ActBeachUseSkillReq>([](Player& p, auto& m) { return answerSkill(p, m); });

  // boatRace plays the present phase of the race to its end.
  command("boatRace", [](Player& p, const Words&) {
    World& world = p.world;
    if (roundOf(world).phase == RaceSignUp) {
      addStandIns(world, raceLanes);
      return enter(world, RaceStartPending, 2);
    }
    if (roundOf(world).phase != Racing) return rest(world);
    // Boats behind 97 percent of the way are moved up to it, and the usual steps then bring them
    // in. Those further ahead stay where they are.
    const double whole = raceRules(tables()).distance;
    for (auto& racer : ofRun<RaceRound>(world, race).racers)
      racer.distance = std::max(racer.distance, whole * 0.97);
  });
});

}  // namespace
}  // namespace server
