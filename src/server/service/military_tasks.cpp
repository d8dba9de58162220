/*
 * Deals a player random military tasks for the day and counts the rewarded ones towards the chests
 * of the week. The tasks are drawn when the list is first asked for on a day. Only their ids and
 * claims are stored; militaryTasks works out their progress afresh whenever it is called. Rewards
 * pass through reward, whether the player claims them, the assistant does or the day ends, and it
 * raises the weekly count that claimChest compares with.
 */
#include "kite/message/service/military_task.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/task.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/claims.h"
#include "server/dice.h"
#include "server/open_days.h"
#include "server/service/assistant.h"
#include "server/service/merit.h"
#include "server/service/task_progress.h"
#include "server/service/unclaimed.h"

// Five military tasks a day, and chests for those of a week.
namespace server {
namespace {

struct MilitaryDay {
  std::int32_t day = 0;
  std::int32_t draws = 0;  // 0: the day's tasks are not dealt yet
  std::vector<std::int32_t> tasks = {}, claimed = {};
};
struct MilitaryWeek {
  std::int32_t week = 0;
  std::int32_t count = 0;
  std::vector<std::int32_t> chests = {};
};

// A new week starts with no tasks counted and no chests opened, so count and chests must be
// reached through here.
MilitaryWeek& thisWeek(Player& p) {
  auto& week = p.get<MilitaryWeek>();
  if (week.week != weekOf(p.world)) week = {.week = weekOf(p.world)};
  return week;
}

void drawTasks(Player& p) {
  std::vector<std::int32_t> offered;
  for (const auto& task : config<RenWuCfg>()) {
    if (task.task_type != TaskType::Military || task.zhujue_lv > levelOf(p.role)) continue;
    // Leaves out tasks for which the player has nothing left to do.
    if (hasWorkLeft(p, task)) offered.push_back(task.id);
  }
  auto& held = ofToday<MilitaryDay>(p);
  // The seed differs by player, day and draw: player 7 on day 3 gets 3007 for the first one.
  // Raising draws also marks the day as dealt.
  Dice dice(std::uint64_t(p.id + held.day * 1000LL + held.draws++));
  while (std::ssize(held.tasks) < militaryTasksADay && !offered.empty()) {
    const auto pick = offered.begin() + dice.between(0, std::ssize(offered) - 1);
    held.tasks.push_back(*pick);
    // A picked task leaves the offer, so none is dealt twice. If too few are on offer, the day has
    // fewer tasks.
    offered.erase(pick);
  }
}

TaskRecords militaryTasks(Player& p) {
  const auto held = readToday<MilitaryDay>(p);
  TaskRecords tasks;
  for (const auto id : held.tasks) {
    const auto* row = config<RenWuCfg>().find(id);
    // A task whose row is no longer in the table is left out of the list.
    if (!row) continue;
    tasks.push_back(progressOf(p, *row, today(p.world)));
    if (contains(held.claimed, id)) tasks.back().state = TaskRecord::claimed;
  }
  return tasks;
}

DailyMTaskListRsp wholeList(Player& p) {
  // Asks for the number of draws rather than for tasks, so a draw that found nothing to offer
  // isn't repeated.
  if (readToday<MilitaryDay>(p).draws == 0) drawTasks(p);
  DailyMTaskListRsp list{tellWhole(p, TaskList::Military, militaryTasks(p)), thisWeek(p).count, {}};
  for (const auto chest : thisWeek(p).chests) list.weekStatusList.push_back({chest, 1});
  return list;
}

// Checks that the task was dealt today, but not that it is finished. Callers must have seen it as
// claimable.
DailyMTaskRewardRsp reward(Player& p, std::int32_t id) {
  auto& held = ofToday<MilitaryDay>(p);
  if (!contains(held.tasks, id)) refuse(Code::TaskNotDone);
  claimOnce(held.claimed, id);
  giveAll(p, taskConfig(id).award);
  gainMerit(p, commonCfg("military_task_merit"));
  did(p, Deed::TaskDone, 1, TaskType::Military);
  return {id, ++thisWeek(p).count};
}

DailyMTaskRewardRsp claim(Player& p, std::int32_t id) {
  if (progressOf(p, taskConfig(id), today(p.world)).state != TaskRecord::claimable)
    refuse(Code::TaskNotDone);
  return reward(p, id);
}

WeekMTaskRewardRsp claimChest(Player& p, std::int32_t id) {
  const auto* chest = config<weekjiangliCfg>().find(id);
  // The chest opens at its number of rewarded tasks: one that asks for 10 is refused at 9. The
  // count isn't used up, so it serves the later chests too.
  if (!chest || thisWeek(p).count < chest->week) refuse(Code::RewardNotReached);
  claimOnce(thisWeek(p).chests, chest->id);
  giveAll(p, weekReward(*chest, levelOf(p.role), openDays(p.world)));
  return {{chest->id, 1}};
}

const Feature military([] {
  answer<DailyMTaskListReq>([](Player& p, auto&) { return wholeList(p); });
  keepsTold(TaskList::Military, militaryTasks, [](Player& p, auto changes) {
    p.push(DailyMTaskNotify{DailyMTaskNotify::progress, changes});
  });
  answer<DailyMTaskRewardReq>([](Player& p, auto& m) { return claim(p, m.taskId); });
  answer<WeekMTaskRewardReq>([](Player& p, auto& m) { return claimChest(p, m.xuhao); });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    // Loops over a list of its own, so reward can change the day's claims meanwhile.
    for (const auto& task : militaryTasks(p))
      if (task.state == TaskRecord::claimable) reward(p, task.id);
  });
  lastsUntil(Lasting::Week, [](Player& p, auto) {
    for (const auto& chest : config<weekjiangliCfg>()) wasGranted([&] { claimChest(p, chest.id); });
  });
  // Pushes the answers a player would get for claiming by hand, so the client learns of the
  // rewards.
  doesChore(Chore::MilitaryTasks, [](Player& p) {
    for (const auto& task : militaryTasks(p))
      if (task.state == TaskRecord::claimable) p.push(reward(p, task.id));
  });
});

}  // namespace
}  // namespace server
