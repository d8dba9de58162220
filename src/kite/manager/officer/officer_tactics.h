#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/officer/tactic.h"

namespace kite {

// The requests about tactics. Their state is part of each officer's record in the roster.
class OfficerTactics final : public BaseManager {
 public:
  explicit OfficerTactics(KeyedList<GeneralInfo>& roster) : _roster(roster) {}

  int getTacticCompleteNum() const;  // trained levels that wait to be claimed

  void reqGeneralTacticLearn(std::int32_t id, std::int32_t commanderId, std::int32_t index) {
    requestOnce<GeneralTacticLearnRsp>(GeneralTacticLearnReq{id, commanderId, index});
  }
  void reqGeneralTacticCancel(std::int32_t id, std::int32_t commanderId) {
    requestOnce<GeneralTacticCancelRsp>(GeneralTacticCancelReq{id, commanderId});
  }
  void reqGeneralTacticForget(std::int32_t id, std::int32_t commanderId) {
    requestOnce<GeneralTacticForgetRsp>(GeneralTacticForgetReq{id, commanderId});
  }
  void reqGeneralTacticComplete(std::int32_t id, std::int32_t commanderId) {
    requestOnce<GeneralTacticCompleteRsp>(GeneralTacticCompleteReq{id, commanderId});
  }

 private:
  void registerAll() override;
  void onTacticNotify(GeneralTacticNotify& push);

  KeyedList<GeneralInfo>& _roster;
};

}  // namespace kite
