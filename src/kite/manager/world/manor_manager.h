#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/manor.h"

namespace kite {

// Keeps which corps holds which territory, and the player's scans and donations.
class ManorManager final : public BaseManager {
 public:
  // These answer nothing for a territory that nobody holds.
  const ManorInfo* getTeamInfoByManorPos(std::int32_t tower) const;
  const ManorInfo* getTeamInfoByManorId(std::int32_t id) const;
  const ManorInfo* getTeamInfoByPos(std::int32_t pos) const;  // of any tile in it
  bool isOurs(std::int32_t tower) const;                      // the player's corps holds it
  std::string getHolderName(std::int32_t tower) const;
  std::vector<ManorInfo> getMyManor() const;
  std::vector<std::int32_t> getMyTowerByColor(std::int32_t color) const;  // ids of territories
  static std::int64_t getOutputVal(std::int32_t id);
  const std::optional<ManorSelfInfoRsp>& getSelfInfo() const { return _session->self; }
  std::int32_t getDonateCount(std::int32_t type) const;
  std::int32_t getRewardNum() const { return _session->rewardState; }

  void reqManorInfo() { request(ManorInfoReq{}); }
  void reqManorScout(std::int32_t pos) { request(ManorScoutReq{pos}); }
  void reqManorScan(std::vector<std::int32_t> posList) {
    requestOnce<ManorScanRsp>(ManorScanReq{posList}, posList.empty() ? 0 : posList[0]);
  }
  void reqManorDonate(std::int32_t type) { requestOnce<ManorDonateRsp>(ManorDonateReq{type}); }
  void reqManorReward() { requestOnce<ManorRewardRsp>(ManorRewardReq{}); }
  void reqManorSelfInfo() { request(ManorSelfInfoReq{}); }
  void reqManorGiveUp(std::int32_t pos) { requestOnce<ManorInfoNotify>(ManorGiveUpReq{pos}); }

 private:
  struct Session {
    KeyedList<ManorInfo> holders{
        {.key = &ManorInfo::pos, .gone = [](auto& holder) { return holder.corpsId == 0; }}};
    std::optional<ManorSelfInfoRsp> self;
    std::int32_t rewardState = 0;
    bool hasAsked = false;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
