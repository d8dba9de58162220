/*
 * Carries news and requests about the player as plain records, from changed attributes to
 * recharges. Numbers start at 0, so a field left unset reads as 0. A source file can include this
 * header or role/role.h, not both, since each defines PlayerAttrNotify in namespace kite.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct PlayerAttrNotify {
  std::vector<KeyInt64> attrList;  // by their ids in ShuXingBiaoCfg
  // Keys here are 32 bits wide, but 64 in attrList.
  std::vector<KeyString> attrStrList;
};

struct TimeTriggerNotify {
  // The default has a meaning too: left unset, it announces a new day.
  std::int32_t hours = 0;  // 0: a new day
};

struct PowerTopPlayerIdsReq {};

struct PowerTopPlayerIdsRsp {
  std::vector<std::int64_t> powerTopIds;
};

struct TopPlayer {
  std::int32_t rankType = 0;
  std::int64_t roleId = 0;
  std::string name;
};

struct TopPlayerInfoReq {};

struct TopPlayerInfoRsp {
  std::vector<TopPlayer> infoList;
};

struct TopPlayerInfoNotify {
  TopPlayer info;
};

struct RealNameCertifyReq {
  std::int32_t type = 0;
};

struct RealNameCertifyRsp {
  std::int32_t type = 0;
};

struct EvaluateGameStateReq {
  std::int32_t state = 0;
};

struct EvaluateGameStateRsp {
  std::int32_t state = 0;
};

struct CmdCenterRewardReq {
  std::int32_t lv = 0;
};

struct OfflineDataPaybackInfoReq {};

struct OfflineDataPaybackInfoRsp {
  std::vector<KeyInt64> paybackList;
};

struct GetOfflinePaybackReq {};

struct DailyRechargeNotify {
  // An integer keeps the sum exact: 1250 is 12.50.
  std::int64_t ttlNum = 0;  // in cents
};

struct PlayerInstrNotify {
  std::int32_t isInstr = 0;
};

struct CorpsLeaderNotify {
  std::int32_t isLeader = 0;
};

struct DonateChangeNotify {
  std::int64_t donate = 0;
};

struct BackPlayerStateNotify {
  std::int32_t isBackPlayer = 0;
};

struct CommonParmNotify {
  std::vector<KeyInt32> infoList;
};

struct ChargeCompleteNotify {
  std::int64_t money = 0;  // in cents
};

}  // namespace kite
