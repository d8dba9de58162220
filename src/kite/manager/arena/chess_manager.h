#pragma once
#include <deque>

#include "kite/manager/corps/corps_area.h"
#include "kite/message/arena/board.h"

namespace kite {

// The board game of the player's corps: who stands where, the moves that wait to be played back,
// and what the side windows list. The player's own race values are kept by RankManager.
class ChessManager final : public CorpsArea {
 public:
  // The road, as far as it has been played back.
  const BfGridInfo* getGrid(std::int32_t grid) const { return _session->grids.find(grid); }
  void setGridList(const std::vector<BfGridInfo>& grids) { _session->grids.merge(grids); }
  std::int32_t getPositionIndex(std::int64_t roleId) const;  // the start if it is not listed
  std::int32_t getTrapId(std::int32_t grid) const;           // a fixed item hides a trap
  std::int32_t getCurrentRank() const;

  // The moves that have not been played back yet, the oldest first.
  const std::deque<BfDiceNotify>& getRoleData() const { return _session->moves; }
  void removeOneRoleData();
  void cleanAllRoleData();  // also forgets the road

  std::int32_t getPowerBuyNum() const { return _session->powerPurchases; }
  static std::int32_t getDangCi();  // the grade of rewards

  const std::vector<BfRecordInfo>& getRecoredDataList() const { return _session->records; }
  const BigRicherDailyInfo* getDailyTarget(std::int32_t id) const {
    return _session->targets.find(id);
  }
  const std::vector<RankData>& getMyRankListData() const { return _session->stepRanking; }
  std::int32_t getWaitingRewards() const { return _session->waitingRewards; }
  bool getIsOpenModule() const { return _session->canOpen != 0; }

  std::int32_t getRoleSkin(std::int64_t roleId) const;
  // The player's skins of one SkinTag: the owned ones first, each group by id.
  std::vector<CorpsBigRicherSkinInfo> getMonoPolySkinDate(std::int32_t tag) const;

  void reqBfnStepReq() { request(BfnStepReq{}); }
  bool reqBfDiceReq(BoardDiceType type = RollDie) {
    return requestOnce<BfDiceRsp>(BfDiceReq{type});
  }
  void reqBfSceneNotifyReq(bool isWatching) { request(BfSceneNotify{isWatching}); }
  void reqBfRewardReq(BoardRewardType type = FinishReward, std::int32_t targetId = 0) {
    requestOnce<BfRewardRsp>(BfRewardReq{type, targetId}, targetId);
  }
  void reqBfRecordReq() { request(BfRecordReq{}); }
  void reqBfOpenReq() { request(BfOpenReq{}); }
  void reqBigRicherRedDotReq(BoardDotPlace place) { request(BigRicherRedDotReq{place}); }
  void reqBigRicherDailyReq() { request(BigRicherDailyReq{}); }
  void reqCorpsBigRicherStepRankReq() { request(CorpsBigRicherStepRankReq{}); }
  void reqCorpsBigRicherSkinListReq() { request(CorpsBigRicherSkinListReq{}); }
  void reqCorpsBigRicherSkinDetailReq() { request(CorpsBigRicherSkinDetailReq{}); }
  void reqCorpsBigRicherSkinOperReq(SkinOperation type, std::int32_t id) {
    requestOnce<CorpsBigRicherSkinDetailRsp>(CorpsBigRicherSkinOperReq{type, id},
                                             type == UseSkin ? -id : id);
  }

 private:
  struct Session {
    KeyedList<BfGridInfo> grids{{.key = &BfGridInfo::gid}};
    std::deque<BfDiceNotify> moves;
    std::int32_t powerPurchases = 0, waitingRewards = 0, canOpen = 0;
    std::vector<BfRecordInfo> records;
    KeyedList<BigRicherDailyInfo> targets{{.key = &BigRicherDailyInfo::id}};
    std::vector<RankData> stepRanking;
    std::map<std::int64_t, std::int32_t> wornSkins;
    std::vector<CorpsBigRicherSkinInfo> skins;
  };
  void registerArea() override;
  void left() override { holdPopUps(false); }
  void onRedDots(BigRicherRedDotRsp& dots);
  void holdPopUps(bool holds);

  PerLogin<Session> _session{this};
  PerRole<bool> _holdsPopUps{this};
};

}  // namespace kite
