/*
 * Works out which prize the entries of all players have reached, how far the bar is filled and
 * whether the player can enter. `raffleParts` joins the raffle's own part to the goals, and
 * `isRaffle` knows an activity by the name of that part. The box raffle is built without it, so
 * `isRaffle` is false there and it has functions of its own.
 */
#include "kite/rule/activity/draw/raffles.h"

namespace kite::activity {

// The tab and `counterIn` of the goals passed in are overwritten.
std::vector<Part> raffleParts(const std::string& tab, Goals goals) {
  goals.tab = tab;
  goals.counterIn = raffleGoldIn;
  return {OwnPart{tab, "raffle"}, std::move(goals)};
}

bool isRaffle(const Activity& activity) {
  return std::ranges::any_of(activity.parts,
                             [](auto& part) { return part.own && part.own->name == "raffle"; });
}

// Takes the highest number whose mark is met. With marks 100, 300 and 600, 350 entries reach prize
// 2.
int prizeReached(const ActivityState& state, std::int64_t entries) {
  const auto marks = state.cell("canyu").numbers();
  int reached = 0;
  for (int number = 1; number <= std::ssize(marks); ++number)
    if (marks[std::size_t(number) - 1] <= entries) reached = number;
  return reached;
}

// Before the first mark is reached, number 0 gives the first prize, the one to play for.
ItemCount rafflePrize(const ActivityState& state, int number) {
  const auto prizes = state.row().at("bigreward_", std::max(number, 1)).items();
  return prizes.empty() ? ItemCount() : prizes.front();
}

// The marks have to rise. With marks 100 and 300, 200 entries fill 0.2 + 0.2 * 100 / 200 = 0.3.
double raffleProgress(const ActivityState& state, std::int64_t entries) {
  constexpr double share = 0.2;
  std::int64_t before = 0;
  double filled = 0;
  for (auto mark : state.cell("canyu").numbers()) {
    if (entries < mark) return filled + share * double(entries - before) / double(mark - before);
    filled += share;
    before = mark;
  }
  return 1;
}

bool canEnter(const ActivityState& state) {
  return state.hasDetail && state.param(enteredIn) == 0 &&
         state.value(state.cell("itemid").id()) > 0;
}

int boxReached(const ActivityState& state, std::int64_t gold) {
  int reached = 0;
  // Counts the conditions that are met, which is the number of the best box as long as they rise
  // from box to box.
  for (Cell need : state.series("Act_12097Cfg:condition_")) reached += need.number() <= gold;
  return reached;
}

bool canEnterForBox(const ActivityState& state) {
  return state.hasDetail && state.param(enteredIn) == 0 &&
         boxReached(state, state.param(raffleGoldIn)) > 0;
}

namespace {

Goals spending() {
  return {.title = "activity_raffle_goal", .counts = during(Deed::Spent, GameDef::ITEM_GOLD)};
}

const ActivityRow serverRaffle({.id = 12096, .parts = raffleParts("activity_1402", spending())});
const ActivityRow treasuryRaffle({.id = 12140, .parts = raffleParts("activity_1678", spending())});

// The boxes stand for the gold that was spent. Everyone who enters wins the best box reached.
const ActivityRow boxRaffle({
    .id = 12097,
    .parts = {OwnPart{"activity_1413", "boxes"}},
    .params = {{raffleGoldIn, during(Deed::Spent, GameDef::ITEM_GOLD)}},
});

}  // namespace
}  // namespace kite::activity
