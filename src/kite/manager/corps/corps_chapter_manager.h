#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/chapters.h"

namespace kite {

// A battle of a corps chapter as its map shows it.
struct CorpsBattle : CorpsCopy {
  bool open = false;
  std::int64_t curHp = 0, maxHp = 0;
};

// The chapters that the corps fights together, and the player's attempts at them.
class CorpsChapterManager final : public CorpsArea {
 public:
  struct Progress {
    int battles = 0, destroyed = 0, waiting = 0;
  };

  static std::vector<std::int32_t> getJTChapterList();  // by rising id
  bool isKnown() const { return _session->isKnown; }    // the server has told of the chapters
  bool isChapterPass(std::int32_t chapterId) const { return _session->passed.contains(chapterId); }
  std::vector<CorpsBattle> getBattles(std::int32_t chapterId) const;
  std::optional<CorpsBattle> getJtBattleInfo(std::int32_t battleId) const;
  Progress getJunTuanChapterStatisInfo(std::int32_t chapterId) const;
  // The contribution that all waiting rewards cost.
  std::int64_t getJTTotalXiaohao() const;
  static std::int64_t getUnitListHp(const std::vector<WeaponUnit>& units);

  const CorpsCopyCounterRsp& getCorpsCopCounter() const { return _session->counter; }
  std::int32_t getCorpsCopyLeftCount() const { return _session->counter.curCount; }
  std::int32_t getTeamCopyRed() const { return _session->rewards; }  // that wait
  // For badges: the attempts, and once they are spent or no enemy is left, the rewards.
  std::int32_t getWaiting() const;

  void reqCorpCopyList();
  void reqCorpsCopyRewardReq(std::int32_t battleId);
  void reqCorpsCopyGetAllRewardReq();

 private:
  struct Session {
    bool isKnown = false;
    KeyedList<CorpsCopy> copies{{.key = &CorpsCopy::id}};
    std::set<std::int32_t> passed;
    CorpsCopyCounterRsp counter;
    std::int32_t rewards = 0;
  };
  void registerArea() override;
  void rspChapterInfo(CorpsChapterInfoRsp& info);
  void onCopyChange(CorpsCopyNotify& change);
  void onFightResult();

  PerLogin<Session> _session{this};
};

}  // namespace kite
