/*
 * Reads the rules of a boat race from the activity's table and keeps what its view shows. The
 * server's notices place the boats and set their speeds, effects and arrivals; between notices
 * `step` sails the boats on and then moves the map. The map follows a boat, glides back to it or
 * is dragged by hand, and `_follows`, `_glide` and `_resumesIn` tell which of these is going on.
 */
#include "kite/rule/activity/game/boat_race.h"

#include <algorithm>

#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/game/ids.h"

namespace kite::activity {
namespace {

// The key of an entry picks the reward column, and its two numbers are the first and last rank:
// key 2 takes its items from `reward_2`.
std::vector<Band> raceBands(const ActivityState& state) {
  std::vector<Band> bands;
  for (Cell ranks : state.cell("rewardfanwei").entries()) {
    bands.push_back({.ranks = {std::int32_t(ranks[1].number()), std::int32_t(ranks[2].number())},
                     .reward = state.row().at("reward_", ranks.key()).items()});
  }
  return bands;
}

const ActivityRow boatRace({.id = GameDef::YYHD_ACT_12156_ID,
                            .period = Period::Phases,
                            .periodTexts = {"activity_1819", "activity_1820"},
                            .isUtcAbroad = true,
                            .ignoresGrade = true,
                            .parts = {OwnPart{.tab = "activity_1845"},
                                      Ranks{.tab = "activity_1766",
                                            .bandsTab = "warCenter_1031",
                                            .counts = own("score"),
                                            .claimKey = 1,
                                            .isInRankRows = true,
                                            .cap = 0,
                                            .oneRank = "world_pirate_rank_reward",
                                            .someRanks = "activity_1817",
                                            .hint = "",
                                            .read = raceBands},
                                      TextLine{"warCenter_1031", "activity_1823"}}});

// The boats of a notice, with numbers that fit the course.
std::vector<ActBeachBoat> boatsOf(const ActBeachInfoNotify& notice, const RaceRules& rules) {
  // Boats outside lanes 1 to `raceLanes` are dropped. A distance or speed that is negative or not
  // a number fails the test for `> 0` and becomes 0; the speed is capped at the whole course in
  // one second.
  auto boats = notice.raceList;
  std::erase_if(boats, [](auto& boat) { return boat.raceId < 1 || boat.raceId > raceLanes; });
  for (auto& boat : boats)
    for (double* value : {&boat.distance, &boat.curSpeed})
      *value = *value > 0 ? std::min(*value, rules.distance) : 0;
  return boats;
}

}  // namespace

// The lower limits keep the course from having no length, and give the map at least a start screen
// and a separate beach.
RaceRules raceRules(const ActivityState& state) {
  const auto number = [&](const char* column) { return state.cell(column).number(); };
  return {.distance = double(std::max<std::int64_t>(number("pixellength"), 1)),
          .screens = int(std::max<std::int64_t>(number("length"), 2)),
          .level = std::int32_t(number("signlv")),
          .boats = std::int32_t(number("signnum")),
          .speedBonus = state.cell("signspeed").real(),
          .rounds = int(state.cell("signtime").size())};
}

// The strength is stored in 1/10000, so 9000 becomes 0.9. A cooldown below one second is raised to
// 1.
SkillRules skillRules(const ActivityState& state, std::int32_t skill) {
  const Cell times = state.row().at("skilltime", skill);
  return {times[1].real(), std::max(times[2].real(), 1.0), times[3].real() / 10000};
}

// Higher lanes lie lower and start further left: lane 1 starts at 200 with y 499.8, lane 2 at
// 193.5 with y 434.2.
RaceLane raceLane(int lane, const RaceRules& rules) {
  constexpr float top = 575, first = 105, ahead = 95, shift = 6.5f;
  const auto i = float(lane);
  const float start = first - shift * (i - 1) + ahead;
  return {start, start + float(rules.distance), top - (65 + 0.2f * i) * i - 10};
}

// Only the first problem is told, so a player whose level is too low hears of that even when all
// places are taken.
const char* signUpProblem(const RaceRules& rules, std::int64_t level, std::int64_t count,
                          double speedBonus, std::int32_t status) {
  if (level < rules.level) return "activity_1763";
  if (count >= rules.boats) return "activity_1764";
  if (speedBonus < rules.speedBonus) return "activity_1765";
  return status == CannotSignUp ? "activity_1788" : nullptr;
}

// With four screens, tile 0 is the start, 1 and 2 are open sea and 3 is the beach.
SeaTile seaTile(int tile, int screens) {
  if (tile <= 0) return SeaTile::Start;
  return tile >= screens - 1 ? SeaTile::Beach : SeaTile::Open;
}

bool RaceView::hasArrived(int lane) const {
  return _boats.at(lane).x >= raceLane(lane, _rules).finish;
}

void RaceView::notice(const ActBeachInfoNotify& notice, double now, std::int64_t viewer,
                      bool isSignedUp) {
  _viewer = viewer;
  _isSignedUp = isSignedUp;
  const auto boats = boatsOf(notice, _rules);
  // Has to be read before `place` fills the map of boats.
  const bool isFirstLook = _boats.empty();
  place(notice.status, boats, now);
  _hasOwnFinished = false;
  if (notice.status == Racing) {
    _isRunning = _mayGlide = true;
    // Only the first notice of a race aims the map. Later ones just renew the speeds, so the map
    // doesn't jump under the viewer.
    const bool isFirst = ++_racingNotices == 1;
    for (const auto& entry : boats) _boats[entry.raceId].speed = entry.curSpeed;
    if (isFirst && !boats.empty()) {
      const auto& boat = _boats.at(followed());
      _mapSpeed = boat.speed;
      if (boat.x > _width) _offset = placeFor(boat);  // the race has been on for a while
      _follows = _sails = true;
    }
  } else {
    // The next race aims the map afresh. `_sails` stays as it is, so boats still under way go on
    // to the finish.
    _racingNotices = 0;
    _isRunning = _follows = false;
    _glide.reset();
    _resumesIn.reset();
    if (notice.status == RaceSignUp) toStart();
    if (isFirstLook && (notice.status == RoundOver || notice.status == Announcing))
      _offset = end();  // where the boats are
  }
  for (const auto& entry : boats) {
    // For a boat at the finish, `curSpeedTime` is kept as its time of arrival, by which `order`
    // sorts.
    const bool isFinished = entry.distance >= _rules.distance;
    _boats[entry.raceId].arrived = isFinished ? entry.curSpeedTime : 0;
    _boats[entry.raceId].effects = isFinished ? std::vector<std::int32_t>() : entry.skillIdList;
    if (isFinished && entry.roleId == viewer) _hasOwnFinished = true;
  }
}

// Boats are placed anew only when their number has changed; until then they sail on by themselves.
void RaceView::place(std::int32_t phase, const std::vector<ActBeachBoat>& boats, double now) {
  if (boats.size() == _placed) return;
  _placed = boats.size();
  for (const auto& entry : boats) {
    const auto [start, finish, y] = raceLane(entry.raceId, _rules);
    float x = phase == RaceSignUp || phase == RaceStartPending ? start : finish;
    if (phase == Racing) {
      // Makes up for the age of the notice: a boat at 300 with speed 20, noted 5 seconds ago, is
      // placed 400 past its start. A clock that is behind the server's counts as no time.
      const double sailed = entry.curSpeed * std::max(0.0, now - entry.curSpeedTime);
      x = start + float(std::min(entry.distance + sailed, _rules.distance));
    }
    _boats[entry.raceId] = {.x = x,
                            .speed = entry.curSpeed,
                            .roleId = entry.roleId,
                            .name = entry.roleName,
                            .head = entry.headId,
                            .isShown = true};
  }
  if (phase != RaceSignUp) return;
  // Boats of earlier notices stay in the map, so during sign-up the lanes above the present number
  // are hidden.
  for (auto& [lane, boat] : _boats) boat.isShown = lane <= int(_placed);
}

int RaceView::followed() const {
  int leader = 0;
  for (const auto& [lane, boat] : _boats) {
    if (_isSignedUp && boat.roleId == _viewer) return lane;
    if (!_isSignedUp && boat.isShown && !hasArrived(lane) &&
        (leader == 0 || boat.x > _boats.at(leader).x))
      leader = lane;
  }
  // Gives 0 only when there are no boats. If all have arrived, or a viewer who signed up has no
  // boat here, the first lane stands in, so callers can look the result up.
  return leader != 0 || _boats.empty() ? leader : _boats.begin()->first;
}

std::vector<int> RaceView::order() const {
  std::vector<int> lanes;
  for (const auto& [lane, boat] : _boats)
    if (boat.isShown) lanes.push_back(lane);
  // False sorts before true, so boats that have arrived come first, by time. Those still sailing
  // tie on 0 and go by the way covered, each from the start of its own lane.
  std::ranges::stable_sort(lanes, {}, [this](int lane) {
    const Boat& boat = _boats.at(lane);
    const bool sails = boat.arrived == 0;
    return std::tuple(sails, boat.arrived, raceLane(lane, _rules).start - boat.x);
  });
  return lanes;
}

void RaceView::step(double seconds) {
  constexpr double gliding = 1;
  // Boats sail before the map moves, so the map follows their new places.
  if (_sails) sail(seconds);
  if (_resumesIn && (*_resumesIn -= seconds) <= 0) {
    _resumesIn.reset();
    _mayGlide = _follows = true;
  }
  if (_glide) {
    _glide->passed += seconds;
    const auto part = float(std::min(_glide->passed / gliding, 1.0));
    _offset = _glide->from + (_glide->to - _glide->from) * part;
    // Needs no clamp on the way, since both ends of a glide are within the map.
    if (part < 1) return;
    _glide.reset();
    _mayGlide = _follows = true;
  } else if (_follows) {
    follow(seconds);
  }
  _offset = std::clamp(_offset, end(), 0.f);
}

// With the boat before the middle of the screen, a little ahead of its way.
float RaceView::placeFor(const Boat& boat) const {
  constexpr float lead = 70;
  // On a screen 1000 wide, a boat at 1500 with speed 30 gives 500 - 1500 - 30 - 70 = -1100. The
  // clamp keeps the view from leaving the map at either end.
  return std::clamp(_width / 2 - boat.x - float(boat.speed) - lead, end(), 0.f);
}

// Even a boat that is stopped creeps forward.
void RaceView::sail(double seconds) {
  bool haveAllArrived = true;
  for (auto& [lane, boat] : _boats) {
    const float finish = raceLane(lane, _rules).finish;
    boat.x = std::min(boat.x + float((boat.speed + 1) * seconds), finish);
    if (boat.x >= finish) boat.effects.clear();
    haveAllArrived &= boat.x >= finish;
  }
  if (haveAllArrived) _sails = false;
}

// The map moves at the speed that the followed boat had when it was last looked at. Once the boat
// leaves the middle half of the screen, the map glides back to it.
void RaceView::follow(double seconds) {
  if (!_isRunning || _boats.empty()) return;
  const auto& boat = _boats.at(followed());
  const float onScreen = boat.x + _offset;
  // The map rests until the boat has reached the middle of the first screen.
  if (boat.x < _width / 2 || _offset < end()) return;
  if (_mayGlide && (onScreen < _width / 4 || onScreen > _width * 3 / 4)) {
    // Both stay off until `step` has finished the glide, or the next frame would start another
    // one.
    _follows = _mayGlide = false;
    _mapSpeed = boat.speed;
    _glide = Glide{_offset, placeFor(boat)};
  } else {
    // Adds the same 1 as `sail`, so a boat whose speed hasn't changed keeps its place on the
    // screen.
    _offset -= float((_mapSpeed + 1) * seconds);
  }
}

// Stops whatever moves the map and notes where it was. `drag` takes the whole way since then, not
// the step since its last call.
void RaceView::grab() {
  _follows = false;
  _glide.reset();
  _resumesIn.reset();
  _grabbed = _offset;
}

void RaceView::drag(float moved) { _offset = std::clamp(_grabbed + moved, end(), 0.f); }

void RaceView::letGo() {
  // Following starts again after one second, counted down in `step`. When no race runs, or the
  // viewer's own boat is home, the map stays where it was left.
  if (_isRunning && !(_isSignedUp && _hasOwnFinished)) _resumesIn = 1;
}

}  // namespace kite::activity
