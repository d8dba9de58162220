#pragma once
#include "kite/event/corps/corps.h"
#include "kite/game/base_manager.h"
#include "kite/game/paged_list.h"
#include "kite/game/unread.h"
#include "kite/rule/corps/corps.h"

namespace kite {

// Finding, founding and joining a corps, and inviting players into the player's own.
class CorpsJoining final : public BaseManager {
 public:
  using Summaries = std::vector<CorpsSummary>;
  using Players = std::vector<RecommendedPlayer>;

  Summaries getTeamListArray() const;
  const Summaries& getTuiJianTeamList() const { return _session->recommended; }
  void cleanTeamListInfo();
  void reqCorpsListReq(CorpsListType type = AllCorps);  // of all corps: the next page
  void reqCorpsDetailReq(std::int64_t corpsId) { request(CorpsDetailReq{corpsId}); }
  void reqCorpsSearchReq(std::string name) { request(CorpsSearchReq{std::move(name)}); }
  // Shows a corps that a link names, to a player who has none.
  void checkOpenTeamMod(std::int64_t corpsId);

  void reqCorpsCreateReq(const CorpsCreateReq& corps);
  void reqCorpsApplyJoinReq(std::int64_t corpsId);
  void reqApplyInviteReq(std::int64_t corpsId) {
    requestOnce<ApplyInviteRsp>(ApplyInviteReq{corpsId});
  }
  void reqCorpsExitAndApplyReq(std::int64_t corpsId);
  // Opens the gift for joining a corps, if it waits.
  void checkJoinTeamGift() const;

  const Players& getTeamInviteList() const { return _session->invite; }
  const Players& getTeamBackList() const { return _session->back; }
  void reqGetRecommendListReq(std::int32_t type = 0) { request(GetRecommendListReq{type}); }
  void reqInviteMemberReq(std::int64_t roleId, std::string comment);
  // Invites all who are recommended, and tells the world chat that the corps is recruiting.
  void inviteAll();
  void reqGetRoleInfobyNameReq(std::string name) { request(GetRoleInfobyNameReq{std::move(name)}); }

  // The pauses after inviting everybody and after inviting one player. check...() starts one unless
  // it runs; get...() tells the seconds left.
  void checkCdTime() { start(_session->longPause, 1800); }
  int getCdTime() const { return int(std::ceil(_session->longPause.left())); }
  void checkInviteCdTime() { start(_session->shortPause, 30); }
  int getInviteCdTime() const { return int(std::ceil(_session->shortPause.left())); }

  // Regions in the order in which they are offered.
  static std::vector<const GuoJiaCfg*> getGuoJiaCfg();

 private:
  struct Session {
    PagedList<CorpsSummary> all{{.pageSize = corpsPageSize, .more = CorpsSummary{.step = {-1}}}};
    Summaries recommended;
    Players invite, back;
    Countdown longPause, shortPause;
    bool isInvitingAll = false;
  };
  void registerAll() override;
  void rspCorpsList(CorpsListRsp& list);
  void rspApplyJoin(CorpsApplyJoinRsp& answer);
  static void start(Countdown& pause, int seconds);
  void leave();
  void showNextInvitation();

  PerLogin<Session> _session{this};
  Unread<CorpsInviteNotify> _invitations;  // the first is open, or opens next
};

}  // namespace kite
