#pragma once
#include <optional>

#include "kite/config/service/helper.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/service/assistant.h"
#include "kite/rule/chests.h"

namespace kite {

// The assistant: knows what to do when something is short, follows the pace of the player's
// development, and does chores.
class HelperManager final : public BaseManager {
 public:
  const TableIndex<newxiaozhushouCfg>::Rows& getAdvice(std::int32_t topic) {
    return _advice[topic];
  }
  const TableIndex<JieMianTiaoZhuanCfg>::Rows& getShortcuts(std::int32_t style) {
    return _shortcuts[style];
  }

  double getCurDevelopProgress() const;  // goes on between the server's reports
  double getDevelopSpeed() const { return _session->pace; }
  int getDevelopState() const;  // 1 to 6; 0: not known yet
  std::int32_t getDevelopRewardId() const { return _session->lastMilestone; }
  ChestTrack getMilestones() const;
  int getDevelopRewardCount() const { return _session->waitingMilestones; }
  void reqDevelopInfo() { request(ActivityInfoReq{}); }
  void reqDevelopReward(std::int32_t milestone) {
    requestOnce<ActivityRewardRsp>(ActivityRewardReq{milestone}, milestone);
  }

  void reqOneKeyAutoDoReq(std::vector<std::int32_t> chores) {
    requestOnce<OneKeyAutoDoRsp>(OneKeyAutoDoReq{std::move(chores)});
  }

  // Tips that the player does not want to see again. The device keeps them for each role.
  static bool getNoTipByType(std::int32_t tipType);
  static void saveNoTipByType(std::int32_t tipType);

 private:
  struct Session {
    double pace = 0, progress = 0, stamp = 0;
    int waitingMilestones = 0;
    std::int32_t lastMilestone = 0;
  };
  void registerAll() override;
  void registerDevelopment();
  void onPace(double pace, double progress);
  void checkDevelopReward();

  PerLogin<Session> _session{this};
  TableIndex<newxiaozhushouCfg> _advice{{.group = &newxiaozhushouCfg::type}};
  TableIndex<JieMianTiaoZhuanCfg> _shortcuts{{.group = &JieMianTiaoZhuanCfg::style}};
};

}  // namespace kite
