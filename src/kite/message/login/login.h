#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct IsNewPlayerReq {
  std::string account;
};

struct IsNewPlayerRsp {
  std::int32_t isNewPlayer = 0;
};

struct FetchRoleListReq {
  std::string account;
  std::vector<NameString> deviceInfo;  // at least "deviceId"
  std::int32_t serverId = 0;
};

struct RoleSummary {
  std::int64_t roleId = 0;
  std::string roleName;
  std::int32_t newCreate = 0;  // 1: made for this login
};

struct FetchRoleListRes {
  std::vector<RoleSummary> roleList;
};

struct PlayerLoginReq {
  std::int64_t roleId = 0;
  std::vector<NameString> deviceInfo;
};

// The player's attributes by their names in ShuXingBiaoCfg.
struct PlayerData {
  std::vector<NameInt64> numbers;
  std::vector<NameString> texts;
};

struct PlayerLoginRes {
  PlayerData playerData;
  std::vector<std::int64_t> powerTopIds;
  std::int32_t zhzxRewardId = 0;  // of the command center
  std::int32_t realNameFlag = 0;
  std::int64_t dailyRecharge = 0;  // in cents
  std::int32_t isInstr = 0;
  std::int32_t isLeader = 0;
  std::int64_t donate = 0;
  std::string conquerorName;
  std::int64_t conquerorSecs = 0;
  std::int32_t evaluateState = 0;
  std::vector<BuildingRecord> buildData;
  std::int32_t happenState = 0;
  std::vector<WeaponRecord> weaponData;
  std::int32_t hdNum = 0;  // pirate attempts left
  std::int32_t hdBuy = 0;  // pirate attempts bought
  std::int32_t jumpCount1 = 0;
  std::int32_t jumpCount2 = 0;
  std::int32_t crsPos = 0;
  std::int32_t crsViewPos = 0;
  std::int32_t viewPos = 0;
  std::int32_t guideId = 0;  // -1: no guide runs
  std::int32_t guideIndex = 0;
  std::vector<KeyInt32> guidList;  // guide id, highest step saved
  std::int32_t isOut = 0;
  std::int32_t isOutSea = 0;
  std::int32_t isCreateRole = 0;
  std::int32_t cityRec = 0;
  std::int64_t fangrongXiuli = 0;
  std::int64_t serverTime = 0;
  std::string serverVersion;
  std::int32_t isForceReLogin = 0;
};

struct PlayerLoginDataReq {
  std::int32_t isReward = 0;
  std::int32_t language = 0;
};

struct FetchServerTimeReq {};

struct FetchServerTimeRsp {
  std::int64_t serverTime = 0;
};

struct ClientUpdateNotify {
  std::string serverVersion;
  std::int32_t isForceReLogin = 0;  // 1: forced
};

// Every named request is answered as if it had been sent alone; then comes MessageMergeRsp.
struct MessageMergeReq {
  std::vector<std::uint32_t> opcodeList;
};

struct MessageMergeRsp {};

struct PayIdentifiersReq {};

struct PayIdentifiersRsp {
  std::vector<std::string> identifiers;
  std::vector<std::string> yuerIdentifiers;
};

struct PlayerEnterMainReq {
  std::int32_t useTime = 0;  // seconds that the login took
};

struct PlayerEnterMainRsp {
  std::int32_t platformId = 0;
};

struct PlayerGainTipsReq {};

// The client sends it back as it came.
struct NetworkCheckNotify {
  std::int64_t time = 0;
};

}  // namespace kite
