#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/drill.h"
#include "kite/rule/corps/drill.h"

namespace kite {

// The corps drill as the server last told it. It opens the drill's pop-ups when their messages
// come.
class TeamYanxiManager final : public CorpsArea {
 public:
  const std::optional<CorpsBossInfoRsp>& getTeamBossInfo() const { return _drill->info; }
  const std::optional<CorpsBossActInfoRsp>& getActBossInfo() const { return _drill->activity; }
  std::int32_t getYanxiNengLiang() const { return _drill->energy; }
  std::int32_t getOneBossLvById(std::int32_t id) const { return drillLevelOf(_drill->levels, id); }
  bool isBossActivity(const JunTuanYanXiCfg& boss) const;  // it is unlocked
  // Whether a locked boss is the next one, and so tells what unlocks it.
  bool getLastBossIsActivity(const JunTuanYanXiCfg& boss) const;
  int getMaxBossPos() const;   // of the last unlocked boss, from 1
  int getTeamBossNum() const;  // attempts left
  int getWaiting() const;      // a settlement, and for the chief the attempts that can be used now

  void reqCorpsBossInfoReq() { request(CorpsBossInfoReq{}); }
  void reqCorpsBossStartReq(const CorpsBossStartReq& start);
  void reqCorpsBossAssemblyReq() { requestOnce<CorpsBossAssemblyRsp>(CorpsBossAssemblyReq{}); }
  void reqCorpsBossActInfoReq() { request(CorpsBossActInfoReq{}); }
  void reqCorpsBossRewardInfoReq() { request(CorpsBossRewardInfoReq{}); }
  void reqCorpsBossRewardReq() { requestOnce<CorpsBossRewardRsp>(CorpsBossRewardReq{}); }
  void reqYanxiDefensiveInfoReq(std::int32_t pos) { request(YanxiDefensiveInfoReq{pos}); }
  void reqCorpsBossNengLiangReq() { request(CorpsBossNengLiangReq{}); }

 private:
  struct Drill {
    std::optional<CorpsBossInfoRsp> info;
    std::optional<CorpsBossActInfoRsp> activity;
    std::optional<CorpsBossRewardInfoRsp> results;
    DrillLevels levels;
    std::int32_t energy = 0;
  };

  void registerArea() override;

  PerLogin<Drill> _drill{this};
};

}  // namespace kite
