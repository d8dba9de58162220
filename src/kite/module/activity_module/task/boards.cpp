/*
 * Supplies the special pieces of five task activities: arms race, task board, snow wolf, point
 * tracks and activeness. A ViewRow ties an activity's id to makers by name, and the standard panel
 * calls them for parts that carry such a name. The makers keep nothing between calls: they read
 * goals and params from the context and return fresh nodes, while presses leave through claim,
 * follow, a request or a newly opened screen.
 */
#include "kite/config/activity/task.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/task/goals.h"
#include "look/widgets/bar.h"

// What the task activities show beyond their lists.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;
namespace festive = look::festive;

// The arms race.

NodeRef requirementRow(const Context& context, Goal goal) {
  // The goal is a copy, so writing the finished title into it leaves the activity's state
  // unchanged.
  goal.title =
      getLang(goal.title, amountText(goal.need), itemThing(goal.counts.measure.subject).name);
  return goalRow(context, goal);
}

NodeRef recordsButton(const Context&) {
  const auto ask = [] { the<ActivityManager>().reqActDrawDetailReq(YYHD_ARMS_RACE); };
  auto button = look::button(getLang("activity_1143"), ask,
                             {.kind = look::ButtonKind::Blue, .height = 44, .width = 150});
  blockAfterEnd(*button, YYHD_ARMS_RACE);
  return row({.along = Align::End}, {button});
}

const ViewRow armsRace(YYHD_ARMS_RACE,
                       {.parts = {{"records", recordsButton}}, .goalRow = requirementRow});

// The task board.

constexpr float taskWidth = 158;
constexpr float lineSide = 112;

NodeRef taskCell(const Context& context, const Goal& task) {
  const bool isDue = task.status == ActClaimable, isClaimed = task.status == ActClaimed;
  const Size taskSize{taskWidth, roomy(180, 226)};
  TextStyle style = isDue ? look::brassText(16) : look::bodyText(16);
  style.width = taskSize.width - 14;
  style.align = TextAlign::Centre;
  auto icon = itemIcon(task.reward.front(), 66);
  icon->setGot(isClaimed);
  // For due and claimed tasks an empty callback replaces the icon's own, leaving the press to the
  // cell, which claims a due reward. An unmet task keeps the icon's callback.
  if (task.status != ActUnmet) icon->onIconClickCallBack({});
  Goal capped = task;
  // Progress beyond the goal is cut off: 130 of 100 shows as 100 of 100. Only the copy is capped,
  // and the closure below keeps the task itself.
  capped.value = std::min(task.value, task.need);
  NodeRef foot = goalProgress(capped);
  // Claimed and due exclude each other, so at most one of these replaces the progress.
  if (isClaimed) foot = make<Label>(getLang("activity_1672"), look::quietText(17));
  if (isDue) foot = festive::tag(getLang("activity_1462"), look::ButtonKind::Green, 16);
  auto ground = make<Sprite>(festive::boardCell(recipeOf(context.state), taskSize, isDue));
  if (isClaimed) ground->setFilter({0.5f, 0.5f, 0.55f});
  auto cell = stack(
      {ground,
       grow(column({.gap = 4}, {row({.height = 46},
                                    {richText(getLang(task.title, amountText(task.need)), style)}),
                                icon, foot}))});
  cell->setName("goal" + std::to_string(task.key));
  // The status at the time of drawing decides: due claims, unmet follows the way if there is one,
  // claimed does nothing. The task is copied because the tap comes after this call.
  onTap(*cell, [task] {
    if (task.status == ActClaimable) claim(YYHD_TASK_BOARD, task);
    if (task.status == ActUnmet && task.go) follow(task.go);
  });
  return cell;
}

// Used for rows and columns alike. The width sets the difference: 112 at the end of a row, or 158
// below a column to match the task cells above it.
NodeRef lineTile(const Goal& line, float width) {
  const bool isClaimed = line.status == ActClaimed;
  auto icon = itemIcon(line.reward.front(), 64);
  icon->setGot(isClaimed);
  auto button = look::button(getLang(isClaimed ? "activity_1672" : "activity_1671"),
                             [line] { claim(YYHD_TASK_BOARD, line); },
                             {.kind = look::ButtonKind::Green, .height = 40, .width = 104});
  blockUnlessReady(*button, line.status, YYHD_TASK_BOARD);
  button->setName("goal" + std::to_string(line.key));
  return column({.gap = 6, .width = width}, {icon, button});
}

NodeRef taskBoard(const Context& context) {
  const auto goals = allGoals(context.state);
  // goal() reads by position without a check, so a shorter list must stop here. The order is
  // tasks, then row rewards, then column rewards. With a side of 4 and 16 tasks it would take 24
  // goals: 1 to 16, 17 to 20 and 21 to 24.
  if (std::ssize(goals) < boardTasks + 2 * boardSide) return nullptr;
  // Keys count from one: key 1 is goals[0].
  const auto goal = [&](int key) { return goals[std::size_t(key) - 1]; };
  auto board = column({.gap = 6, .across = Align::Start}, {});
  auto columnTiles = row({.gap = 6}, {});
  for (int line = 1; line <= boardSide; ++line) {
    auto cells = row({.gap = 6}, {});
    for (auto key : tasksOfLine(line)) cells->add(taskCell(context, goal(key)));
    cells->add(lineTile(goal(boardTasks + line), lineSide));
    board->add(cells);
    columnTiles->add(lineTile(goal(boardTasks + boardSide + line), taskWidth));
  }
  // Added after all the rows, so the column rewards end up below them.
  board->add(columnTiles);
  return row({board});
}

