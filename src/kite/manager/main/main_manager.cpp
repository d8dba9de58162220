/*
 * Collects what the main screen shows and what it reminds the player of. Answers and pushes from
 * the server keep the rewards and counts up to date, while other features hand in queues, a task
 * and a chat line, which are stored before MAIN_SCREEN_CHANGE tells the screen to read them.
 * Reports of absences line up and are shown one at a time: clearOlReportInfo drops the first and
 * asks for the window again.
 */
#include "kite/manager/main/main_manager.h"

#include "kite/config/main/notices.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/main/notices.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/build/centre_reward.h"

namespace kite {

using EventName::MAIN_SCREEN_CHANGE;

void MainManager::registerAll() {
  on<RewardReminderInfoRsp>([this](auto& answer) {
    _reminders->rewards.clear();
    for (const auto& [id, state] : answer.rewardInfoList) _reminders->rewards[id] = state;
    // The clearing above also dropped this reward, so it is put back from the role's data, with 0
    // for "can be had".
    if (the<RoleManager>().getCmdCenterRewardId() > 0)
      _reminders->rewards[GameDef::MOD_REWARDS_CENTER_ID] = 0;
  });
  on<RewardReminderDrawRsp>(erase(_reminders->rewards, &RewardReminderDrawRsp::id));
  on<RewardReminderDrawNotify>([this](auto& push) {
    // State 1 takes the reminder away; any other state replaces the one stored.
    if (push.state == 1) {
      _reminders->rewards.erase(push.id);
    } else {
      _reminders->rewards[push.id] = push.state;
    }
  });
  on<ModuleRewardsAddNotify>([this](auto& push) {
    // Each count replaces the old one: 3 followed by 1 leaves 1. Modules not in the push keep
    // theirs.
    for (const auto& [number, count] : push.infoList) _reminders->counts[number] = count;
  });
  on<OfflineStatDataRsp>([this](auto& away) { _absences.add(away); },
                         [this] { openOfflineReport(); });
  // The last visit may have ended before the player could read it.
  on<EventName::Modulable_Loaded>([this](auto& opened) {
    if (opened.moduleName == typeName<MainMod>()) openOfflineReport();
  });
  askAt(When::Entry, RewardReminderInfoReq{}, ModuleRewardsReq{}, OfflineStatDataReq{});
  askAt(When::Midnight, RewardReminderInfoReq{});
}

void MainManager::openOfflineReport() {
  openWhenFree(typeName<OffLineMod>(), [this] {
    // Asked inside the callback, so the list is judged when the window is about to open.
    if (!_absences.all().empty()) open(OffLineMod{});
  });
}

std::vector<std::array<std::int64_t, 6>> MainManager::getOLineResList() const {
  std::vector<std::array<std::int64_t, 6>> list;
  // The order must match the index in getOffLineHeight, which takes the sixth value as full loads.
  for (const auto& away : _absences.all())
    list.push_back({away.baoShi, away.tie, away.you, away.tong, away.gui, away.fullMinedNum});
  return list;
}

std::optional<OfflineStatDataRsp> MainManager::getOLReportInfo() const {
  const auto absences = _absences.all();
  // The emptiness test must come first, because front() needs an element.
  return absences.empty() || absences.front().enemys.empty() ? std::nullopt
                                                             : std::optional(absences.front());
}

void MainManager::clearOlReportInfo() {
  // With two absences waiting, the first call brings up the second report, and the next call opens
  // nothing.
  _absences.dropFirst();
  openOfflineReport();
}

std::int32_t MainManager::getModOpTips(std::int32_t moduleNumber) const {
  const auto found = _reminders->counts.find(moduleNumber);
  return found == _reminders->counts.end() ? 0 : found->second;
}

double MainManager::getOffLineHeight(int index) const {
  constexpr double step = 25, tallest = 200;
  constexpr int fullLoads = 6;
  const auto absences = getOLineResList();
  // Keeps the index below within the six values; 0 is also the height when no absence waits.
  if (absences.empty() || index < 1 || index > fullLoads) return 0;
  const auto count = absences.front()[std::size_t(index - 1)];
  // Full loads need no table: 3 of them give 75.
  if (index == fullLoads) return step * double(count);
  // The first range that holds the count sets the scale. With xuhao 1001 and a range of 0 to 99, a
  // count of 50 gives 25 * 1 * 50 / 100 = 12.5. Both ends belong to the range, hence the + 1,
  // which also keeps the divisor above 0 when low equals high.
  for (const auto& [id, area, xuhao] : config<LixianCfg>())
    if (count >= area.low && count <= area.high)
      return std::min(tallest,
                      step * (xuhao % 1000) * double(count) / double(area.high + 1 - area.low));
  // A positive count outside the ranges fills the bar.
  return count > 0 ? tallest : 0;
}

void MainManager::showQueues(int place, std::vector<MainQueue> queues) {
  // Replaces the queues of this place and leaves the other places alone.
  _shown->queues[place] = std::move(queues);
  dispatchEvent(MAIN_SCREEN_CHANGE{});
}

void MainManager::showTask(std::optional<MainTask> task) {
  _shown->task = std::move(task);
  dispatchEvent(MAIN_SCREEN_CHANGE{});
}

void MainManager::showChatLine(std::vector<engine::RichPiece> line, int unread) {
  _shown->chatUnread = unread;
  _shown->chatLine = std::move(line);
  dispatchEvent(MAIN_SCREEN_CHANGE{});
}

const ManagerRow<MainManager> mainManagerRow{Hears::Late};

}  // namespace kite
