/*
 * Getters read the login's session, and the requests only send: they leave the session unchanged
 * until a handler set up by registerAll receives the answer. A caller therefore sees the old lists
 * right after a request. New losers are tracked apart from the loser list itself, since that list
 * also holds those already seen.
 */
#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/prisoner.h"

namespace kite {

// The prisoner camp: captured units, those that are being won over, and conquered players.
class PrisonerCampManager final : public BaseManager {
 public:
  std::vector<PrisonerInfo> getPrisonerList() const;  // the newest first
  // Refers to the live rows, unlike the copies from the two sorted getters; copy it before doing
  // anything that may change the list.
  const std::vector<PrisonerInfo>& getCapitulateList() const {
    return _session->capitulating.rows();
  }
  std::vector<LoserInfo> getLoserList() const;  // the next to go free first
  // Null for a role that is not in the list. The pointer leads into rows that answers and pushes
  // change, so look it up anew instead of keeping it.
  const LoserInfo* getOneLoserInfo(std::int64_t roleId) const {
    return _session->losers.find(roleId);
  }
  bool hasNewLosers() const { return !_session->newLosers.empty(); }
  bool isShowRedIcon() const;  // the same, and it marks the camp's tab
  void clearNewLoserList();
  static bool isZhengFuBySelf();  // while the player is conquered, with a tip

  void reqPrisonerInfoReq() { request(PrisonerInfoReq{}); }
  void reqPrisionerCapitulateReq(std::int64_t id, std::int64_t num) {
    requestOnce<PrisonerCapitulateRsp>(PrisonerCapitulateReq{id, num}, id);
  }
  void reqPrisonerKillReq(std::int64_t id) {
    requestOnce<PrisonerKillRsp>(PrisonerKillReq{id}, id);
  }
  void reqPrisonerReleaseReq(std::int64_t id) {
    requestOnce<PrisonerReleaseRsp>(PrisonerReleaseReq{id}, id);
  }
  void reqPrisonerSpeedReq(std::int64_t id) {
    requestOnce<PrisonerSpeedRsp>(PrisonerSpeedReq{id}, id);
  }
  void reqPrisonerLoserInfoReq() { request(PrisonerLoserInfoReq{}); }
  void reqPrisonerEditLoserSigReq(std::int64_t roleId, std::string sigStr) {
    request(PrisonerEditLoserSigReq{roleId, std::move(sigStr)});
  }
  void reqPrisonerSetHeadReq(std::int64_t roleId, std::int32_t guaJianId) {
    request(PrisonerSetHeadReq{roleId, guaJianId});
  }
  void reqPrisonerLoserReleaseReq(std::int64_t roleId) {
    requestOnce<PrisonerLoserReleaseRsp>(PrisonerLoserReleaseReq{roleId}, roleId);
  }

 private:
  struct Session {
    KeyedList<PrisonerInfo> captured{{.key = &PrisonerInfo::id}};
    KeyedList<PrisonerInfo> capitulating{{.key = &PrisonerInfo::id}};
    // Time sent as 0 means gone, the same test by which the PrisonerLoserNotify handler drops an
    // id from newLosers; change both together.
    KeyedList<LoserInfo> losers{
        {.key = &LoserInfo::roleId, .gone = [](auto& loser) { return loser.secsLeft.sent == 0; }}};
    // Filled by PrisonerLoserNotify and not by the full answer, so losers that come with the full
    // list do not count as new.
    std::set<std::int64_t> newLosers;
  };
  void registerAll() override;
  void registerLosers();
  // Defined in the .cpp, so it can be used with a new type of value only there.
  template <class Value>
  void markLoser(std::int64_t roleId, Value LoserInfo::* mark, const Value& value);

  PerLogin<Session> _session{this};
};

}  // namespace kite
