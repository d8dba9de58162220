#pragma once
#include <functional>
#include <optional>

#include "kite/config/rank_band.h"
#include "kite/message/world/scene.h"
#include "kite/rule/activity/state.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/deed.h"

namespace kite {
struct Act_RenWuCfg;
}

// The parts that activities are made of. A part says where its values stand in the activity's table
// (ActivityState::series explains how columns are named) and in the detail. Its `tab` is the text
// key of the tab that shows it; parts with the same tab stand below each other. Fields that end in
// "In" hold the number of a parameter of the detail; 0 is none.
namespace kite::activity {

// What the server counts for a goal, a ranking or a parameter.
struct Count {
  enum class Span : std::uint8_t { None, Run, Today, Days, Ever, Own } span = Span::None;
  Measure measure = {};
  explicit operator bool() const { return span != Span::None; }
};
Count during(DeedName deed, std::int32_t subject = 0);    // while the activity is played
Count daily(DeedName deed, std::int32_t subject = 0);     // today
Count daysWith(DeedName deed, std::int32_t subject = 0);  // the days of the run with such a deed
Count inAll(DeedName deed, std::int32_t subject = 0);     // ever; also levels and the like
// A number that the run keeps (server/activity/run.h). Every draw keeps "draws" and "points", and
// for each of several pools also "draws1", "points1" and so on.
Count own(std::string name);

// Where a button leads: to a scene (SceneId), or to a screen by name or number.
struct Way {
  std::string screen = {};
  std::int32_t index = 0;  // of its load data, mostly a tab
  int scene = 0, module = 0;
  std::string label = "bag_btn_goto";
  std::string closes = {};  // a window that closes once the screen has opened
  std::vector<std::pair<std::string, std::int64_t>> values = {};  // more of its load data
  explicit operator bool() const { return !screen.empty() || scene != 0 || module != 0; }
};
Way wayOf(const Act_RenWuCfg& task);
Way toRecharge(std::int32_t index = 2);

// Goals.

// What makes a goal claimable. "The row" is the detail row of its key.
enum class GoalRule : std::uint8_t {
  RowStatus,  // the row's status says so; without a row it is unmet
  RowValue,   // the row's value has reached the need, and it is not claimed
  Counter,    // the row's status says so; without a row, the counter has reached the need
  AnyRow,     // the counter has reached the need; a row means that it is claimed
};

struct Goal {
  std::int32_t key = 0;  // its detail row
  std::int64_t need = 0;
  std::vector<ItemCount> reward = {};
  std::string title = {};  // text key, filled with the need
  Count counts = {};
  Way go = {};           // offered while it is unmet
  std::string tag = {};  // text key for its corner, filled with `tagValue`
  std::int64_t tagValue = 0;
  std::string locked = {};  // text key of what keeps it from being claimed, whatever is counted
  bool isExpired = false;
  std::int32_t claimIndex = 0, subIndex = 0;  // of its request; index 0 stands for the key
  int number = 0;                             // its place in the table, from 1

  // goalsOf() fills these from the detail.
  std::int64_t value = 0;
  std::int32_t status = ActUnmet;
};

enum class GoalLayout : std::uint8_t {
  List,
  Featured,  // the last goal stands above the others
  Chests,    // along a bar; `title` names what is counted, and `chest` labels each chest
  Days,      // a calendar
  Hidden,    // the activity's own view shows them
};

struct Goals {
  std::string tab = "activity_tab_goals";
  std::string need = "condition_";  // empty: goal n needs n
  std::string reward = "reward_";   // a goal without rewards is left out
  std::string title = "desc_";      // columns of text keys, or one text key for all
  std::string task = {};            // ids of Act_RenWuCfg, which fills in what is not named here
  std::int32_t keyBase = 0;         // goal n has the key keyBase + n, which no pack may have
  GoalRule rule = GoalRule::Counter;
  Count counts = {};
  int counterIn = 0;  // Counter and AnyRow need one; the other rules show the row's value without
  int claimedIn = 0;  // counts the claimed goals, for activities without a row for each
  bool isDaily = false;  // claims are forgotten at midnight
  GoalLayout layout = GoalLayout::List;
  std::string chest = "activity_chest_at";  // text key, filled with the need
  bool showsProgress = true;
  Way go = {};
  // `adjust` changes each goal after it was read. `read` replaces all the columns above.
  std::function<void(const ActivityState&, Goal&)> adjust = {};
  std::function<std::vector<Goal>(const ActivityState&)> read = {};
  std::string heading = {};      // text key of a line above the list, filled with the counter
  std::string total = {};        // text key of a quieter line below the heading, filled likewise
  bool isClaimedAtOnce = false;  // one button claims all that wait, with the index 0
};
std::vector<Goal> goalsOf(const ActivityState& state, const Goals& goals);

// Offers.

// Something on offer, at the terms of its next purchase. Its detail row counts the purchases.
struct Pack {
  std::int32_t key = 0;
  std::string title = {};  // text key; empty: the name of the first item
  std::vector<ItemCount> goods = {};
  std::vector<ItemCount> price = {};  // empty and without `money`: it is free
  std::int32_t money = 0;             // the price in the store, in place of `price`
  std::int64_t fullPrice = 0;         // before the discount
  std::int64_t percent = 0;           // the paid part of it; 0: computed from both prices
  std::int64_t limit = 0;             // 0: none
  std::int64_t bought = 0;
  bool isSteady = true;  // every purchase is the same, so several can be bought at once
  bool isHot = false;
  std::int32_t vip = 0;                       // the VIP level that it requires
  std::string note = {};                      // text key
  std::string left = "teamBattle_1057";       // text key of what is left; empty: not told
  std::string buy = {};                       // text key of its button, filled with the price
  std::string locked = {};                    // text key of why it can't be bought yet
  std::int32_t claimIndex = 0, subIndex = 0;  // of its request; index 0 stands for the key
  int number = 0;                             // its place in the table, from 1
  bool isDaily = false;                       // its purchases are forgotten at midnight
  std::optional<std::int64_t> stock = {};     // what is left for all players together
  // If the activity keeps the items of the price, instead of the bag: how many there are of each.
  std::vector<std::int64_t> held = {};
  ItemCount vouchers = {};        // the player's; each stands for one gold
  std::int64_t voucherShare = 0;  // the largest part of the price that they can pay, in 1/10000

