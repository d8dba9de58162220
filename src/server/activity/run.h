#pragma once
#include <source_location>

#include "kite/rule/activity/descriptor.h"
#include "server/board.h"
#include "server/deeds.h"

// The server answers goals, offers, draws and rankings from the descriptors. An activity with rules
// of its own registers them:
//
//   const RulesRow doubled(12000, {.claimed = [](Run& run, auto& request, auto&) { ... }});
namespace server {

using namespace kite::activity;

// In CalendarCfg an activity has these stages; the second is optional.
enum ActivityStage : std::int32_t { PlayStage = 1, ClaimStage = 2 };

// What a player keeps of one run of an activity.
struct ActivityProgress {
  struct Dated {
    std::int64_t count = 0;
    std::int32_t day = 0;  // of the last change
    std::int64_t ofDay = 0;
  };
  std::map<std::int32_t, Dated> taken;  // claims and purchases, by key
  std::map<std::string, Dated> numbers;
  std::map<std::string, std::vector<std::int64_t>> lists;
  std::map<std::string, std::string> texts;
  std::vector<kite::ActDrawRecord> draws;
};

struct ActivityRules;

// One running activity in the hands of one player. After a request that changed anything, the red
// count and the detail go to the client by themselves, behind the answer.
class Run {
 public:
  // For the icon alone, what only the page shows may be left out: the ranks of a race that is still
  // on take far longer than all else.
  enum class Reading : std::uint8_t { Whole, WithoutUpdate, OnlyIcon };
  // Refuses if it does not run for this player.
  Run(Player& player, std::int32_t actId, Reading reading = Reading::Whole);

  Player& p;
  const std::int32_t id;
  const Activity& activity;
  const ActivityRules& rules;
  ActivityState state;  // as the client is told it; read() brings it up to date
  void read();

  bool isForPage() const { return _reading != Reading::OnlyIcon; }
  bool isPlayed() const;     // and not only open for claims
  std::int32_t day() const;  // of the run, from 1
  std::int64_t count(const Count& count);

  // Numbers, lists and texts by name; all are empty at the start of a run. own(name) counts such a
  // number. Use ofRun<T>() for anything larger.
  std::int64_t number(const std::string& name) const;
  std::int64_t numberToday(const std::string& name) const;  // what was added since midnight
  void add(const std::string& name, std::int64_t amount = 1);
  void set(const std::string& name, std::int64_t value);
  std::vector<std::int64_t> list(const std::string& name) const;
  void setList(const std::string& name, std::vector<std::int64_t> values);
  std::string text(const std::string& name) const;
  void setText(const std::string& name, std::string value);

  // How often the goal or the pack of a key was claimed or bought.
  std::int64_t taken(std::int32_t key) const;
  std::int64_t takenToday(std::int32_t key) const;
  void markTaken(std::int32_t key, std::int64_t times = 1);
  void forgetTaken(std::int32_t key);

  void give(const std::vector<kite::ItemCount>& items, std::int64_t times = 1);
  void take(const std::vector<kite::ItemCount>& items, std::int64_t times = 1);  // or refuses
  void takeGold(std::int64_t gold);
  // The client is told again at that time, if anything has changed by then.
  void remindAt(double time);

  const ActivityProgress& progress() const;
  ActivityProgress& changeProgress();

 private:
  const Reading _reading;
  void readGoals(const Goals& goals);
  void readOffers(const Offers& offers);
};

// All of these are optional. Those that return true have answered in place of the descriptor.
struct ActivityRules {
  std::function<bool(const Player&)> isOpenTo = {};  // false: it does not run for this player
  // Writes the times and the grade into `run.state.icon` if each player has their own. It changes
  // nothing that the run keeps.
  std::function<void(Run&)> span = {};
  // Before each reading. It may change what the run keeps, but only when something is due: a new
  // day, a first board.
  std::function<void(Run&)> update = {};
  // Works out the own(name) counts that the run does not keep.
  std::function<std::optional<std::int64_t>(Run&, const std::string& name)> count = {};
  // These two write into `run.state`, and change nothing else. `prepare` comes before the parts are
  // read, which may depend on it; `detail` comes last, and adds to `icon.num` what else waits.
  std::function<void(Run&)> prepare = {};
  std::function<void(Run&)> detail = {};
  // The answers come filled with the fields of the request. Unless `info` is set, a claim's answer
  // carries the row of its index as it is afterwards.
  std::function<bool(Run&, const kite::ActRewardDrawReq&, kite::ActRewardDrawRsp&)> claim = {};
  std::function<void(Run&, const kite::ActRewardDrawReq&, kite::ActRewardDrawRsp&)> claimed = {};
  std::function<bool(Run&, const kite::ActLotteryReq&, kite::ActLotteryRsp&)> draw = {};
  std::function<void(Run&, const kite::ActLotteryReq&, kite::ActLotteryRsp&)> drawn = {};
  // Just before play ends: uses, finishes or keeps for the player what would be lost. What that
  // brings is mailed, and it still counts for goals and rankings.
  std::function<void(Run&)> playEnds = {};
  // When the run ends, goals, other rows that can be claimed and the rank reward are claimed for
  // the player and mailed. `ends` gives whatever else still waits.
  std::function<void(Run&)> ends = {};
  // `board` replaces the scores that the Ranks part counts; `ranking` can change the answer to a
  // request for the ranking.
  std::function<Board(const World&)> board = {};
  std::function<void(Run&, const kite::ActTopRankReq&, kite::ActTopRankRsp&)> ranking = {};
  // No detail follows the answer to a claim or to a draw, because it would give the result away.
  bool isSilentAfterClaim = false, isSilentAfterDraw = false;
  // The goals are those of the corps, and are claimed for whoever leaves it.
  bool hasCorpsGoals = false;
};

struct RulesRow {
  RulesRow(std::int32_t actId, ActivityRules rules,
           std::source_location where = std::source_location::current());
};
const ActivityRules& rulesOf(std::int32_t actId);

bool runsFor(const Player& p, std::int32_t actId);
// The times of an activity that runs; nothing else is filled.
std::optional<kite::ActIconInfo> iconOf(const World& world, std::int32_t actId);
// An activity as it is for everybody, without a detail. Between two runs, it is the last one.
ActivityState stateOf(const World& world, std::int32_t actId);
// How much a role has of what is counted. This leaves out own() counts that the rules work out.
std::int64_t countOf(const World& world, RoleId roleId, const kite::ActIconInfo& icon,
                     const Count& count);

// For handlers of other requests: sends the record and the detail after the answer in any case.
void tellAgain(Player& p, std::int32_t actId);
// For changes that no role's state shows, such as a shared stock: updates everyone who is online.
void tellActivities(World& world);

}  // namespace server
