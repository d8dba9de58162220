#pragma once
#include "kite/game/base_manager.h"
#include "kite/game/report_box.h"
#include "kite/message/service/report.h"

namespace kite {

// The player's battle and scout reports, the reports that others share, replays, and scouting.
class Reports final : public BaseManager {
 public:
  enum Tab : std::int32_t { Battles = 1, Scouting, Collection };
  // A new scout report opens by itself, one from the list only if the player is still there. One
  // that a screen asks for is filed without opening its own window.
  enum class Shown : std::uint8_t { InItsWindow, IfStillWanted, ByTheAsker };

  const std::vector<ReportBrief>& getAllReportInfo() const { return _session->box.briefs(); }
  std::vector<ReportBrief> getReportBriefInfo(std::int32_t tab) const;  // Battles or Scouting
  const ReportBrief* getReportBriefListById(std::int64_t id) const {
    return _session->box.find(id);
  }
  std::vector<ReportBrief> getAllCollectedInfo() const;
  bool isCollected(std::int64_t id) const;
  int getReportWDnum() const { return _session->box.unread(); }
  std::int32_t getReportTabIndex() const { return _session->tab; }
  void setReportTabIndex(std::int32_t tab) { _session->tab = tab; }

  const FightReportDetail* getReportDetailObj(std::int64_t id) const {
    return _session->box.detail(id);
  }
  const ScoutReportDetail* getSpyReportIdObj(std::int64_t id) const;
  const ScoutReportDetail* getSpyReportPosObj(std::int32_t pos) const;
  static std::int64_t calculateArmyPower(const std::vector<WeaponUnit>& units);

  void reqReportBriefReq() { request(ReportBriefReq{}); }
  void reqGetReportDetailInfo(std::int64_t id);
  void reqToSetAllReadReport(ReportCategory category) { request(ReportReadAllReq{category}); }
  void reqCollectReport(std::int64_t id, std::int32_t type) {
    requestOnce<ReportCollectRsp>(ReportCollectReq{id, type}, id);
  }
  void reqDeleteReport(std::int64_t id, std::int32_t category = 0) {
    requestOnce<ReportDeleteRsp>(ReportDeleteReq{id, category}, id);
  }
  void reqReportShareInfoReq(std::int64_t roleId, std::int64_t reportId);
  void reqFightReportReq(std::int64_t battleId);
  void reqScout(ScoutReq target, Shown shown = Shown::InItsWindow);  // its time is filled in
  void reqTradeScout(const ReportScoutTradeReq& convoy, Shown shown = Shown::InItsWindow);

 private:
  struct Session {
    ReportBox<ReportBrief, FightReportDetail> box;
    std::map<std::int64_t, ScoutReportDetail> scouted;  // by id
    std::map<std::int32_t, std::int64_t> scoutedAt;     // their ids by tile
    Shown nextScout = Shown::InItsWindow;
    std::int32_t tab = Battles;
  };
  void registerAll() override;
  void onScoutReport(ReportScoutInfoRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
