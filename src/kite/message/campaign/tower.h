#pragma once
#include "kite/message/records.h"

// The expedition tower with its shop, and the trial field. Their fights are FightReq.
namespace kite {

namespace Code {
constexpr std::int32_t NothingToSweep = 22130;
constexpr std::int32_t TowerGoodsLocked = 22131;
constexpr std::int32_t TowerGoodsSoldOut = 22132;
constexpr std::int32_t NoTrialReward = 22133;
}  // namespace Code

struct ExpeditionInfoReq {};
struct ExpeditionInfoRsp {
  std::int32_t currIndex = 1;  // the next floor to fight; every day starts at the first
  std::int32_t maxIndex = 0;   // the highest floor ever cleared
};

struct ExpeditionSweepReq {};
struct ExpeditionSweepRsp {
  std::int32_t index = 0;  // the last floor swept
};

struct ExpeditionStoreInfoReq {};
struct ExpeditionStoreInfoRsp {
  std::vector<KeyInt32> buyList;  // today's purchases, by goods
};

struct ExpeditionStoreBuyReq {
  std::int32_t key = 0;
};
struct ExpeditionStoreBuyRsp {
  KeyInt32 info;
};

struct TrialReward {
  std::int32_t key = 0;     // stage
  std::int32_t value1 = 0;  // item
  std::int64_t value2 = 0;  // count
};

struct TrialFieldInfoReq {};
struct TrialFieldInfoRsp {
  std::int32_t currIndex = 0;  // stage
  std::int32_t times = 0;      // attempts left
  std::int32_t status = 0;     // of the reward box: 0 unmet, 1 claimable, 2 claimed
  std::vector<KeyInt64> attrValue = {};
  std::vector<KeyInt32> bossList = {};  // hit points left, in percent
  std::vector<TrialReward> rewardList = {};
  std::vector<KeyInt64> unitList = {};  // what is left in each slot of the current boss
};

struct TriRewardDrawReq {};
struct TriRewardDrawRsp {
  std::int32_t rewardStatus = 0;
};

}  // namespace kite
