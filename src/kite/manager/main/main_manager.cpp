#include "kite/manager/main/main_manager.h"

#include "kite/event/main/main.h"

namespace kite {

using EventName::MAIN_SCREEN_CHANGE;

void MainManager::registerAll() {
  on<RewardReminderInfoRsp>([this](auto& answer) {
    _reminders->rewards.clear();
    for (const auto& [id, state] : answer.rewardInfoList) _reminders->rewards[id] = state;
  });
  on<RewardReminderDrawRsp>(erase(_reminders->rewards, &RewardReminderDrawRsp::id));
  on<RewardReminderDrawNotify>([this](auto& push) {
    if (push.state == 1) {
      _reminders->rewards.erase(push.id);
    } else {
      _reminders->rewards[push.id] = push.state;
    }
  });
  on<ModuleRewardsAddNotify>([this](auto& push) {
    for (const auto& [number, count] : push.infoList) _reminders->counts[number] = count;
  });
  askAt(When::Entry, RewardReminderInfoReq{}, ModuleRewardsReq{});
  askAt(When::Midnight, RewardReminderInfoReq{});
}

std::int32_t MainManager::getModOpTips(std::int32_t moduleNumber) const {
  const auto found = _reminders->counts.find(moduleNumber);
  return found == _reminders->counts.end() ? 0 : found->second;
}

void MainManager::showQueues(int place, std::vector<MainQueue> queues) {
  _shown->queues[place] = std::move(queues);
  dispatchEvent(MAIN_SCREEN_CHANGE{});
}

void MainManager::showTask(std::optional<MainTask> task) {
  _shown->task = std::move(task);
  dispatchEvent(MAIN_SCREEN_CHANGE{});
}

void MainManager::showChatLine(std::string line, int unread) {
  _shown->chatUnread = unread;
  _shown->chatLine = std::move(line);
  dispatchEvent(MAIN_SCREEN_CHANGE{});
}

const ManagerRow<MainManager> mainManagerRow{Hears::Late};

}  // namespace kite
