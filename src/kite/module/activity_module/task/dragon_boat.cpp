/*
 * Shows the tasks offered for the boat, lets the player take one, renew the offers or claim the
 * rewards of the levels. Taking and renewing both end in requestRow, where row 0 renews and
 * another row takes the task with that index. A question comes first when a task is already
 * running or the renewal costs gold. The page changes nothing by itself after a tap: doRefresh
 * rebuilds its three boxes from the activity's state whenever the host refreshes it.
 */
#include "kite/game/open_requests.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/task/goals.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_DRAGON_BOAT;

// The tap handlers stand outside the page and have no Context, so they read the state anew at each
// call.
ActivityState boatState() { return the<ActivityManager>().stateOf(YYHD_DRAGON_BOAT); }

// Row 0 asks for new offers. A second tap would pay for those after the last free ones.
void requestRow(std::int32_t row) {
  // The second argument is a key of its own for each row, so that taking row 3 is not held up by
  // an open request for row 0. Rows have to stay below 10, or their keys would run into those of
  // the next id.
  requestOnce<ActLotteryRsp>(ActLotteryReq{YYHD_DRAGON_BOAT, 0, row},
                             YYHD_DRAGON_BOAT * 10LL + row);
}

// A running task makes the player confirm first; otherwise the request goes out at once. The
// question is answered after this function has returned, so its handler holds a copy of the index.
void takeTask(std::int32_t index) {
  const bool losesOne = std::ranges::any_of(
      boatTasksOf(boatState()), [](auto& row) { return row.status == BoatTaskRunning; });
  if (!losesOne) return requestRow(index);
  ask({.name = "LongZhouTaskCell:onBtnClick",
       .text = getLang("activity_1228"),
       .yes = [index] { requestRow(index); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

// While param(2) is above 0 a renewal is free and the price is 0. After that it is the entry of
// onecost for the player's grade.
std::int64_t refreshPrice(const ActivityState& state) {
  return state.param(2) > 0 ? 0 : ofGrade(state.common().onecost, state.grade());
}

void refreshTasks() {
  const auto price = refreshPrice(boatState());
  // Before the detail has arrived a tap neither asks nor sends anything.
  if (!boatState().hasDetail) return;
  if (price == 0) return requestRow(0);
  ask({.name = "Task12050Panel:onClickOnece",
       .text = getLang("activity_1227", price),
       .yes = [] { requestRow(0); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, price}});
}

void showLevelRewards() {
  const auto state = boatState();
  const Cell levels = state.table()[1];
  std::vector<RewardSection> sections;
  // The number is raised before it is used, so upLevel_1 becomes level 1 and is paired with
  // lzreward_1.
  for (int level = 0; Cell threshold : levels.series("upLevel_")) {
    ++level;
    sections.push_back({getLang("activity_1221", level, threshold.number()),
                        levels.at("lzreward_", level).items()});
  }
  // The sheet has a single claim for all the levels: its status and its request both belong to
  // boatLevelRow, not to a level.
  rewardSheet(
      getLang("activity_1220", boatLevelOf(state, state.param(1)).level), sections,
      [] { the<ActivityManager>().reqActRewardDrawReq(YYHD_DRAGON_BOAT, boatLevelRow); },
      Claim(state.status(boatLevelRow)));
}

// The boat sails from the left to the right as its level rises.
NodeRef boatStage(const Context& context) {
  const auto& state = context.state;
  const Size size{context.width - 28, 150};
  const auto [level, target] = boatLevelOf(state, state.param(1));
  // At least 1, since the position of the boat is divided by it.
  const auto levels = std::max<std::size_t>(state.table()[1].series("upLevel_").size(), 1);
  auto course = make<Node>(size);
  auto boat = make<Sprite>(look::festive::heroPicture(recipeOf(state), 124));
  // The boat keeps 70 from either edge. With a context 640 wide the course is 612, so level 2 of 4
  // gives 70 + 472 * 2 / 4 = 306, the middle, and level 4 gives 542.
  boat->setPosition(70 + (size.width - 140) * float(level) / float(levels), 86);
  boat->run(forever(sequence({scaleTo(1, 1.05f), scaleTo(1, 1)})));
  course->add(boat);
  auto progress = row({.gap = 10, .padding = {12, 8}},
                      {make<Label>(getLang("codeWord_132", level), look::titleText(22)),
                       grow(look::bar({look::BarKind::Yellow}, double(state.param(1)),
                                      double(target), progressText(state.param(1), target)))});
  return stack({make<Sprite>(look::festive::stageGround(recipeOf(state), size)), course,
                grow(column({.along = Align::End, .across = Align::Fill}, {progress}))});
}

// The status chooses the button: a reward to claim or already claimed gets the usual goal button,
// a running task a gray one, and the rest a button that takes the task.
NodeRef taskButton(const ActDetailRow& row, bool isDone) {
  const auto index = row.index;
  if (row.status == ActClaimable || row.status == ActClaimed)
    return goalButton(YYHD_DRAGON_BOAT, {.key = index, .claimIndex = index, .status = row.status});
  const bool runs = row.status == BoatTaskRunning;
  auto button =
      look::button(getLang(runs ? "act12050_running" : "activity_1226"),
                   [index] { takeTask(index); }, {.kind = look::ButtonKind::Blue, .width = 116});
  runs ? button->setGray(true) : blockAfterPlay(*button, YYHD_DRAGON_BOAT);
  // With no tasks left today only the taking is blocked. The running task keeps its gray button,
  // and finished ones can still be claimed.
  if (!runs && isDone) block(*button, getLang("error_24500"));
  button->setName("take" + std::to_string(index));
  return button;
}

// Gives nullptr when the table has no such task, and doRefresh then leaves the row out. The id of
// the task is the first entry of subStatus, or 0 where that is empty.
NodeRef taskRow(const ActDetailRow& offered, bool isDone) {
  const Cell task = boatTask(offered.subStatus.empty() ? 0 : offered.subStatus.front());
  if (!task) return nullptr;
  // The stars are cut to 5, as they are both drawn one by one and used as the grade of the item's
  // picture: a starlevel of 7 shows five stars and grade 5.
  const auto need = task["canshu"].number(),
             stars = std::min<std::int64_t>(task["starlevel"].number(), 5);
  auto line = row({.gap = 2, .along = Align::Start}, {});
  for (int star = 0; star < stars; ++star) line->add(brassIcon("round-star", 20));
  line->add(space());
  line->add(goalProgress({.need = need, .value = offered.value}));
  return infoRow({.left = look::item(int(stars), task["renwuIcon"].text()),
                  .title = getLang(task["renwudesc"].text(), amountText(need)),
                  .text = getLang("activity_1224", task["jifen"].number()),
                  .under = line,
                  .right = taskButton(offered, isDone),
                  .isNew = offered.status == ActClaimable || offered.status == BoatTaskRunning});
}

// The boat, the offered tasks, and the buttons for new offers and for the rewards of the levels.
class Task12050Panel final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  // The boxes are placed once. Later refreshes only exchange what is in them, so the Scroll itself
  // stays.
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {_head, grow(make<Scroll>(_tasks)), _foot}));
  }

  void doRefresh() override {
    // Emptied first, because everything below only adds: without this each refresh would append a
    // second copy.
    for (const auto& part : {_head, _tasks, _foot}) part->removeChildren();
    _head->add(boatStage(context()));
    const auto left = boatTasksLeft(state());
    // A count of 0 means that the day is used up only when the detail is there; before that it may
    // just be missing.
    const bool isDone = state().hasDetail && left == 0;  // for today
    const auto count = colored(amountText(left), left > 0 ? COLOR_2 : COLOR_6);
    _head->add(row({.gap = 10}, {grow(look::sectionHead(getLang("activity_1217"))),
                                 richText(getLang("research_agnet_remain", count))}));
    for (const auto& offered : boatTasksOf(state()))
      if (auto node = taskRow(offered, isDone)) _tasks->add(node);
    // The same price that refreshTasks works out again at the tap, so the label and the question
    // follow one rule.
    const auto price = refreshPrice(state());
    auto renew = wideButton(price > 0 ? "activity_1219" : "activity_1222", refreshTasks,
                            price > 0 ? look::ButtonKind::Yellow : look::ButtonKind::Green);
    if (price > 0) setPrice(*renew, {GameDef::ITEM_GOLD, price});
    blockAfterPlay(*renew, id());
    if (isDone) block(*renew, getLang("error_24500"));
    renew->setName("refreshTasks");
    auto levels = wideButton("activity_1218", showLevelRewards, look::ButtonKind::Blue);
    // The dot needs both a count on the activity's icon and a claimable level row.
    const bool waits = state().icon.num > 0 && state().status(boatLevelRow) == ActClaimable;
    _foot->add(look::bottomBar({renew, withDot(levels, waits)}));
  }

  const BoxRef _head = column({.gap = 8, .padding = {14, 8}, .across = Align::Fill}, {});
  const BoxRef _tasks =
      column({.gap = 8, .padding = {14, 4}, .along = Align::Start, .across = Align::Fill}, {});
  const BoxRef _foot = column({.across = Align::Fill}, {});
};

// The requests of this page are answered as draws (ActLotteryRsp), and hidesDraws keeps those
// answers from opening the result alert. Gold is listed because the page itself takes it for a
// renewal.
const ViewRow dragonBoat(YYHD_DRAGON_BOAT, {.pages = {{"activity_1217", pageOf<Task12050Panel>}},
                                            .hidesDraws = true,
                                            .spends = {GameDef::ITEM_GOLD}});

}  // namespace
}  // namespace kite::activity
