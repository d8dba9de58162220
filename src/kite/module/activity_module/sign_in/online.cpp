/*
 * Shows rewards for time spent online in three activities: a list of chests, a list of plain
 * reward rows, and the welcome for returning players, which adds a form for a name. The chest list
 * serves both the first and the last; each hands it goals and the seconds online, and it turns
 * these into a running clock. Clocks are reckoned from the server time at every tick, so they do
 * not drift. The meaning of state.param(1) differs between the activities: seconds online, the end
 * of a countdown, or days away.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/sign_in/days.h"
#include "look/widgets/bar.h"

// Rewards for time online, and the welcome for returning players. The server tells again when a
// countdown has ended.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// `zero` is the server time from which the player's online time would count without a break.
NodeRef onlineBar(double zero, std::int64_t need) {
  auto bar = look::bar({look::BarKind::Yellow}, 0);
  const auto show = [&bar = *bar, zero, need] {
    // With zero at 1000, need at 300 and the server at 1120.5, 120.5 seconds are done and 179.5
    // are left, shown as 180. The clamp keeps a finished bar full and its text at zero.
    const double online = std::clamp(getServerTime() - zero, 0.0, double(need));
    bar.setProgress(online, double(need), look::Bar::Motion::Jump);
    bar.setText(formatTime(std::ceil(double(need) - online)));
  };
  // The repeated action waits before its first call, so without this the bar would stay empty for
  // half a second. The action runs on the bar itself, which is why a plain reference to the bar is
  // enough.
  show();
  bar->run(forever(sequence({wait(0.5), call(show)})));
  return bar;
}

// A tap shows what the chest holds, and offers the claim.
NodeRef chestRow(const Context& context, const Goal& chest, std::optional<double> zero) {
  // Such a chest has been reached, but an earlier one must be claimed first. It looks like a
  // waiting chest, although its status is still unmet.
  const bool isBehindAnother = !chest.locked.empty();
  const Chest look = chest.status == ActClaimed                        ? Chest::Claimed
                     : chest.status == ActClaimable || isBehindAnother ? Chest::Waiting
                                                                       : Chest::Locked;
  NodeRef under;
  if (look == Chest::Locked) {
    // Without a zero the bar stands still and names the full time the chest needs.
    under =
        zero ? onlineBar(*zero, chest.need) : look::bar({}, 0, 1, formatTime(double(chest.need)));
  } else {
    under = row({.along = Align::Start},
                {look == Chest::Waiting
                     ? look::festive::tag(getLang("research_collect"), look::ButtonKind::Green, 16)
                     : look::festive::tag(getLang("common_10002"), look::ButtonKind::Gray, 16)});
  }
  auto node = look::listRow(
      {chestPicture(look, 84),
       grow(column({.gap = 8, .across = Align::Fill},
                   {richText(onlineText(chest.need), look::bodyText(20)), under})),
       itemIcon(chest.reward.empty() ? ItemCount() : chest.reward.front(), 70)},
      look == Chest::Waiting ? look::picture::RowKind::New : look::picture::RowKind::Normal);
  node->setName("chest" + std::to_string(chest.number));
  SignInGiftShowMod gift{context.state.id(), chest.key,       chest.reward,
                         chest.status,       "activity_1257", onlineText(chest.need)};
  // Gives the opened window the reason why this chest can't be claimed yet.
  if (isBehindAnother) gift.unmet = chest.locked;
  onTap(*node, [gift] { open(gift); }, {.limit = 20});
  return node;
}

// Only the first chest that is not reached counts down.
NodeRef chestList(const Context& context, const std::vector<Goal>& chests, std::int64_t seconds) {
  // param(2) is the server time at which `seconds` was true. With 250 seconds at 10000, zero is
  // 9750, and at 10050 the clock reads 300.
  const double zero = double(context.state.param(2) - seconds);
  auto clock = make<Label>("", look::bodyText(22, COLOR_5));
  // Until the details are there, param(2) means nothing yet, so the clock shows zero.
  const auto show = [&clock = *clock, zero, isKnown = context.state.hasDetail] {
    clock.setText(getLang("activity_1548", formatTime(isKnown ? getServerTime() - zero : 0)));
  };
  show();
  clock->run(forever(sequence({wait(0.5), call(show)})));
  Nodes rows{row({clock})};
  bool counts = context.state.hasDetail;
  for (const Goal& chest : chests) {
    // The exchange runs only for a chest that needs more than `seconds`, and uses up the flag.
    // With 450 seconds and chests at 300, 600 and 1200, the one at 600 gets the clock; the one at
    // 1200 finds the flag spent. The chests must therefore be sorted by need.
    const bool isNext = chest.need > seconds && std::exchange(counts, false);
    rows.push_back(chestRow(context, chest, isNext ? std::optional(zero) : std::nullopt));
  }
  return below(std::move(rows));
}

// param(1) holds the seconds online as of the moment in param(2), the pair that chestList needs.
const ViewRow onlineGifts(YYHD_ONLINE_GIFT, {.parts = {{"chests", [](const Context& context) {
                                                          return chestList(context,
                                                                           allGoals(context.state),
                                                                           context.state.param(1));
                                                        }}}});

// Claimed rows sink below the others.
NodeRef rewardRows(const Context& context) {
  auto goals = allGoals(context.state);
  // Works on a local copy, and stable, so both groups keep their order from the table.
  std::ranges::stable_partition(goals, [](auto& goal) { return goal.status != ActClaimed; });
  const bool counts = context.state.hasDetail && context.state.icon.status != 0;
  Nodes rows;
  for (Goal& goal : goals) {
    goal.title = onlineText(goal.need);
    // The countdown stands once, above the first row. As claimed goals have sunk, a claimed goal
    // in front means that all are claimed, and then no countdown appears.
    if (rows.empty() && goal.status != ActClaimed && counts) {
      // Here param(1) is the moment the countdown ends, not a number of seconds.
      auto left = countdownTo(double(context.state.param(1)), [](double seconds) {
        return seconds >= 1 ? getLang("sentGold_1005", formatTime(seconds))
                            : getLang("activity_1615");
      });
      left->setStyle(look::bodyText(22, COLOR_5));
      rows.push_back(row({left}));
    }
    rows.push_back(goalRow(context, goal, false));
  }
  return below(std::move(rows));
}

const ViewRow onlineRewards(YYHD_ACT_12110_ID, {.parts = {{"rows", rewardRows}}});

// The chests of the welcome share one row, and are claimed in their order.
std::vector<Goal> welcomeChests(const ActivityState& state) {
  // The status of the shared row is not a goal status here but the number of chests claimed so
  // far, and its value is the seconds online.
  const auto claimed = state.status(welcomeChestsRow);
  std::vector<Goal> chests;
  for (int number = 0; Cell reward : state.series("olaward_")) {
    // Chest numbers and the time_ columns both start at 1, so the number is raised before it is
    // used.
    const auto need = state.row().at("time_", ++number).number();
    const bool isReached = need <= state.value(welcomeChestsRow);
    // With one chest claimed, 700 seconds online and needs of 300, 600 and 650, the first is
    // claimed, the second claimable, and the third reached but locked until the second is taken.
    const bool isClaimed = number <= claimed, isNext = number == claimed + 1;
    // All chests carry the same key; what tells them apart is the number.
    chests.push_back({.key = welcomeChestsRow,
                      .need = need,
                      .reward = reward.items(),
                      .locked = isReached && !isClaimed && !isNext ? "act12129_in_order" : "",
                      .number = number,
                      .status = isClaimed             ? ActClaimed
                                : isReached && isNext ? ActClaimable
                                                      : ActUnmet});
  }
  return chests;
}

NodeRef welcomeChestList(const Context& context) {
  return chestList(context, welcomeChests(context.state), context.state.value(welcomeChestsRow));
}

// At most one chest is claimable at a time, so this gives 0 or 1, and 0 for the other tabs.
int welcomeBadge(const ActivityState& state, const std::string& tab) {
  if (tab != "activity_1517") return 0;
  return int(std::ranges::count(welcomeChests(state), ActClaimable, &Goal::status));
}

// The player names, once, the commander who brought them back.
class WelcomeForm final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  NodeRef initUI() override {
    // The field edits _name in place, and send reads it from there. The enter key and the button
    // both lead to send.
    auto field = editField(_name, {nl2Str, atMost(24)},
                           {.hint = getLang("activity_1530"), .enter = [this] { send(); }});
    field->setName("friendName");
    // Kept as a member because doRefresh hides the form once a name is stored.
    _form = below({look::sectionHead(getLang("activity_1525")), field,
                   row({wideButton("common_sure", [this] { send(); })})});
    const auto gift = state().cell("relate_1").items();
    return grow(pageBody(
        context(),
        column({.gap = 10, .padding = {14, 10}, .across = Align::Fill},
               {row({.padding = {0, 4}}, {_away}),
                framed({row({make<Label>(getLang("activity_1523"), look::titleText(26))}),
                        heroOn("ocean", "gift", {context().width - 60, heroHeight(170)}),
                        frameText(context(), getLang("activity_1524")),
                        row({.gap = 14}, {make<Label>(getLang("trade_13"), look::bodyText(20)),
                                          itemLine(gift, context().width - 200, 84)}),
                        _form, row({_named})})})));
  }

  void doRefresh() override {
    const auto days = colored(amountText(state().param(1)), COLOR_5);
    _away->setRich(getLang("activity_1596", days));
    // The row may be missing before the server has sent it, which counts as not done. A name in
    // value1 means that the form was sent; the form then gives way to a line with that name.
    const auto* form = state().find(welcomeFormRow);
    const bool isDone = form && !form->value1.empty();
    _form->setVisible(!isDone);
    _named->setText(isDone ? getLang("activity_1546", form->value1) : "");
  }

  void send() {
    // An empty name is answered with a tip and never reaches the server.
    if (_name.empty()) return showTip("activity_1539");
    the<ActivityManager>().reqActRewardDrawReq(id(), welcomeFormRow, 0, 0, _name);
  }

  std::string _name;
  NodeRef _form;
  const Ref<Label> _away = make<Label>("", look::quietText(18, COLOR_1));
  const Ref<Label> _named = make<Label>("", look::bodyText(22, COLOR_5));
};

const ViewRow welcome(YYHD_ACT_12129_ID, {.pages = {{"activity_1518", pageOf<WelcomeForm>}},
                                          .parts = {{"chests", welcomeChestList}},
                                          .badge = welcomeBadge});

}  // namespace
}  // namespace kite::activity
