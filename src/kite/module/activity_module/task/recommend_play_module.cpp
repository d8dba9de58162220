/*
 * A dialog with three entries to choose from, the three paragraphs of the chosen one and its
 * reward. A tap on another entry changes _entry and refreshes, and content then builds everything
 * for it. When the reward is claimable, claimPart first sets a deadline and refreshes the dialog
 * until it has passed; only then does the claim button appear.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/module/activity_module/activity_dialog.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/task/ids.h"

namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_RECOMMEND_PLAY;

struct Entry {
  const char *name, *column, *picture;
};
constexpr Entry entries[] = {{"act12196_city", "citydesc", "ocean city modern-city"},
                             {"activity_2043", "jungongdesc", "crimson rays medal"},
                             {"act12196_gather", "caijidesc", "jade peaks mine-wagon"}};

// Explains three kinds of play. The reward of each can be claimed after some time for reading.
class RecommendPlayModule final : public ActivityDialog {
 public:
  RecommendPlayModule() : ActivityDialog(YYHD_RECOMMEND_PLAY) {}

 private:
  void doLoad() override {
    // An index outside the entries is moved to the nearest one: 0 becomes 1 and 9 becomes 3. Both
    // fields are set before the base loads, so that it finds the new entry and no old deadline.
    _entry = std::clamp(loadData<RecommendPlayMod>().index, 1, int(std::size(entries)));
    _readUntil = 0;
    ActivityDialog::doLoad();
  }

  Nodes content() override {
    auto strip = row({.gap = 10}, {});
    for (int number = 1; number <= std::ssize(entries); ++number) strip->add(entry(number));
    Nodes parts{strip};
    for (int number = 1; number <= 3; ++number) {
      TextStyle style = look::quietText(19, COLOR_1);
      style.width = 550;
      // Three headings in a row belong to each entry: 2034 to 2036 for the first, 2040 to 2042 for
      // the third.
      const auto heading = "activity_" + std::to_string(2030 + 3 * _entry + number);
      const auto& text = state().row().at(entries[_entry - 1].column, number).text();
      parts.push_back(
          column({.gap = 6, .across = Align::Fill},
                 {look::sectionHead(getLang(heading)), richText(getLang(text), style)}));
    }
    const Goal goal = goalWithKey(state(), _entry);
    parts.push_back(framed({row({itemLine(goal.reward, 500, 80)}), claimPart(goal)}));
    return parts;
  }

  NodeRef entry(int number) {
    const Entry& shown = entries[number - 1];
    auto node = look::festive::menuEntry(look::festive::recipeOf(shown.picture, number), {178, 130},
                                         getLang(shown.name), number == _entry);
    node->setName("choice" + std::to_string(number));
    const auto choose = [this, number] {
      // Stores the choice and compares it with the former one in one step. A tap on the entry
      // already shown ends here, so its countdown is not started again.
      if (std::exchange(_entry, number) == number) return;
      _readUntil = 0;
      refresh();
    };
    onTap(*node, choose, {.limit = 20});
    return withDot(node, state().status(number) == ActClaimable);
  }

  NodeRef claimPart(const Goal& goal) {
    if (goal.status == ActUnmet && state().hasDetail)
      return row({note(getLang("act12196_level", goal.need))});
    if (goal.status != ActClaimable) return wideClaim(context(), goal);
    // Set only once for an entry. If each refresh set it anew, the countdown would never end.
    if (_readUntil == 0) _readUntil = getServerTime() + state().cell("readtime").real();
    const double left = _readUntil - getServerTime();
    if (left <= 0) return wideClaim(context(), goal);
    // The wait is a second at most, and shorter at the end: with 0.4 left the refresh that brings
    // the claim button comes after 0.4.
    addCaller("reading", [this] { refresh(); }, 0, std::min(left, 1.0));
    auto button = wideButton("team_getBtn", [] {});
    // The 0.1 absorbs a refresh that comes slightly early: 4.05 left shows 4, where plain rounding
    // up would show 5 a second time.
    button->setText(getLang("activity_2033", std::int64_t(std::ceil(left - 0.1))));
    button->setGray(true);
    return row({button});
  }

  void doRefresh() override {
    // Removed before the content is built, since claimPart adds it again where it is still needed.
    // Otherwise it would go on after the time is over or another entry is chosen.
    removeCaller("reading");
    ActivityDialog::doRefresh();
  }

  int _entry = 1;
  double _readUntil = 0;  // 0: the reading has not begun
};

const ModuleRow<RecommendPlayModule, RecommendPlayMod> playRow;
const ActivityDialogIcon playIcon(YYHD_RECOMMEND_PLAY, typeName<RecommendPlayMod>(), "compass",
                                  "act12196_icon", 72);

}  // namespace
}  // namespace kite::activity
