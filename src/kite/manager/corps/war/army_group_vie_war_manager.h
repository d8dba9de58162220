#pragma once
#include "kite/manager/corps/war/corps_war_model.h"

namespace kite {

struct Committed;

// The cross-server contest, in which every member sets three troops that share no units, officers,
// carriers, ammunition or tactics.
class ArmyGroupVieWarManager final : public CorpsWarModel {
 public:
  ArmyGroupVieWarManager() : CorpsWarModel(ContestWar) {}

  const ContestLandformCfg* getDiXing(int index) const;  // the ground of that troop
  const std::vector<std::int32_t>& getJoinSerList() const { return _field->servers; }
  Committed getCommitted(int index) const;           // what the other two troops hold
  int judgeStrateyUse(std::int32_t tacticId) const;  // the troop that follows it; 0: none
  int isTroopsSave() const;                          // the first empty troop; 0: none

  void reqSignUpInfo() override;
  void reqSignUp() override;
  void reqMemberSignUpInfo() override;
  void reqTroops() override;
  void reqTechInfo() override;
  void reqTechLearning(std::int32_t key) override;
  void reqReports(CorpsWarReportType type) override;
  void reqCorpsRank() override;
  void reqLastInfo() override;
  void reqGetReward() override;

 private:
  void registerArea() override;
  void reqSetting(const CorpsWarTroop& troop) override;

  struct Field {
    std::vector<std::int32_t> servers, landforms;
  };
  PerLogin<Field> _field{this};
};

}  // namespace kite
