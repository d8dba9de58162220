/*
 * Gives screens read access to what the server last told about the congress, and sends the
 * player's actions to it. The request methods return nothing: answers are stored in Session, and
 * the getters read them there, so a screen asks first and reads once the answer is in. The static
 * methods need no session and work from config tables and other managers.
 */
#pragma once
#include "kite/config/corps/congress.h"
#include "kite/game/base_manager.h"
#include "kite/game/open_requests.h"
#include "kite/message/corps/congress.h"

namespace kite {

// The server's congress: who governs, its offices and rights, the treasury, and the daily election.
class CongressManager final : public BaseManager {
 public:
  // Events are newest first.
  const CongressInfoRsp* getCongressInfo() const {
    // Null until the first answer. The pointer leads into the session, so fetch it anew rather
    // than keep it.
    return _session->info ? &*_session->info : nullptr;
  }
  // Unlike the congress info this always exists; before an answer it is merely empty.
  const CongressGuoKuInfoRsp& getGuoKuInfo() const { return _session->treasury; }
  bool isTaxWaiting() const { return _session->taxStatus == CongressGetTaxNotify::Waiting; }
  // Null for an office that has no entry, which is also the case after its holder was removed.
  const CongressOffice* getOfficeInfo(std::int32_t id) const { return _session->offices.find(id); }
  bool holdsOffice(std::int64_t roleId) const;
  std::int32_t getDonateInfo(std::int32_t key) const;  // times today
  const CongressRight* getRightInfo(std::int32_t id) const { return _session->rights.find(id); }
  std::vector<CongressCorps> getTeamList() const;  // by votes, then by power
  bool isPresident() const;

  static const GuohuiCommonCfg& getCommonCfg();
  static const GuohuiGuanzhiCfg* getOfficerCfg(std::int32_t id);
  static const GuohuiRightCfg* getPolicyCfg(std::int32_t id);
  // Ids in table order; getPolicyCfg() leads from an id to its row.
  static std::vector<std::int32_t> getPolicyList(std::int32_t type);
  // Empty for an event whose id has no row.
  static std::string getEventText(const CongressEvent& event);
  static std::int64_t getMyShuiPiaoAcount();  // the player's ballots
  static std::int32_t getCongressOpenDay();   // the days until it opens; 0 or less: it is open

  // Information is fetched with request(). Actions such as taking tax, donating, voting or
  // attacking use requestOnce, which also names the type of their answer.
  void reqCongressInfoReq() { request(CongressInfoReq{}); }
  void reqCongressOfficerInfoReq() { request(CongressOfficerInfoReq{}); }
  void reqCongressSetOfficerReq(std::int32_t type, std::int64_t roleId, std::int32_t officeId);
  void reqCongressGuoKuInfoReq() { request(CongressGuoKuInfoReq{}); }
  void reqCongressGetTaxReq() { requestOnce<CongressGetTaxRsp>(CongressGetTaxReq{}); }
  void reqCongressDonateInfoReq() { request(CongressDonateInfoReq{}); }
  void reqCongressDonateReq(std::int32_t key);
  void reqCongressDonateAnnReq() { request(CongressDonateAnnReq{}); }
  void reqCongressRightInfoReq() { request(CongressRightInfoReq{}); }
  void reqCongressUseRightReq(std::int32_t key, std::string roleName = {});
  void reqCongressCorpsListReq() { request(CongressCorpsListReq{}); }
  void reqCongressCorpsPollReq(std::int64_t corpsId, std::int64_t votes);
  void reqCongressCityScoutReq(std::int32_t pos) { request(CongressCityScoutReq{pos}); }
  void reqCongressCityAttackReq() { requestOnce<CongressCityAttackRsp>(CongressCityAttackReq{}); }

 private:
  struct Session {
    // Optional, so that "not told yet" differs from an answer without content. Handlers that
    // update its count must test it first.
    std::optional<CongressInfoRsp> info;
    CongressGuoKuInfoRsp treasury;
    std::int32_t taxStatus = 0;
    // Keyed by the office's number, so a new holder takes the place of the one before.
    KeyedList<CongressOffice> offices{{.key = &CongressOffice::num}};
    KeyedList<KeyInt32> donations{{.key = &KeyInt32::key}};
    KeyedList<CongressRight> rights{{.key = &CongressRight::id}};
    // In the order the server sent; getTeamList() sorts a copy.
    std::vector<CongressCorps> corps;
  };
  void registerAll() override;
  void rspSetOfficer(CongressSetOfficerRsp& answer);
  void rspUseRight(CongressUseRightRsp& answer);
  void rspPoll(CongressCorpsPollRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