  bool isSoldOut() const { return (limit > 0 && bought >= limit) || (stock && *stock <= 0); }
  bool isFree() const { return price.empty() && money == 0; }
  bool lacksHeldItems() const;
};

enum class Buying : std::uint8_t {
  Ask,  // with a question that can be silenced for the day
  AskEachTime,
  Batch,  // an amount to choose for steady packs of one item, a question for all others
  AtOnce,
};

enum class OfferLayout : std::uint8_t { Rows, Cards, Hidden };

struct Offers {
  std::string tab = "activity_tab_shop";
  std::string goods = "gift_";
  std::string price = "price_";  // gold, or a list of items
  std::string limit = {};        // columns; without them each pack has `most`
  std::int64_t most = 1;
  std::string fullPrice = {}, title = {};
  std::int32_t keyBase = 0;
  bool isStepped = false;  // each column is a list with an entry for each purchase
  bool isForMoney = false;
  int payFrom = 6;       // tells the store where the purchase was made
  bool isDaily = false;  // purchases are forgotten at midnight
  int boughtIn = 0;      // counts the first pack's purchases; the next parameters count the others
  Buying buying = Buying::Ask;
  // Filled with the price, the goods and the discount; for an exchange, with the goods and the
  // price.
  std::string question = "activity_1349";
  OfferLayout layout = OfferLayout::Rows;
  std::function<void(const ActivityState&, Pack&)> adjust = {};
  std::function<std::vector<Pack>(const ActivityState&)> read = {};  // it sets `bought` too
  bool explainsSoldOut = false;  // a tap on a sold-out pack tells why
  bool isExchange = false;       // bought by ActTimeShipShopBuyReq, with the key as its index
};
std::vector<Pack> packsOf(const ActivityState& state, const Offers& offers);
// What a purchase costs and brings. The request carries it, so that nobody buys something else when
// the offer changes in between, as it may at midnight.
std::string termsOf(const Pack& pack);
// How many vouchers this many purchases at this price use up.
std::int64_t vouchersFor(std::int64_t price, std::int64_t share, std::int64_t held,
                         std::int64_t times = 1);

// Draws.

// How a running light moves: one cell a tick at first, and slower and slower after some laps.
struct Light {
  double tick = 0.04;
  int slowFromLap = 3;
  int testAfter = 5;            // slow steps before it may stop
  int slowBy = 3;               // what a slow step adds to the wait, in tenths of a tick
  int zone = 0;                 // how many cells before the stop are slow; 0: all
  bool skips = true;            // a tap ends the run
  bool hasMiddleFirst = false;  // if the number of cells is odd, the first is in the middle
};

// What follows the animation of a draw. None: the stage itself has shown the prizes.
enum class Ending : std::uint8_t { Blink, Strip, Alert, None };

struct Draw {
  std::string tab = "activity_tab_draw";
  // A list of prizes. With `pools`, the columns pool1, pool2 ... that a request chooses by `type`.
  std::string pool = "reward";
  int pools = 0;
  std::string cells = {};  // in place of `pool`: columns that each hold the prizes of one cell
  // Columns of prices: one for each, or only `one`, which then holds both. With `pools` they are
  // numbered like the pools. Without them the prices of ActivityCommonCfg hold.
  std::string one = {}, ten = {};
  std::int32_t currency = GameDef::ITEM_GOLD;
  int many = 10;  // draws of the second button; 0: there is none
  int freeIn = 0;
  static constexpr int freeEachDay = 1;
  // With `pools`: the items that pay for a single draw. The rank rows tell how many the player has.
  std::string vouchers = {};
  std::int64_t pointsEach = 0;    // what a draw adds to own("points")
  bool prizesHavePoints = false;  // each prize adds its fourth number to them
  std::string highlights = {};    // item ids that glow in a result; empty: `itemEffect`
  std::optional<Light> light = {};
  Ending ending = Ending::Alert;  // of a single draw
  bool stagesMany = false;        // ten draws are animated too, and end the same way
  bool offersAgain = true;
  std::string oneLabel = "activity_1016", manyLabel = "activity_1015";
  std::function<std::int64_t(const ActivityState&, int count, int pool)> price = {};
  std::function<std::vector<Prize>(const ActivityState&, int pool)> prizes = {};
};
std::int64_t drawPrice(const ActivityState& state, const Draw& draw, int count, int pool = 0);
std::int32_t voucherOf(const ActivityState& state, const Draw& draw, int pool);  // 0: none
// Single draws that cost nothing now, including those that vouchers pay for.
std::int64_t freeDrawsOf(const ActivityState& state, const Draw& draw, int pool);
// With `cells`: the first prize of each cell, with the weight of the whole cell.
std::vector<Prize> prizesOf(const ActivityState& state, const Draw& draw, int pool = 0);
std::vector<std::int64_t> highlightsOf(const ActivityState& state, const Draw& draw);

// Rankings.

struct Band {
  RankBand ranks;
  std::vector<ItemCount> reward;
  std::vector<ItemCount> chiefReward;  // what the chief of a corps gets instead
};

struct Ranks {
  std::string tab = "activity_tab_ranking";            // the list; empty: there is none
  std::string bandsTab = "activity_tab_rewards";       // what each rank wins; empty: not shown
  std::string band = "rank_", reward = "rankreward_";  // without `band`, reward n is for rank n
  Count counts = {};
  bool isOfCorps = false;       // members' counts are added up
  std::int64_t pace = 10;       // what the strongest stand-in players score in a day
  bool paceIsOfTroops = false;  // it is that of a power of ten million, and grows with the power
  std::int32_t claimKey = 1;    // 0: nothing is claimed
  std::int32_t stateKey = 0;    // the row that holds the claim's state, if it is another
  bool isInRankRows = false;    // that row stands in `rankDetailList`
  int rankIn = 0, scoreIn = 0;
  int cap = 10;  // the player's rank beyond it reads "10+"; 0: no cap
  std::string scoreTitle = "common_score", ownScore = "activity_1209";
  std::string ownRank = "activity_1210";
  std::string nameTitle = {};                // above the names; empty: commander or corps
  std::string oneRank = {}, someRanks = {};  // titles of the bands; empty: the usual ones
  std::string preview = {};                  // text key: a button by the list shows the bands
  std::string hint = "activity_1211";        // filled with the least score, if there is one
  Way fullRanking = {};                      // a link beside the player's rank, above the bands
  std::string chiefReward = {};  // the column of the reward for a corps's chief, if it differs
  std::int32_t claimType = 0;    // the `type` of the claim
  int stateIn = 0;               // the parameter with the claim's state, in place of a row
  int places = 0;                // the list shows at least so many places, with their rewards
  bool namesChiefs = false;      // rows of corps also name their chiefs
  bool showsLevels = false;      // the list shows levels instead of power
  // The detail tells the player's rank, and its rank rows tell who holds each rank, with which
  // score.
  bool isToldInDetail = false;
  std::function<std::vector<Band>(const ActivityState&)> read = {};  // in place of the columns
};
std::vector<Band> bandsOf(const ActivityState& state, const Ranks& ranks);
std::int32_t rankRewardStatus(const ActivityState& state, const Ranks& ranks);

// Notes, texts and links.

struct Note {
  std::string title = {}, text = {};  // text keys, filled with `value`
  std::string icon = {};
  std::vector<ItemCount> items = {};
  std::string value = {};
  Way go = {};
  std::string figure = {};   // stands large beside the text: "+30%"
  std::string details = {};  // text key of what a button explains
};

struct Notes {
  std::string tab = "activity_tab_info";
  std::string title = "name_", text = "desc_", icon = "icon_", items = {}, details = {};
  std::vector<Way> ways = {};  // one for each note
  // Columns with the figures, one for each note: "fuli_1"; "-price" for a discount; "chance%" if
  // even small numbers are rates.
  std::vector<std::string> figures = {};
  std::function<void(const ActivityState&, int number, Note&)> adjust = {};
  std::function<std::vector<Note>(const ActivityState&)> read = {};
};
std::vector<Note> notesOf(const ActivityState& state, const Notes& notes);
// "+5"; numbers from `leastRate` on are rates in 1/10000: "+12.5%".
std::string bonusFigure(std::int64_t bonus, std::int64_t leastRate = 1000);

// A line of text, filled with a parameter.
struct TextLine {
  std::string tab;
  std::string text;
  int valueIn = 0;
};

// Items to look at, under a heading.
struct Showing {
  std::string tab = "activity_tab_goals";
  std::string title;
  std::string items;  // a column
};

// A button at the foot of a tab, or of all tabs.
struct Link {
  std::string tab = {};
  Way way;
};

// A place that the activity's view fills (module/activity_module/view.h): with its node of this
// name, or, without a name, with a page for the whole tab. Every activity has the nodes "poster",
// with the icon that the column `poster` names, and "rules".
struct OwnPart {
  std::string tab;
  std::string name = {};
};

}  // namespace kite::activity