const ViewRow board(YYHD_TASK_BOARD, {.parts = {{"board", taskBoard}}});

// The snow wolf.

NodeRef wolfStage(const Context& context) {
  const auto& state = context.state;
  auto wolf = make<Sprite>(festive::heroPicture(recipeOf(state), 230));
  // The second step returns to the starting scale of 1, so the repetition runs on without a jump.
  wolf->run(forever(sequence({scaleTo(1.2, 1.06f), scaleTo(1.2, 1)})));
  auto score = column({.gap = 2}, {make<Label>(getLang("act12059_beaten"), look::outlinedText(20)),
                                   make<Label>(amountText(state.param(1)), look::titleText(44))});
  return stack({make<Sprite>(festive::stageGround(recipeOf(state), {context.width - 28, 280})),
                row({.gap = 60}, {wolf, score})});
}

const ViewRow snowWolf(YYHD_SNOW_WOLF, {.parts = {{"stage", wolfStage}}});

// Plunder and kill points.

NodeRef pointTrack(const Context& context, std::int32_t track) {
  const auto boxes = trackBoxes(context.state, track);
  ChestTrack chests{.value = context.state.value(track)};
  // Marks are pushed in the order of the boxes, which lets show() find a box by the number of its
  // chest.
  for (const Goal& box : boxes) chests.marks.push_back({box.need, box.status == ActClaimed});
  // Chest numbers start at one, so chest 3 is boxes[2]. The boxes are captured by value, as the
  // press comes after this function has returned.
  const auto show = [boxes, track](int number) {
    const Goal& box = boxes[std::size_t(number) - 1];
    open(ActGetRewardMod{YYHD_POINT_TRACKS, number, getLang("siege_24"), box.reward, track,
                         box.status});
  };
  // The title's key is computed: track 1 gives activity_2029 and track 2 gives activity_2030.
  auto title =
      column({.gap = 4, .across = Align::Start},
             {make<Label>(getLang("activity_" + std::to_string(2028 + track)), look::titleText(26)),
              make<Label>(getLang("activity_1935", chests.value), look::bodyText(22, COLOR_5)),
              make<Label>(getLang(track == 1 ? "act12195_plunder" : "act12195_kills"),
                          look::quietText())});
  // Anything but track 1 gets the look and text of kills; pointTracks passes only 1 and 2.
  const festive::Recipe hero{.palette = track == 1 ? "gold" : "crimson",
                             .hero = track == 1 ? "swap-bag" : "crossed-sabres"};
  auto picture = make<Sprite>(festive::heroPicture(hero, roomy(160, 210)));
  return framed(
      {row({.gap = 16}, {picture, grow(title)}),
       row({.padding = {0, roomy(8, 20)}}, {chestTrack(chests, show, {context.width - 80})})});
}

NodeRef pointTracks(const Context& context) {
  const auto toMap = [] {
    the<WorldManager>().gotoSelfPos();
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  };
  auto way = wideButton("activity_2032", toMap);
  blockAfterPlay(*way, context.state.id());
  return below({pointTrack(context, 1), pointTrack(context, 2), row({.padding = 10}, {way})});
}

const ViewRow tracks(YYHD_POINT_TRACKS, {.parts = {{"tracks", pointTracks}}});

// The activeness of returning players.

NodeRef activenessRow(const Goal& task) {
  // Done is judged by the progress, not by the goal's status.
  const bool isDone = task.value >= task.need;
  // A task without a row in the config still gets its line, with an empty icon name.
  const auto* row = config<Act_RenWuCfg>().find(task.key);
  const NodeRef done =
      column({.gap = 2, .width = 116},
             {festive::tick(20), make<Label>(getLang("common_10095"), look::quietText())});
  const auto progress = progressText(task.value, task.need);
  const auto way = task.go ? wayButton(task.go) : nullptr;
  // A task without a way has no button, and its right side stays empty until it is done and shows
  // the tick.
  if (way) blockAfterPlay(*way, YYHD_BACK_ACTIVENESS);
  return infoRow(
      {.left = look::item(isDone ? 2 : 3, row ? row->icon : ""),
       .title = getLang(task.title, amountText(task.need)),
       .text = getLang("activity_1538", task.tagValue),
       .under = look::bar({.height = 20}, double(task.value), double(task.need), progress),
       .right = isDone ? done : NodeRef(way)});
}

NodeRef activenessRows(const Context& context) {
  // The heading is there from the start, so it also shows when there are no tasks.
  Nodes rows{look::sectionHead(getLang("activity_1537"))};
  for (const Goal& task : activenessTasks(context.state)) rows.push_back(activenessRow(task));
  return below(std::move(rows));
}

const ViewRow activeness(YYHD_BACK_ACTIVENESS, {.parts = {{"tasks", activenessRows}}});

}  // namespace
}  // namespace kite::activity
