/*
 * Runs the window of a sign-in with two tracks: tabs for the tracks, a banner, a card for each
 * day, and the rewards of the chosen day with their claim button. The whole content is built anew
 * at each refresh from _track and _day, so taps only change these two and refresh. A _day of 0
 * means that no day is chosen, and content then picks one by firstSignInDay. Tracks and days count
 * from 1, while the tables behind them count from 0.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/unit_figure.h"
#include "kite/module/activity_module/activity_dialog.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/sign_in/days.h"
#include "look/widgets/tabs.h"

namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12173_ID;

// What the two tracks say.
struct Track {
  const char *title, *prize, *how;
  const char *day, *rewards;  // filled with the number of the day
};
constexpr Track tracks[] = {
    {"activity_1901", "activity_1903", "activity_1904", "activity_1910", "activity_1907"},
    {"activity_1902", "activity_1905", "activity_1906", "activity_1911", "activity_1908"}};

// Two tracks of seven days: a card for each day, and the rewards of the chosen one.
class SevenDaysSignModule final : public ActivityDialog {
 public:
  SevenDaysSignModule() : ActivityDialog(YYHD_ACT_12173_ID) {}

 private:
  void doLoad() override {
    // Any index but 2 opens the first track, so _track stays within the two entries of the array.
    // Both members are set before the base class loads, since content depends on them.
    _track = loadData<SevenDaysSignMod>().index == 2 ? 2 : 1;
    _day = 0;
    ActivityDialog::doLoad();
  }

  Nodes content() override {
    setTitle(getLang(words().title));
    const auto reached = state().param(_track);
    // Stores the new count and compares it with the old one. A change drops the player's choice,
    // so that the window moves on to the day that has just come; an ordinary refresh leaves the
    // choice alone.
    if (std::exchange(_reached, reached) != reached)
      _day = 0;  // it is midnight, or gold was bought
    // Without the details _day stays 0, so the choice is made at a later refresh, when the status
    // of the days is known.
    if (_day == 0 && state().hasDetail) _day = firstSignInDay(state(), _track);
    const auto days = goalsOf(state(), *state().activity().parts[std::size_t(_track) - 1].goals);
    auto lines = column({.gap = 12}, {});
    for (const Goal& day : days) {
      // Days 1 and 5 open a row, which gives rows of four and three cards. The list has to begin
      // with such a day, because each card goes into the last row.
      if (day.number % 4 == 1) lines->add(row({.gap = 8}, {}));
      lines->children().back()->add(card(day));
    }
    // While no day is chosen, day 1 stands in. If the track has no such day, the rewards are left
    // out.
    const auto chosen = std::ranges::find(days, std::max(_day, 1), &Goal::number);
    return {row({.gap = 8}, {grow(tab(1)), grow(tab(2))}), heading(), lines,
            chosen == days.end() ? nullptr : rewardsOf(*chosen)};
  }

  const Track& words() const { return tracks[_track - 1]; }

  NodeRef tab(int track) {
    auto button = make<look::Tab>(getLang(tracks[track - 1].title), [this, track] {
      // Tapping the open track changes nothing, and so keeps the chosen day.
      if (std::exchange(_track, track) == track) return;
      _day = 0;
      refresh();
    });
    button->setSelected(track == _track);
    button->setName("track" + std::to_string(track));
    // Counted for the tab's own track, so the dot also points to rewards in the track that is not
    // open.
    const auto waiting = waitingIn(state(), state().activity().parts[std::size_t(track) - 1]);
    return withDot(stack({.width = 276, .height = 50}, {grow(button)}), waiting > 0);
  }

  NodeRef heading() const {
    auto recipe = recipeOf(state());
    if (_track == 2) recipe.palette = "royal";
    const auto headline = state().row().at("showReward", _track).numbers();
    recipe.hero = "";
    auto banner =
        look::festive::banner(recipe, {560, 160}, {getLang(words().prize), getLang(words().how)});
    auto rules = look::helpButton([this] { showRules(state()); });
    // The last number of the column is the item that is pictured; an empty column leaves the
    // banner without a picture.
    auto prize = headline.empty() ? nullptr : thingPicture(itemThing(int(headline.back())), 130);
    return stack(
        {banner, grow(row({.padding = {44, 0}, .along = Align::End}, {prize})),
         grow(column({.padding = 8, .along = Align::Start, .across = Align::End}, {rules}))});
  }

  // Takes the goal by value, because it adds a tag and the tap handler keeps a copy beyond this
  // call.
  NodeRef card(Goal day) {
    const Size size{134, 146};
    const auto premium = state().row().at("jipin", _track).numbers();
    if (std::ranges::count(premium, day.number) > 0) day.tag = "activity_1950";
    auto node = dayCard(day, size, day.number == _day, [this, day] {
      // The first tap chooses the day and redraws. A tap on the day already chosen shows the tip
      // of its first reward, so each day needs at least one.
      if (std::exchange(_day, day.number) != day.number) return refresh();
      the<AlertManager>().showItemTipsAlert(day.reward.front().id);
    });
    node->setName("day" + std::to_string(day.number));
    // Days that are claimable or past are returned as they are; only the others get the line that
    // says which day they belong to.
    if (day.status != ActUnmet) return node;
    auto when = make<Label>(getLang(words().day, day.number), look::quietText(14));
    return stack({node, grow(column({.padding = 7, .along = Align::End}, {when}))});
  }

  NodeRef rewardsOf(const Goal& day) const {
    return framed({look::sectionHead(getLang(words().rewards, day.number)),
                   row({itemLine(day.reward, 500, 88)}), wideClaim(context(), day)});
  }

  int _track = 1, _day = 0;
  std::int64_t _reached = 0;  // the days of the shown track that have come
};

const ModuleRow<SevenDaysSignModule, SevenDaysSignMod> signRow;
const ActivityDialogIcon signIcon(YYHD_ACT_12173_ID, typeName<SevenDaysSignMod>(),
                                  "seven-pointed-star", "act12173_icon", 62);

}  // namespace
}  // namespace kite::activity
