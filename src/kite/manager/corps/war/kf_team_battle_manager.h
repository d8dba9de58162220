#pragma once
#include "kite/manager/corps/war/corps_war_model.h"

namespace kite {

// The war between the corps of several servers.
class KfTeamBattleManager final : public CorpsWarModel {
 public:
  KfTeamBattleManager() : CorpsWarModel(CrossServerWar) {}

  // Whether the server is old enough for the war. Tips say why the war can't be joined now.
  bool checkKfTeamBattleOpenDay() const;

  void reqSignUpInfo() override;
  void reqSignUp() override;
  void reqMemberSignUpInfo() override;
  void reqTroops() override;
  void reqTechInfo() override;
  void reqTechLearning(std::int32_t key) override;
  void reqReports(CorpsWarReportType type) override;
  void reqCorpsRank() override;
  void reqMemberRank() override;
  void reqLastInfo() override;
  void reqGetReward() override;
  void reqEnter() override;
  void reqLeave() override;

 private:
  void registerArea() override;
  void reqSetting(const CorpsWarTroop& troop) override;
};

}  // namespace kite
