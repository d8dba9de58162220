#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/rule/corps/corps.h"

namespace kite {

// Donations, the levels of the corps's buildings, and its technologies with their bonuses.
class CorpsGrowth final : public CorpsArea {
 public:
  static const JianzhuShengjiCfg* getTeamCfg(std::int32_t level);
  static std::int32_t getMaxTeamLevel();
  static std::int64_t FuliYuanUpcost(std::int32_t level);  // at the top: the last row's

  // Donations made today, by type.
  std::int32_t getLevelDonateInfo(std::int32_t type) const;
  std::int32_t getTechDonateInfo(std::int32_t type) const;
  std::int64_t getTodayDonateNum() const;  // to technologies
  // The contribution that donations have earned since it was last reset.
  std::int64_t getLvDonateGX() const { return _session->earned; }
  void resetLvDonateGX() { _session->earned = 0; }

  std::int32_t getKeJiLevel() const { return _session->techHall; }  // it caps every technology
  IdLvValue getTechInfo(std::int32_t techId) const;                 // level 0 when it is unknown
  static std::vector<std::int32_t> getFightKeJiCfg(std::int32_t tab);
  // Notes which of these technologies can be raised; the two furthest along are recommended.
  void onParseKeJiInfo(const std::vector<std::int32_t>& techIds);
  bool isShowRecommend(std::int32_t techId) const;

  double getTechnologyZZDS() const;                       // more load: 0.05 is 5 %
  std::map<std::string, double> getTechJiaCheng() const;  // percent, by property
  double getTechExpJiaCheng() const;                      // percent

  void reqCorpsLvDonateInfoReq() { request(CorpsLvDonateInfoReq{}); }
  void reqCorpsLvDonateReq(std::int32_t key);
  void reqCorpsDonateReq(std::int32_t type) { requestOnce<CorpsDonateRsp>(CorpsDonateReq{type}); }
  void reqCorpsDonateAnnReq(std::int64_t earned) { request(CorpsDonateAnnReq{earned}); }
  void reqCorpsLvUpReq(CorpsBuilding building, std::int32_t level);
  void reqCorpsTechInfoReq() { request(CorpsTechInfoReq{}); }
  void reqCorpsTechDonateReq(std::int32_t techId, std::int32_t key);
  void beginDay();

 private:
  using Counters = std::map<std::int32_t, std::int32_t>;
  struct Session {
    Counters levelDonations, techDonations;
    CorpsTechs techs;
    std::int32_t techHall = 0;
    std::int64_t earned = 0;
    std::vector<std::int32_t> recommended;
  };
  void registerArea() override;
  void rspLvDonate(CorpsLvDonateRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
