/*
 * Declares the local war's version of the shared war model, with one troop and a withdrawal from
 * sign-up.
 */
#pragma once
#include "kite/manager/corps/war/corps_war_model.h"

namespace kite {

// The daily war between the corps of the player's server. Its rewards come by mail.
class TeamBattleManager final : public CorpsWarModel {
 public:
  TeamBattleManager() : CorpsWarModel(LocalWar) {}

  // These four replace base versions that read the pushed stage, which this war doesn't keep.
  bool isRunning() const override;
  bool isSignUpOver() const override;
  bool hasBattleBegun() const override;
  std::optional<Deadline> nextDeadline() const override;

  // Once the server confirms, the held troops are emptied as well.
  void reqSignUpCancel();
  void reqSignUpInfo() override;
  void reqSignUp() override;
  void reqMemberSignUpInfo() override;
  void reqTroops() override;
  void reqTechInfo() override;
  void reqTechLearning(std::int32_t key) override;
  void reqReports(CorpsWarReportType type) override;
  void reqCorpsRank() override;
  void reqMemberRank() override;
  void reqEnter() override;
  void reqLeave() override;

 private:
  void registerArea() override;
  void reqSetting(const CorpsWarTroop& troop) override;
};

}  // namespace kite
