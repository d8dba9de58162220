#pragma once
#include <map>
#include <optional>
#include <string>

#include "kite/message/activity/services.h"
#include "kite/rule/activity/state.h"

// The boat race: boats sail in lanes to a beach, and slow each other down on the way.
namespace kite::activity {

enum RacePhase : std::int32_t {
  NoRace,
  RaceSignUp,
  Racing,
  RaceStartPending,
  RoundOver,
  Announcing
};
enum RaceSkill : std::int32_t { Frost = 1, Stun, SpeedUp };
enum SignUp : std::int32_t { CannotSignUp, CanSignUp, SignedUp };

enum RaceRowStatus : std::int32_t { RaceOver, RaceOpen, RaceRuns, RaceToCome };

inline constexpr int raceLanes = 8, raceSkills = 3;
inline constexpr std::int32_t raceStateRow = 1, firstRaceRow = 100;  // rows of the detail

// The rules, from the activity's table.
struct RaceRules {
  double distance = 1;  // map pixels from a boat's start to its finish
  int screens = 2;      // the length of the map
  std::int32_t level = 0, boats = raceLanes;
  double speedBonus = 0;  // the least that a carrier needs, in percent
  int rounds = 0;         // a day
};
RaceRules raceRules(const ActivityState& state);

struct SkillRules {
  double seconds = 0, cooldown = 1;
  double strength = 0;  // 0.9: 90 %
};
SkillRules skillRules(const ActivityState& state, std::int32_t skill);

// Where the boat of a lane sails on the map, in points from its lower left corner.
struct RaceLane {
  float start, finish, y;
};
RaceLane raceLane(int lane, const RaceRules& rules);

// Why a player can't sign up, as a text key; null: nothing speaks against it. The count is that of
// the boats which have signed up.
const char* signUpProblem(const RaceRules& rules, std::int64_t level, std::int64_t count,
                          double speedBonus, std::int32_t status);

// What the race view shows: the boats, and the part of the map that is in view. It takes the
// server's notices and moves on by itself between them.
class RaceView {
 public:
  struct Boat {
    float x = 0;
    double speed = 0;
    std::int64_t roleId = 0;
    std::string name;
    std::int32_t head = 0;
    std::vector<std::int32_t> effects;
    bool isShown = false;
    double arrived = 0;  // when it did; 0: it still sails
  };

  RaceView(const RaceRules& rules, float screenWidth) : _rules(rules), _width(screenWidth) {}

  // The viewer's own boat is followed; others follow whoever leads.
  void notice(const ActBeachInfoNotify& notice, double now, std::int64_t viewer, bool isSignedUp);
  void step(double seconds);
  void toStart() { _offset = 0; }

  void grab();
  void drag(float moved);
  void letGo();

  const std::map<int, Boat>& boats() const { return _boats; }  // by lane
  float offset() const { return _offset; }  // 0 at the start, below it toward the beach
  bool isRunning() const { return _isRunning; }
  bool hasOwnFinished() const { return _hasOwnFinished; }
  int followed() const;
  std::vector<int> order() const;  // the lanes, the leader first

 private:
  void place(std::int32_t phase, const std::vector<ActBeachBoat>& boats, double now);
  void follow(double seconds);
  void sail(double seconds);
  float placeFor(const Boat& boat) const;
  float end() const { return -_width * float(_rules.screens - 1); }
  bool hasArrived(int lane) const;

  RaceRules _rules;
  float _width;
  std::map<int, Boat> _boats;
  std::size_t _placed = 0;  // entries of the last notice that placed the boats
  std::int64_t _viewer = 0;
  bool _isSignedUp = false, _isRunning = false, _hasOwnFinished = false;
  int _racingNotices = 0;
  bool _follows = false, _sails = false, _mayGlide = false;
  double _mapSpeed = 0;
  float _offset = 0, _grabbed = 0;
  struct Glide {
    float from, to;
    double passed = 0;
  };
  std::optional<Glide> _glide;
  std::optional<double> _resumesIn;
};

// How the sea is painted on one screen of the map.
enum class SeaTile : std::uint8_t { Start, Open, Beach };
SeaTile seaTile(int tile, int screens);

}  // namespace kite::activity
