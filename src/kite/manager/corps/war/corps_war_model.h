#pragma once
#include <array>

#include "kite/event/corps/war.h"
#include "kite/game/paged_list.h"
#include "kite/manager/corps/corps_area.h"
#include "kite/rule/corps/war.h"

namespace kite {

// What the client knows of one war between corps. The three wars keep the same things and share
// their windows; each manager adds its own messages. Changes are announced by CORPS_WAR_NEWS.
class CorpsWarModel : public CorpsArea {
 public:
  using Reports = PagedList<CorpsWarBattlePair>;
  struct Deadline {
    bool isWarStart = false;  // otherwise the end of the sign-up
    double seconds = 0;
  };

  explicit CorpsWarModel(CorpsWarKind war) : kind(war) {}
  const CorpsWarKind kind;

  virtual bool isRunning() const { return getBattleState() >= WarSignUp; }
  virtual bool isSignUpOver() const { return getBattleState() > WarSignUp; }
  virtual bool hasBattleBegun() const { return getBattleState() >= WarFighting; }
  virtual std::optional<Deadline> nextDeadline() const;
  std::int32_t getBattleState() const { return _war->stage; }  // of a cross-server war
  std::optional<std::int32_t> getSignUpState() const { return _war->signUpState; }
  bool isKnownNotSignedUp() const { return getSignUpState() == 0; }
  const std::vector<SignUpCorpsRow>& getSignUpCorpsList() const { return _war->corps; }
  const std::vector<MemberSignUpRow>& getMemberSignUpInfo() const { return _war->members; }
  // Troops count from 1. The current one is the one that is being edited.
  const CorpsWarTroop& getTroopsInfo(int index) const;
  const CorpsWarTroop& getMyArmTable() const { return getTroopsInfo(getCurIndex()); }
  int getCurIndex() const { return _war->current; }
  void setCurIndex(int index) { _war->current = std::clamp(index, 1, warTroopsOf(kind)); }
  const std::vector<std::int32_t>& getTeamTechInfo() const { return _war->techs; }
  const Reports& getReportInfo(CorpsWarReportType type) const { return _war->reports[type - 1]; }
  const PagedList<CorpsWarRank>& getCorpsRankInfo() const { return _war->corpsRanks; }
  const PagedList<CorpsWarMemberRank>& getScoreRankInfo() const { return _war->memberRanks; }
  const CorpsWarPrize& getRewardInfo() const { return _war->prize; }
  bool isRewardClaimed() const { return _war->isClaimed; }
  // The corps is signed up, and the player would miss the battle: each run takes a new troop.
  bool isTroopMissing() const;
  bool hasReward() const { return !_war->prize.items.empty() && !_war->isClaimed; }
  int countWaiting() const { return hasReward() + isTroopMissing(); }

  // After these the next request asks for the first page.
  void cleanReportListInfo(CorpsWarReportType type) { _war->reports[type - 1].clear(); }
  void cleanRankListInfo();

  // Saves the current troop, unless the corps is known not to be signed up.
  void setMyArmTable(const CorpsWarTroop& troop);

  virtual void reqSignUpInfo() = 0;
  virtual void reqSignUp() = 0;
  virtual void reqMemberSignUpInfo() = 0;
  virtual void reqTroops() = 0;
  virtual void reqTechInfo() = 0;
  virtual void reqTechLearning(std::int32_t key) = 0;
  virtual void reqReports(CorpsWarReportType type) = 0;
  virtual void reqCorpsRank() = 0;
  virtual void reqMemberRank() {}
  virtual void reqLastInfo() {}
  virtual void reqGetReward() {}
  // While the war's window is open, results are pushed.
  virtual void reqEnter() {}
  virtual void reqLeave() {}

 protected:
  using News = EventName::CORPS_WAR_NEWS;
  struct War {
    std::int32_t stage = WarOff;
    std::int64_t stageEnd = 0;
    std::optional<std::int32_t> signUpState;
    std::vector<SignUpCorpsRow> corps;     // the strongest first
    std::vector<MemberSignUpRow> members;  // those with a troop first
    std::array<CorpsWarTroop, 3> troops;
    int current = 1;
    std::vector<std::int32_t> techs;
    std::array<Reports, 3> reports;
    PagedList<CorpsWarRank> corpsRanks{{.pageSize = warRankPageSize}};
    PagedList<CorpsWarMemberRank> memberRanks{{.pageSize = warRankPageSize}};
    CorpsWarPrize prize;
    bool isClaimed = false;
  };

  virtual void reqSetting(const CorpsWarTroop& troop) = 0;

  void announce(News::What what) { dispatchEvent(News{kind, what}); }
  void takeStage(std::int32_t stage, std::int64_t end);
  void takeSignUp(std::int32_t state, std::vector<SignUpCorpsRow> corps);
  void takeSignedUp(std::int32_t state);
  void takeMembers(std::vector<MemberSignUpRow> members);
  void takeSavedTroop(int index, CorpsWarTroop troop);
  void takeTechs(std::vector<std::int32_t> keys);
  void takeLearned(std::int32_t key);
  // Page 0 is a whole list, which has no further pages.
  void takeReports(std::int32_t type, int page, std::vector<CorpsWarBattlePair> rows);
  void takeResult(const std::vector<CorpsWarBattlePair>& pairs);
  void takeCorpsRanks(int page, std::vector<CorpsWarRank> rows);
  void takeMemberRanks(int page, std::vector<CorpsWarMemberRank> rows);
  void takePrize(CorpsWarPrize prize, bool isClaimed);
  void takeClaim();

  PerLogin<War> _war{this};

 private:
  bool belongsIn(CorpsWarReportType type, const CorpsWarBattlePair& pair) const;
};

// The manager of a war; any other number means the local one.
CorpsWarModel& corpsWar(std::int32_t kind);

}  // namespace kite
