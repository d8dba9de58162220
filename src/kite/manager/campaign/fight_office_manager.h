#pragma once

#include "kite/config/campaign/fight_office.h"
#include "kite/game/base_manager.h"
#include "kite/message/campaign/fight_office.h"

namespace kite {

// The war office: where the player stands in its chain of tasks and in its chain of boxes.
class FightOfficeManager final : public BaseManager {
 public:
  std::int32_t getCurFightId() const { return _session->taskId; }
  std::int32_t getCurBoxId() const { return _session->boxId; }
  std::int32_t getCurTaskType() const { return _session->type; }
  // 0 without a record.
  std::int32_t getTaskState(std::int32_t id) const;
  std::int32_t getBoxState(std::int32_t id) const;
  static std::vector<FightOfficeCfg> getFightOfficeCfgByType(std::int32_t type);
  static std::vector<FOBaoXiangCfg> getFigtOfficeBoxCfgByType(std::int32_t type);
  bool isFinishAll(std::int32_t type) const;
  // Activates a task whose turn has come once the player owns its units.
  bool isActivityByFightOfficeId(std::int32_t id);
  // Whether a march on a target of this type of task and this level is the present task's.
  bool isFightOfficeTime(std::int32_t type, std::int32_t level);
  int getWaitingRewards() const { return _session->waiting; }

  void reqOfficeInfoReq() { request(OfficeInfoReq{}); }
  void reqOfficeIconReq() { request(OfficeIconReq{}); }
  void reqOfficeTakeTaskRewardReq(std::int32_t id) {
    requestOnce<OfficeTakeTaskRewardRsp>(OfficeTakeTaskRewardReq{id});
  }
  void reqOfficeTakeBoxRewardReq(std::int32_t boxId) {
    requestOnce<OfficeTakeBoxRewardRsp>(OfficeTakeBoxRewardReq{boxId});
  }

 private:
  struct Session {
    KeyedList<KeyInt32> tasks{{.key = &KeyInt32::key}}, boxes{{.key = &KeyInt32::key}};
    std::int32_t taskId = 0, boxId = 0, type = FightOfficeCfg::Pirates;
    int waiting = 0;
  };
  void registerAll() override;
  void onInfo(OfficeInfoRsp& info);
  void standOnTask(std::int32_t id);  // or on the next one, if its reward is taken
  void standOnBox(std::int32_t id);
  void deriveType();
  void afterClaim();

  PerLogin<Session> _session{this};
};

}  // namespace kite
