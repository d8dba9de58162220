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

// A part of the activity's page: one of the kinds in parts.h.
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

// Which times the banner shows.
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

// What the event keeps for the player, apart from the bag, and only the player can put to use. What
// is left when play ends is lost: the rules say so, and the page reminds the player on the last
// day. What has a single use is used for the player instead (ActivityRules::playEnds).
struct Leftovers {
  std::string name = {};  // text key: "salvage"; empty: there are none
  // Whether the player has any. If absent, whatever the prices of the event's offers take counts.
  std::function<bool(const ActivityState&)> isHeld = {};
  std::optional<int> language = {};  // of the only edition that has them
};

// Which parameters of the detail a draw's answer updates with its fields, so that the page is right
// before the next detail comes.
struct DrawCounters {
  int param1 = 0, param2 = 0, wuZi = 0;
  bool byPool = false;  // `param1` updates the parameter with the number of the pool
};

struct Activity {
  std::int32_t id = 0;
  Period period = Period::Play;
  // Text keys for these times, filled with start and end. Without them the usual texts are shown.
  std::vector<std::string> periodTexts = {};
  bool isUtcAbroad = false;  // overseas editions except the Chinese ones show UTC times
  std::string table = {};    // empty: Act_<id>Cfg
  // Each row of the table is a grade, or names its grade in a column `dangci`, unless one of these
  // is set.
  std::string gradesIn = {};  // the grades are numbered columns: "reward_" for reward_1 ...
  bool ignoresGrade = false;  // there is one grade, and the rows are days, goals or places
  bool asksDetail = true;
  std::string opensOn = {};  // the tab that is shown first; empty: the first one
  bool keepsTab = false;     // it opens on the tab that was shown last
  std::string screen = {};   // a window of another feature, which the core list opens for it
  // In the order of their tabs. If there are several tabs, the rules get one of their own;
  // otherwise a help button shows them.
  std::vector<Part> parts = {};
  std::vector<Param> params = {};  // beside those that the parts name
  DrawCounters counters = {};
  // Changes the detail beyond `counters` after the answer to a draw.
  std::function<void(const ActLotteryRsp&, ActivityState&)> drawn = {};
  // Changes the detail after the answer to a claim. True: the answer names no row of the detail.
  std::function<bool(const ActRewardDrawRsp&, ActivityState&)> claimed = {};
  // The column that names the points which claims pay, if these don't go into the bag. The answer's
  // `subIndex` tells how many.
  std::string pointsItem = {};
  // Text key of a tip that follows a claim; empty: none.
  std::function<std::string(const ActRewardDrawRsp&)> claimTip = {};
  bool keepsRecords = false;  // its rows are the latest draws, and stay when it has ended
  Leftovers leftovers = {};

  // The first part of each kind.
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
// The grades of its table, in rising order. Each run uses the next one.
std::vector<std::int32_t> gradesOf(const Activity& activity);

// What waits for the player in one part: goals, packs that are free or paid in tokens, free draws,
// a rank reward.
int waitingIn(const ActivityState& state, const Part& part);
// Whether the player has something that will be lost when play ends.
bool hasLeftovers(const ActivityState& state);

}  // namespace kite::activity
