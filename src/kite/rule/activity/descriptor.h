#pragma once
#include <memory>
#include <source_location>

#include "kite/rule/activity/parts.h"

// An activity is a descriptor, which its page and the local server both read:
//
//   const ActivityRow spending({
//       .id = 12179,
//       .parts = {Goals{.title = "activity_1320",
//                       .counts = during(Deed::Spent, GameDef::ITEM_GOLD),
//                       .counterIn = 1}},
//   });
namespace kite::activity {

// One of the kinds in parts.h.
struct Part {
  Part(Goals part);
  Part(Offers part);
  Part(Draw part);
  Part(Ranks part);
  Part(Notes part);
  Part(TextLine part);
  Part(Showing part);
  Part(Link part);
  Part(OwnPart part);
  Part(const Part&);
  ~Part();

  std::shared_ptr<const Goals> goals;
  std::shared_ptr<const Offers> offers;
  std::shared_ptr<const Draw> draw;
  std::shared_ptr<const Ranks> ranks;
  std::shared_ptr<const Notes> notes;
  std::shared_ptr<const TextLine> line;
  std::shared_ptr<const Showing> showing;
  std::shared_ptr<const Link> link;
  std::shared_ptr<const OwnPart> own;
};

// Which times the banner tells.
enum class Period : std::uint8_t {
  Play,       // from the start to the end of play
  Whole,      // to the very end
  Phases,     // play, and then the time for claims
  Countdown,  // what is left until the very end
  None,
};

struct Param {
  int number;
  Count counts;
};

// The fields of a draw's answer stand for these parameters of the detail, so that the page is right
// before the next detail comes.
struct DrawCounters {
  int param1 = 0, param2 = 0, wuZi = 0;
  bool byPool = false;  // `param1` is the parameter with the number of the pool
};

struct Activity {
  std::int32_t id = 0;
  Period period = Period::Play;
  // Text keys of those times, filled with start and end; without them they read as everywhere.
  std::vector<std::string> periodTexts = {};
  bool isUtcAbroad = false;  // overseas editions but the Chinese ones tell its times in UTC
  std::string table = {};    // if it is not Act_<id>Cfg
  // The rows of the table are its grades, unless they have a column `dangci` that names theirs.
  std::string gradesIn = {};  // or its numbered columns are: "reward_" for reward_1, reward_2 ...
  bool ignoresGrade = false;  // or it has one grade, and its rows are days, goals or places
  bool asksDetail = true;
  std::string opensOn = {};  // the tab that it opens on, if that is not the first
  bool keepsTab = false;     // it opens on the tab that was shown last
  std::string screen = {};   // a window of another feature, which the core list opens for it
  // In the order of their tabs. Several tabs get one for the rules; a single one, a help button.
  std::vector<Part> parts = {};
  std::vector<Param> params = {};  // beside those that the parts name
  DrawCounters counters = {};
  // What else the answer to a draw changes in the detail.
  std::function<void(const ActLotteryRsp&, ActivityState&)> drawn = {};
  // What the answer to a claim changes. True: it names no row of the detail.
  std::function<bool(const ActRewardDrawRsp&, ActivityState&)> claimed = {};
  // The column of points that lie in no bag, if claims pay some: `subIndex` tells how many.
  std::string pointsItem = {};
  // A text key that is told after a claim, or none.
  std::function<std::string(const ActRewardDrawRsp&)> claimTip = {};
  bool keepsRecords = false;  // its rows are the latest draws, and outlive it

  // The first of their kind.
  const Draw* draw() const;
  const Ranks* ranks() const;
};

// Makes an activity part of the game.
struct ActivityRow {
  explicit ActivityRow(Activity activity,
                       std::source_location where = std::source_location::current());
};

const Activity* findActivity(std::int32_t id);
const std::map<std::int32_t, Activity>& allActivities();
// The grades that its table has, rising. Each run has another one.
std::vector<std::int32_t> gradesOf(const Activity& activity);

// What waits for the player in one part: goals, packs that are free or paid in tokens, free draws,
// a rank reward.
int waitingIn(const ActivityState& state, const Part& part);

}  // namespace kite::activity
