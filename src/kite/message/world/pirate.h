#pragma once

#include "kite/message/world/map_event.h"

namespace kite {
namespace Code {
constexpr std::int32_t NoPirateAttacks = 22224;
constexpr std::int32_t PiratesNotOpen = 22225;
constexpr std::int32_t NoDefenders = 22235;
}  // namespace Code

struct PirateTimesBuyReq {};
struct PirateTimesInfoReq {};
struct PirateTimesBuyRsp {
  std::int32_t hdNum = 0, hdBuy = 0;
  std::int32_t type = 1;  // 0: after a purchase
};
struct PirateEntry {
  std::int32_t id = 0, pos = 0;
  std::int32_t status = 0;  // 1: defeated, and not back yet
  std::int32_t hdType = 0;  // 1: a rare pirate
};
struct PirateListReq {
  std::int32_t index = 1;  // level band
};
struct PirateListRsp {
  std::int32_t index = 0;
  std::vector<PirateEntry> infoList, hdwInfo;  // camps, and rare pirates
};
struct PirateListNotify {
  std::vector<PirateEntry> infoList;
};
struct PirateListCloseReq {};
struct PirateStateTipsNotify {
  enum Type : std::int32_t { Appeared, Attacked, Defeated };
  std::int32_t id = 0, type = Appeared;
};
struct PirateTask {
  std::int32_t id = 0;
  std::int32_t status = 0;  // 0 open, 1 claimable, 2 claimed
};
struct PirateInfoReq {};
struct PirateInfoRsp {
  std::vector<PirateTask> taskList;
  std::vector<KeyInt32> killNumList;  // today's victories by level band
  std::int64_t gongxun = 0;
};
struct PirateCommitReq {
  enum Operation : std::int32_t { HandInFlags, ClaimTask };
  std::int32_t itemId = 0;  // or the task
  std::int32_t opType = HandInFlags;
};
struct PirateCommitRsp {
  std::vector<KeyInt32> killNumList;
  std::int64_t gongxun = 0;
};
struct PirateTaskNotify {
  std::vector<PirateTask> changeInfo;
};

// The battle for one camp. The answer comes again with each change until the panel is closed.
struct MapPirateWarSituationReq {
  std::int32_t pos = 0;
};
struct MapPirateWarSituationRsp {
  std::int32_t pos = 0;
  std::int64_t hp = 0, hpMax = 0;
  std::int64_t returnTime = 0;  // of defeated pirates, in server seconds
  std::vector<RankData> attackers;
};
struct PiratePanelCloseReq {};
struct PirateProfitStateReq {
  std::int32_t pos = 0;
};
struct PirateProfitStateRsp {
  std::int32_t pos = 0;
  std::int32_t rate = 0;  // the player's share of the reward after joining in, in 1/10000
};
struct RobberRewardInfoReq {};
struct RobberRewardInfoRsp {
  std::vector<ItemCount> itemList;  // what the player has taken from pirates today
};

enum SiegeRankList : std::int32_t { SiegePlayers = 1, SiegeCorps };
struct PirateSiegeInfoReq {};
struct PirateSiegeInfoRsp {
  enum State : std::int32_t { Closed, Ready, Fighting, Over };
  std::int32_t state = Closed;
  std::int32_t wave = 0;  // how many were repelled
  Countdown nextWave;
  std::int64_t score = 0;
  std::int32_t rewardState = 0;  // 1 claimable, 2 claimed
  std::int64_t btId = 0;         // the last battle
};
struct PirateSiegeStartReq {};
struct PirateSiegeRankReq {
  std::int32_t rankType = SiegePlayers;
};
struct PirateSiegeRankRsp {
  std::int32_t rankType = 0;
  std::vector<RankData> rankList;
  RankData selfRank;
};
struct PirateSiegeRewardInfoReq {};
struct PirateSiegeRewardInfoRsp {
  std::vector<ItemCount> itemList;  // for the present ranks
};
struct PirateSiegeRewardReq {};
struct PirateSiegeRewardRsp {};
struct PirateSiegeScoutReq {
  std::int32_t pos = 0;  // of the besieged base
};
struct PirateSiegeScoutRsp {
  std::int32_t wave = 0;
  std::vector<ItemCount> units;
  std::int64_t power = 0, defensePower = 0;
};

}  // namespace kite
