/*
 * Lets the player buy back, for gems or gold, what was left undone yesterday. showMissed writes a
 * row for each kind with something missed, and missedOn gets the amount by taking the counted
 * deeds from the day's allowance. retrieve builds its offers from that state through retrievalsOf,
 * takes the payment, and gives either a reward or new attempts.
 */
#include "kite/rule/activity/special/retrieval.h"

#include "kite/message/world/troop_kind.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/task.h"
#include "server/activity/run.h"
#include "server/answer.h"
#include "server/campaign/chapter.h"
#include "server/login/online_time.h"
#include "server/world/pirates.h"

// Buying back what the player could have done yesterday and did not.
namespace server {
namespace {

using namespace GameDef;

// Chapters of one counter type share their daily attempts, so the battles of all of them are added
// up.
std::int64_t battlesOn(const Player& p, std::int32_t counterType, Days day) {
  std::int64_t battles = 0;
  for (const auto& chapter : config<ZhangJieCfg>())
    if (counterTypeOf(chapter.id) == counterType)
      battles += counted(p.state(), measure(Deed::BattleFought, chapter.id), day);
  return battles;
}

std::int64_t missedBattles(const Player& p, std::int32_t chapterId, Days day) {
  const auto type = counterTypeOf(chapterId);
  const auto* chapter = config<ZhangJieCfg>().find(chapterId);
  const auto* row = config<ZhanYiCishuCfg>().find(type);
  if (!chapter || !row || !isChapterOpen(p, *chapter)) return 0;
  // With 5 attempts, 2 extra and 4 battles, 3 are missed. The result is negative if more battles
  // were fought than that allowance; showMissed drops such rows.
  return row->cishu + extraAttempts(p.world, type, BonusDay::Yesterday) - battlesOn(p, type, day);
}

// Each comparison adds 0 or 1. missedOn passes the present level, so tasks opened by a level
// gained today count as missed too.
std::int64_t dailyTasksAt(std::int64_t level) {
  std::int64_t tasks = 0;
  for (const auto& task : config<RenWuCfg>())
    tasks += task.task_type == TaskType::Active && task.zhujue_lv <= level;
  return tasks;
}

std::int64_t missedOn(const Player& p, Cell row, Days day) {
  // A row that names a chapter is about battles; only the others are told apart by their key.
  if (const auto chapter = row["zhangjie"].id()) return missedBattles(p, chapter, day);
  const auto did = [&](DeedName deed, std::int32_t subject = 0) {
    return counted(p.state(), measure(deed, subject), day);
  };
  switch (row.key()) {
    case MissedEnergy:
      // What a whole day restores, less what was spent: at 360 seconds a point that is 86400 / 360
      // = 240.
      return std::int64_t(secondsOfDay) / energySeconds() - did(Deed::Spent, ITEM_ENERGY);
    case MissedPirates:
      if (levelOf(p.role) < commonCfg("haidao_level")) return 0;
      return pirateAttacksADay(p, BonusDay::Yesterday) - did(Deed::Marched, TROOP_PIRATE);
    case MissedDailyTasks:
      return dailyTasksAt(levelOf(p.role)) - did(Deed::TaskDone, TaskType::Active);
    case MissedTasks:
      return militaryTasksADay - did(Deed::TaskDone, TaskType::Military);
  }
  return 0;
}

void showMissed(Run& run) {
  const auto yesterday = dayOf(run.p.world) - 1;
  // Whoever came for the first time today had no yesterday to make up for.
  if (firstLoginDay(run.p) > yesterday) return;
  for (Cell missed : run.state.table().entries()) {
    const auto amount = missedOn(run.p, missed, {yesterday, yesterday});
    if (amount <= 0) continue;
    const auto kind = std::int32_t(missed.key());
    auto& row = run.state.put(kind);
    row.value = amount;
    row.status = run.takenToday(kind) > 0 ? ActClaimed : ActUnmet;
  }
}

bool retrieve(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  enum Payment : std::int32_t { Gems, Gold };
  const auto all = retrievalsOf(run.state, levelOf(run.p.role));
  const auto one = std::ranges::find(all, request.index, &Retrieval::kind);
  if (one == all.end()) refuse(Code::ActivityGoalUnmet);
  if (one->isDone) refuse(Code::ActivityClaimed);
  // Any type other than Gold is paid in gems.
  const bool isGold = request.type == Gold;
  // Paid before anything is marked or given, so a payment refused here leaves the offer open.
  run.take({{isGold ? ITEM_GOLD : ITEM_GEM, isGold ? one->gold : one->gems}});
  run.markTaken(one->kind);
  // Without attempts the offer is an item reward; otherwise the attempts go to the counter that
  // the chapter shares with its type.
  if (one->attempts == 0) {
    run.give({one->reward});
  } else {
    addAttempts(run.p, counterTypeOf(one->chapter), one->attempts);
  }
  return true;
}

const RulesRow retrieval(YYHD_ACT_12135_ID, {.prepare = showMissed, .claim = retrieve});

}  // namespace
}  // namespace server
