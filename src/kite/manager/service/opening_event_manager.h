#pragma once
#include <optional>

#include "kite/config/service/vip.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/kit/parts/rewards.h"
#include "kite/message/service/vip.h"

namespace kite {

// The event of the server's first days: goals for each day, and gold for how many were reached.
class OpeningEventManager final : public BaseManager {
 public:
  struct Goal {
    KfsjbCfg row;
    TaskRecord task;  // its state is an OpeningState
  };

  // The event without its task list; none before the first answer.
  const std::optional<OpenSrvJinBiInfoRsp>& getSendGoldInfo() const { return _session->info; }
  int getSendGoldNum() const;    // what can be claimed
  int getFinishedGoals() const;  // claimed or not
  // The final reward claims the goals that wait, and ends the event.
  Claim getFinalClaim() const;
  int getClaimableOfDay(std::int32_t day);
  // Claimable goals first, claimed ones last.
  std::vector<Goal> getKFInfoBydayAndIdx(std::int32_t day, std::int32_t tab);
  std::int32_t getKFCountByday(std::int32_t day);  // its tabs
  std::int32_t getLastDay();

  void openSrvJinBiInfoReq() { request(OpenSrvJinBiInfoReq{}); }
  void openSrvReceiveRewardReq(std::int32_t taskId) {
    requestOnce<OpenSrvReceiveRewardRsp>(OpenSrvReceiveRewardReq{taskId}, taskId);
  }
  void reqFinalReward() { requestOnce<OpenSrvFinalRewardRsp>(OpenSrvFinalRewardReq{}); }

 private:
  struct Session {
    KeyedList<TaskRecord> tasks{{.key = &TaskRecord::id, .unknown = Unknown::Drop}};
    std::optional<OpenSrvJinBiInfoRsp> info;
  };
  void registerAll() override;
  void showIcon();
  int getClaimableGoals() const;

  PerLogin<Session> _session{this};
  TableIndex<KfsjbCfg> _byDay{{.group = &KfsjbCfg::day}};
};

}  // namespace kite
