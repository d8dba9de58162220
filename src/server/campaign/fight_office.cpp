/*
 * Takes a player through the tasks one at a time, in the order of their table, and pays out the
 * rewards of tasks and boxes. Progress is kept in one WarOffice record, from which the client's
 * list and icon count are worked out afresh. hastenForWarOffice notes that a troop has set out and
 * reportToWarOffice that the target was beaten. Claiming the reward then makes the next row the
 * current task, and a box opens once its own task's reward is claimed.
 */
#include "server/campaign/fight_office.h"

#include "kite/message/campaign/fight_office.h"
#include "kite/rule/common.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/rows.h"

namespace server {
namespace {

struct WarOffice {
  std::vector<std::int32_t> tasksTaken, boxesTaken;
  std::int32_t begun = 0,
               done = 0;  // the last task that a troop has set out for, and the last one won
};

// The order of the config rows decides what comes next. Null means that all of them are taken.
template <class Row>
const Row* firstNotTaken(const std::vector<std::int32_t>& taken) {
  for (const auto& row : config<Row>())
    if (!contains(taken, row.id)) return &row;
  return nullptr;
}

// A task stays active once a troop has set out for it, whatever that troop loses.
const FightOfficeCfg* activeTask(const Player& p) {
  const auto& office = p.read<WarOffice>();
  const auto* task = firstNotTaken<FightOfficeCfg>(office.tasksTaken);
  if (!task || office.begun == task->id || office.done == task->id) return task;
  // A copy, so that the [] below can't change the stored stock.
  auto stock = p.read<Armory>().stock;
  const auto isOwned = [&](const ItemCount& units) { return stock[units.id] >= units.count; };
  return std::ranges::all_of(task->condition, isOwned) ? task : nullptr;
}

OfficeInfoRsp infoFor(const Player& p) {
  const auto& office = p.read<WarOffice>();
  OfficeInfoRsp info;
  for (const auto id : office.tasksTaken) info.taskList.push_back({id, OfficeTaskTaken});
  if (const auto* task = activeTask(p))
    info.taskList.push_back(
        {task->id, office.done == task->id ? OfficeTaskDone : OfficeTaskActive});
  for (const auto id : office.boxesTaken) info.boxList.push_back({id, OfficeBoxTaken});
  // Only the first box not yet taken is listed. It is ready when its task's reward has been
  // claimed, not as soon as that task is won.
  if (const auto* box = firstNotTaken<FOBaoXiangCfg>(office.boxesTaken))
    info.boxList.push_back(
        {box->id, contains(office.tasksTaken, box->task) ? OfficeBoxReady : OfficeBoxLocked});
  return info;
}

OfficeIconRsp iconFor(const Player& p) {
  const auto info = infoFor(p);
  return {std::int32_t(std::ranges::count(info.taskList, OfficeTaskDone, &KeyInt32::value) +
                       std::ranges::count(info.boxList, OfficeBoxReady, &KeyInt32::value))};
}

const Feature warOffice([] {
  afterwards<WarOffice>([](Player& p, const WarOffice&) {
    p.push(infoFor(p));
    p.push(iconFor(p));
  });
  answer<OfficeInfoReq>([](Player& p, auto&) { return infoFor(p); });
  answer<OfficeIconReq>([](Player& p, auto&) { return iconFor(p); });
  answer<OfficeTakeTaskRewardReq>([](Player& p, auto& m) {
    const auto& task = requiredRow<FightOfficeCfg>(m.id);
    // `done` keeps its value after the claim, so a repeated request passes this check and it is
    // left to claimOnce to stop it.
    if (p.read<WarOffice>().done != m.id) refuse(Code::Impossible);
    claimOnce(p.get<WarOffice>().tasksTaken, m.id);
    giveAll(p, task.reward);
    return OfficeTakeTaskRewardRsp{m.id};
  });
  answer<OfficeTakeBoxRewardReq>([](Player& p, auto& m) {
    auto& office = p.get<WarOffice>();
    const auto* box = firstNotTaken<FOBaoXiangCfg>(office.boxesTaken);
    if (!box || box->id != m.boxId || !contains(office.tasksTaken, box->task))
      refuse(Code::Impossible);
    office.boxesTaken.push_back(box->id);
    giveAll(p, box->reward);
    return OfficeTakeBoxRewardRsp{m.boxId};
  });
});

}  // namespace

void hastenForWarOffice(Player& p, MarchingTroop& march, FightOfficeCfg::Type type) {
  const auto* task = isStandIn(p) ? nullptr : activeTask(p);
  // A higher level than the task's will do, as in reportToWarOffice. Until `begun` is set below,
  // activeTask still depends on the stock at the time of this call.
  if (!task || task->zhangjie_id != type || march.targetLv < task->dengji ||
      p.read<WarOffice>().done == task->id)
    return;
  p.get<WarOffice>().begun = task->id;
  // Only the exact level is hastened. For a task of level 5, a march on level 7 sets `begun` but
  // keeps its travel time, and one on level 4 has already returned above.
  if (march.targetLv != task->dengji) return;
  auto pace = paceOf(p.state(), march);
  pace.warOfficeFactor = commonCfg("fogo");
  march.travel = std::max(1.0, marchTime(pace));
}

void reportToWarOffice(Player& p, FightOfficeCfg::Type type, std::int32_t level) {
  const auto* task = isStandIn(p) ? nullptr : activeTask(p);
  if (task && task->zhangjie_id == type && level >= task->dengji)
    p.get<WarOffice>().done = task->id;
}

}  // namespace server
