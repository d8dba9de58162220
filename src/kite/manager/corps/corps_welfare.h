#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/benefits.h"

namespace kite {

// The daily welfare and wage, the members' honor, and the spoils that the chief hands out.
class CorpsWelfare final : public CorpsArea {
 public:
  // None before the first answer.
  const CorpsWelfareInfoRsp* getWelfareData() const;
  std::vector<KeyInt64> getWelfareRewardInfo() const;     // those of which some are left
  std::vector<CorpsWarGift> getKuaFuWarGiftList() const;  // likewise
  std::int32_t getHuoyueDuLv() const;
  bool getHasFuli() const { return _session->waits; }  // today's welfare can be claimed
  void setHasFuli(bool waits);
  // Whether cross-server gifts wait for the player to hand them out; it tells their tab too.
  bool checkTeamWarWelfare() const;

  bool hasHonorReward() const;  // this week's can be claimed
  const CorpsHonorInfoRsp& getHonorInfo() const { return _session->honor; }
  const std::vector<CorpsMember>& getHonorRankList() const { return _session->honorRanks; }

  void reqCorpselfareInfoReq() { request(CorpsWelfareInfoReq{}); }
  void reqCorpsWelfareReceiveReq(CorpsWelfareType type);
  void reqCorpsRewardAssignReq(const CorpsRewardAssignReq& share);
  void reqCorpsHonorInfoReq() { request(CorpsHonorInfoReq{}); }
  void reqCorpsMemberHonorRankReq() { request(CorpsMemberHonorRankReq{}); }

 private:
  struct Session {
    std::optional<CorpsWelfareInfoRsp> record;
    bool waits = false;
    CorpsHonorInfoRsp honor;
    std::vector<CorpsMember> honorRanks;
  };
  void registerArea() override;
  void left() override;
  void rspRewardAssign(CorpsRewardAssignRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
