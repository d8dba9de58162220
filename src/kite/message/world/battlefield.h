#pragma once

#include "kite/message/world/map_event.h"

// The simulated battlefield, a shooting game.
namespace kite {

struct MoniZcInfoReq {};
struct MoniZcInfoRsp {
  enum Status : std::int32_t { Closed, Challenges = 2, RankRewards };
  std::int32_t status = Closed;
  std::int32_t rewardState = 0;  // 1: the rank reward is claimed
  std::int32_t selfRank = 0;
  std::int32_t freeNum = 0, tzNum = 0, buyNum = 0;  // challenges: in all, finished and bought
  std::int32_t dotNum = 0;                          // score rewards that wait
  std::int64_t score = 0;
};
struct MoniZcBuyTimesReq {};
struct MoniZcBuyTimesRsp {
  std::int32_t buyNum = 0;
};
struct MoniZcGetRewardReq {
  std::int32_t index = 0;  // 0: the rank reward
};
struct MoniZcGetRewardRsp {
  std::int32_t index = 0;
};
struct MoniZcRankReq {};
struct MoniZcRankRsp {
  EventRanking ranking;
};
struct MoniZcScoreInfoReq {};
struct MoniZcScoreInfoRsp {
  std::vector<KeyInt32> rewardList;  // 1 claimable, 2 claimed
};
struct MoniZcChallengeReq {};
struct MoniZcChallengeRsp {};
// A target crosses the field once, from the left or from the right.
struct MoniZcMonster {
  std::int32_t id = 0, cfgId = 0;
  double enters = 0;  // server seconds
  std::int32_t y = 0;
  std::int32_t direction = 1;
};
struct MoniZcMonsterNotify {
  std::vector<MoniZcMonster> monsterList;
  double endTime = 0;
  std::int32_t shotsFired = 0;
  std::int64_t score = 0;
};
struct FieldPoint {
  double x = 0, y = 0;
};
struct MoniZcShootingReq {
  FieldPoint pos;
  std::vector<std::int32_t> hitList;
  double time = 0;
};
struct MoniZcShootingRsp {
  std::int64_t score = 0;  // of this challenge so far
};

}  // namespace kite
