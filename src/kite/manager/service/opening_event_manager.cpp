/*
 * Runs the opening event: goals grouped by day, a final reward, and an icon on the main screen
 * while days remain. The server's answer is split in two, with the tasks in a keyed list that
 * later messages change and the rest in info. The getters join these tasks with the config rows
 * when called. Claim answers update the session in place, so that counts are right without asking
 * the server again.
 */
#include "kite/manager/service/opening_event_manager.h"

#include "kite/event/service/mall.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/rule/service/task.h"

namespace kite {

void OpeningEventManager::registerAll() {
  // info keeps the answer without its tasks, so that there is one copy of each task to update. It
  // must be set before showIcon, which reads it unchecked.
  on<OpenSrvJinBiInfoRsp>(replace(_session->tasks, &OpenSrvJinBiInfoRsp::taskList),
                          [this](auto& answer) {
                            (_session->info = answer)->taskList.clear();
                            showIcon();
                          });
  on<OpenSrvTaskNotify>(apply(_session->tasks, &OpenSrvTaskNotify::taskList));
  on<OpenSrvReceiveRewardRsp>(received(),
                              patch(_session->tasks, &OpenSrvReceiveRewardRsp::taskId,
                                    [](auto& task, auto&) { task.state = OpeningState::Claimed; }),
                              [this] {
                                // The goal leaves the claimable ones and joins the completed ones,
                                // so getFinishedGoals stays the same: 3 + 2 before the claim, 4 +
                                // 1 after it.
                                if (_session->info) ++_session->info->completedAmount;
                              });
  on<OpenSrvFinalRewardRsp>(received(), [this] {
    if (!_session->info) return;
    _session->info->finalRewardState = 1;
    // With no days left, showIcon takes the icon away.
    _session->info->days = 0;  // the event is over
    showIcon();
  });
  askAt(When::Entry, OpenSrvJinBiInfoReq{});
  askAt(When::Midnight, OpenSrvJinBiInfoReq{});
}

void OpeningEventManager::showIcon() {
  auto& icons = the<MainIconsManager>();
  if (_session->info->days <= 0) return icons.cleanIcon(typeName<SendGoldMod>());
  // The badge is a function and not a number, so it can follow later claims without adding the
  // icon again.
  icons.addIcon({.name = "opening_icon",
                 .icon = "gold-stack",
                 .place = MainPlace::Side,
                 .order = 34,
                 .badge = [this] { return getSendGoldNum(); },
                 .moduleName = std::string(typeName<SendGoldMod>())});
}

int OpeningEventManager::getClaimableGoals() const {
  return int(
      std::ranges::count(_session->tasks.rows(), OpeningState::Claimable, &TaskRecord::state));
}

int OpeningEventManager::getFinishedGoals() const {
  return (_session->info ? _session->info->completedAmount : 0) + getClaimableGoals();
}

Claim OpeningEventManager::getFinalClaim() const {
  const auto& info = _session->info;
  if (!info) return Claim::Unmet;
  // A reward already taken is Done, whatever the counts say.
  if (info->finalRewardState != 0) return Claim::Done;
  const auto* lowest = nextTier<ZZjiangliCfg>(0);
  const bool isEnough = lowest && getFinishedGoals() >= lowest->id;
  // Enough goals alone do not make it Ready; the remaining seconds that were sent must also be 0
  // or less. The id of the tier row is the number of goals it asks for.
  return isEnough && info->finalRewardSecs.sent <= 0 ? Claim::Ready : Claim::Unmet;
}

int OpeningEventManager::getSendGoldNum() const {
  // The final reward adds one when it is Ready: with two claimable goals the result is 3.
  return (getFinalClaim() == Claim::Ready) + getClaimableGoals();
}

int OpeningEventManager::getClaimableOfDay(std::int32_t day) {
  return int(std::ranges::count_if(_byDay[day], [this](const KfsjbCfg* row) {
    // A goal whose task is not in the session counts as not claimable.
    const auto* task = _session->tasks.find(row->renwu);
    return task && task->state == OpeningState::Claimable;
  }));
}

std::vector<OpeningEventManager::Goal> OpeningEventManager::getKFInfoBydayAndIdx(std::int32_t day,
                                                                                 std::int32_t tab) {
  std::vector<Goal> goals;
  for (const auto* row : _byDay[day]) {
    const auto* task = _session->tasks.find(row->renwu);
    // A goal without a task in the session is still shown, with a fresh record that holds only its
    // id.
    if (row->biaoqian == tab) goals.push_back({*row, task ? *task : TaskRecord{row->renwu}});
  }
  // Claimable goals get (false, false), open ones (true, false) and claimed ones (true, true),
  // which sort in that order. The stable sort keeps the config's order within each group.
  std::ranges::stable_sort(goals, {}, [](const Goal& goal) {
    return std::pair(goal.task.state != OpeningState::Claimable,
                     goal.task.state == OpeningState::Claimed);
  });
  return goals;
}

std::int32_t OpeningEventManager::getKFCountByday(std::int32_t day) {
  std::int32_t tabs = 0;
  // Takes the highest tab number among the day's rows, not the number of rows. A day without rows
  // gives 0.
  for (const auto* row : _byDay[day]) tabs = std::max(tabs, row->biaoqian);
  return tabs;
}

std::int32_t OpeningEventManager::getLastDay() {
  // All rows of a group share their day, so the first one of the last group will do. The check for
  // no groups must come first, as there would be no last one.
  return _byDay.groups().empty() ? 0 : _byDay.groups().rbegin()->second.front()->day;
}

const ManagerRow<OpeningEventManager> openingEventManagerRow;

}  // namespace kite
