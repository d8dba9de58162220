#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "kite/core/fields.h"
#include "kite/core/item_count.h"
#include "kite/game/base_manager.h"
#include "kite/game/unread.h"
#include "kite/message/main/main.h"
#include "kite/message/main/notices.h"
#include "look/theme.h"

namespace kite {

// A queue at the left edge of the main screen: buildings, research, production, marches.
struct MainQueue {
  std::string icon;
  Countdown leftTime = {};     // of what runs in it
  std::int64_t totalTime = 0;  // 0: it is free
  look::BarKind color = look::BarKind::Yellow;
  std::function<void()> tapped = {};
  std::string ready = {};  // in place of the time, when a tap ends the work
};

// What the player is to do next.
struct MainTask {
  std::string text;  // with color codes
  std::int64_t done = 0, total = 0;
  ItemCount reward = {};
  std::string button = {};
  std::function<void()> tapped = {};
};

// What the main screen reminds the player of: rewards that wait, and what other features show
// there.
class MainManager final : public BaseManager {
 public:
  // Each feature shows its queues under a place of its own, from the top down.
  void showQueues(int place, std::vector<MainQueue> queues);
  void showTask(std::optional<MainTask> task);
  void showChatLine(std::vector<engine::RichPiece> line, int unread = 0);  // the last thing said
  const std::map<int, std::vector<MainQueue>>& getQueues() const { return _shown->queues; }
  const std::optional<MainTask>& getTask() const { return _shown->task; }
  const std::vector<engine::RichPiece>& getChatLine() const { return _shown->chatLine; }
  int getChatUnread() const { return _shown->chatUnread; }

  // Rewards by reminder id, with their state; 0: the reward can be had.
  const std::map<std::int32_t, std::int32_t>& getRewardsObj() const { return _reminders->rewards; }
  void reqRewardReminderDrawReq(std::int32_t id) {
    requestOnce<RewardReminderDrawRsp>(RewardReminderDrawReq{id}, id);
  }
  // How much waits in the window of that number.
  std::int32_t getModOpTips(std::int32_t moduleNumber) const;

  // What was gained during each absence that the player hasn't read about yet, the first one first:
  // gems, iron, oil, copper, silicon, and full loads.
  std::vector<std::array<std::int64_t, 6>> getOLineResList() const;
  std::optional<OfflineStatDataRsp> getOLReportInfo() const;  // the first one, if it had attacks
  void clearOlReportInfo();                  // the player has read about the first one
  double getOffLineHeight(int index) const;  // of the bar for one of those six, counted from 1

 private:
  struct Shown {
    std::map<int, std::vector<MainQueue>> queues;
    std::optional<MainTask> task;
    std::vector<engine::RichPiece> chatLine;
    int chatUnread = 0;
  };
  struct Reminders {
    std::map<std::int32_t, std::int32_t> rewards, counts;
  };
  void registerAll() override;
  void openOfflineReport();

  Unread<OfflineStatDataRsp> _absences;
  PerLogin<Shown> _shown{this};
  PerLogin<Reminders> _reminders{this};
};

}  // namespace kite
