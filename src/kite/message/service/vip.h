#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/service/task.h"

namespace kite {

namespace Code {
constexpr std::int32_t VipAlready = 22301;  // a trial would bring nothing
constexpr std::int32_t VipNotEarned = 22370;
constexpr std::int32_t RechargeLimitReached = 22371;
}  // namespace Code

struct OpenDaysReq {};

struct OpenDaysRsp {
  std::int32_t days = 0;
  std::int32_t weeks = 0;
};

// Packages are numbered by their VIP level; daily ones have this added.
constexpr std::int32_t dailyVipPackage = 100;

struct VipPackageInfoReq {};

struct VipPackageInfoRsp {
  std::vector<std::int32_t> drawList;
  std::vector<std::int32_t> buyList;
};

struct VipPackageDrawReq {
  std::int32_t lv = 0;
};

struct VipPackageDrawRsp {
  std::int32_t lv = 0;
};

struct VipPackageBuyReq {
  std::int32_t lv = 0;
};

struct VipPackageBuyRsp {
  std::int32_t lv = 0;
};

// The amounts of gold (ChongZhiCfg) that the player has bought at least once.
struct FirstRechargeListRsq {};

struct FirstRechargeListNotify {
  std::vector<std::int32_t> infoList;
};

// Chooses a monthly limit for purchases (ChongZhiXianZhiCfg); 0 only asks which one holds.
struct PlayerRechargeLimitReq {
  std::int32_t type = 0;
};

struct PlayerRechargeLimitRsp {
  std::int32_t type = 0;
};

// The event of the server's first days. Its tasks number their states in their own way.
namespace OpeningState {
constexpr std::int32_t Unmet = 0, Claimed = 1, Claimable = 2;
}

struct OpenSrvJinBiInfoReq {};

struct OpenSrvJinBiInfoRsp {
  std::vector<TaskRecord> taskList;
  std::int32_t completedAmount = 0;
  std::int32_t days = 0;              // 0: the event is over
  std::int32_t finalRewardState = 0;  // 1: claimed
  Countdown finalRewardSecs;
};

struct OpenSrvReceiveRewardReq {
  std::int32_t taskId = 0;
};

struct OpenSrvReceiveRewardRsp {
  std::int32_t taskId = 0;
};

struct OpenSrvTaskNotify {
  std::vector<TaskRecord> taskList;
};

struct OpenSrvFinalRewardReq {};

struct OpenSrvFinalRewardRsp {};

}  // namespace kite
