#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/officer/camp.h"

namespace kite {

// The state of the training camp, and the timer of the fight that is running in it.
class TrainingCamp final : public BaseManager {
 public:
  const HunterInfoRsp& getSmallGameInfo() const { return _session->info; }
  std::int64_t getItemCount() const { return _session->itemCount; }  // waiting to be collected

  // The player and the assistant attack until the target falls or the time is up.
  struct Fight {
    std::int32_t monsterId;
    std::int32_t seconds;
    std::int64_t damagePerSecond;
    std::optional<double> startedAt = {};  // set when the server has agreed
    bool isOver = false;                   // the outcome has been sent
  };
  const std::optional<Fight>& getFight() const { return _session->fight; }
  void startFight();

  void reqInfo() {
    request(HunterInfoReq{});
    request(HunterItemReq{});
  }
  void reqChallenge() { requestOnce<HunterChallengeRsp>(HunterChallengeReq{}); }
  void reqSkillUp(std::int32_t id) { requestOnce<HunterSkillUpRsp>(HunterSkillUpReq{id}); }
  void reqTalentAct(std::int32_t id) { requestOnce<HunterTalentActRsp>(HunterTalentActReq{id}); }

 private:
  struct Session {
    HunterInfoRsp info;
    std::int64_t itemCount = 0;
    std::optional<Fight> fight;
  };
  void registerAll() override;
  void rspAsstAttack();
  void rspKillMonster(HunterKillMonsterRsp& answer);
  void finishFight();
  void endFight();

  PerLogin<Session> _session{this};
};

}  // namespace kite
