#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/service/rank.h"

// The messages that most activities are played with. Those of single ones stand in services.h.
namespace kite {

namespace Code {
constexpr std::int32_t ActivityOver = 23100;
constexpr std::int32_t ActivityGoalUnmet = 23101;
constexpr std::int32_t ActivityClaimed = 23102;
constexpr std::int32_t ActivitySoldOut = 23103;
constexpr std::int32_t ActivityLocked = 23104;
constexpr std::int32_t ActivityNoDrawsLeft = 23105;
constexpr std::int32_t ActivityPlayOver = 23106;
constexpr std::int32_t ActivityVipTooLow = 23107;
constexpr std::int32_t ActivityOfferChanged = 23108;
}  // namespace Code

struct ActHotUpdateNotify {};

struct ActHotUpdateInfoReq {};

struct HotUpdateFile {
  std::string fileName;
  std::string content;
};

struct ActHotUpdateInfoRsp {
  std::vector<HotUpdateFile> infoList;
};

struct ActIconInfo {
  std::int32_t id = 0;
  std::int32_t status = 0;  // 0 ended, 1 running
  std::int32_t num = 0;     // rewards that can be claimed
  std::int32_t dangCi = 0;
  std::int64_t param = 0;
  std::int64_t time1 = 0;  // start, end of play and end, in server seconds
  std::int64_t time2 = 0;
  std::int64_t time3 = 0;
};

struct ActStateListReq {};

struct ActStateListRsp {
  std::vector<ActIconInfo> infoList;
};

struct ActStateNotify {
  ActIconInfo info;
};

struct ActStateListNotify {};

// What `status` mostly says of a row. Some activities keep other numbers there.
enum ActRowStatus : std::int32_t { ActUnmet, ActClaimable, ActClaimed, ActExpired };

struct ActDetailRow {
  std::int32_t index = 0;
  std::int32_t status = 0;
  std::int64_t value = 0;
  std::string value1;
  std::string value2;
  std::vector<std::int64_t> subStatus;
};

struct ActPlayerInfo {
  std::int64_t roleId = 0;
  std::string roleName;
  std::int32_t level = 0;
  std::int32_t head = 0;
  std::int32_t maoziId = 0;  // the player's own rank, in the races of a new server
};

struct ActInfoReq {
  std::int32_t id = 0;
};

// The detail of an activity. What the parameters mean is up to the activity.
struct ActInfoRsp {
  std::int32_t id = 0;
  std::int64_t param1 = 0;
  std::int64_t param2 = 0;
  std::int64_t param3 = 0;
  std::int64_t param4 = 0;
  std::int64_t param5 = 0;
  std::vector<ActDetailRow> detailList;
  std::vector<ActDetailRow> rankDetailList;
  std::vector<ActPlayerInfo> playerInfo;
};

// Claims or buys a row.
struct ActRewardDrawReq {
  std::int32_t id = 0;
  std::int32_t index = 1;
  std::int32_t subIndex = 0;  // a choice within the row, or how many are bought
  std::int32_t type = 0;      // 0 a row, 1 a rank row or gold, 11 to 13 riddles, 100 a chosen prize
  std::string param1;
};

struct ActRewardDrawRsp {
  std::int32_t id = 0;
  std::int32_t index = 0;
  std::int32_t subIndex = 0;
  std::int32_t type = 0;
  std::string param1;
  ActDetailRow info;
  std::int32_t rewardStatus = 0;
};

struct ActLotteryReq {
  std::int32_t id = 0;
  std::int32_t num = 1;
  std::int32_t type = 0;  // the pool, chest or card
};

struct ActItem {
  std::int32_t itemId = 0;
  std::int64_t count = 0;
};

struct ActLotteryRsp {
  std::int32_t id = 0;
  std::int32_t num = 0;
  std::int32_t index = 0;  // the cell on which a single draw stops, from 1
  std::vector<ActItem> itemList;
  std::int32_t type = 0;
  std::int64_t param1 = 0;
  std::int64_t param2 = 0;
  std::int64_t wuZi = 0;  // points that were gained, or draws that are left
};

struct ActTopRankReq {
  std::int32_t id = 0;
  std::int32_t index = 0;
};

struct ActTopRankRsp {
  std::int32_t id = 0;
  std::vector<RankData> rankList;  // `value` is the level or power, `value1` the score
  RankData selfRank;
};

struct ActDrawRecord {
  std::int64_t time = 0;
  std::int32_t itemId = 0;
  std::int64_t count = 0;
};

struct ActDrawDetailReq {
  std::int32_t id = 0;
};

struct ActDrawDetailRsp {
  std::int32_t id = 0;
  std::vector<ActDrawRecord> infoList;
};

struct ActDrawDetailNotify {
  std::int32_t id = 0;
  std::vector<ActDrawRecord> infoList;
};

struct ActWinner {
  std::string playerName;
  std::vector<ActItem> itemList;
};

struct ActRewardPlayerInfoReq {
  std::int32_t id = 0;  // an activity, or 2 and 3 for the draws of adjutants and officers
};

struct ActRewardPlayerInfoRsp {
  std::vector<ActWinner> infoList;
};

}  // namespace kite
