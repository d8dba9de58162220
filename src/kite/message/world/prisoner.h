#pragma once

#include "kite/message/world/map_event.h"

namespace kite {

// Captured units.
struct PrisonerInfo {
  std::int64_t id = 0;
  std::int32_t weaponId = 0;
  std::int64_t amount = 0;
  std::int64_t captureTime = 0;
  std::int64_t endTime = 0;  // of their capitulation
};
struct PrisonerInfoReq {};
struct PrisonerInfoRsp {
  std::vector<PrisonerInfo> prinsonerList, capiList;
};
struct PrisonerInfoNotify {
  std::int32_t type = 0;  // 0: they were captured; otherwise they are gone
  std::vector<PrisonerInfo> list;
};
struct PrisonerCapitulateReq {
  std::int64_t id = 0, amount = 0;
};
struct PrisonerCapitulateRsp {
  std::int64_t id = 0, amountCost = 0;
};
struct PrisonerKillReq {
  std::int64_t id = 0;
};
struct PrisonerKillRsp {
  std::int64_t id = 0;
};
struct PrisonerReleaseReq {
  std::int64_t id = 0;
};
struct PrisonerReleaseRsp {
  std::int64_t id = 0;
};
struct PrisonerSpeedReq {
  std::int64_t id = 0;
};
struct PrisonerSpeedRsp {};
struct PrisonerNotify {
  std::int32_t type = 0;  // 1: a capitulation has begun; otherwise it has ended
  PrisonerInfo info;
};

inline constexpr std::size_t longestLoserSignature = 20;  // characters

// A conquered player.
struct LoserInfo {
  std::int64_t roleId = 0;
  Countdown secsLeft;  // 0: free again
  std::string sigStr;
  std::int32_t guaJian = 0;
  std::string name;
  std::int32_t head = 0, lv = 0;
};
struct PrisonerLoserInfoReq {};
struct PrisonerLoserInfoRsp {
  std::vector<LoserInfo> loserList;
};
struct PrisonerLoserNotify {
  std::vector<LoserInfo> loserList;
};
struct PrisonerEditLoserSigReq {
  std::int64_t roleId = 0;
  std::string sigStr;
};
struct PrisonerEditLoserSigRsp {
  std::int64_t roleId = 0;
  std::string sigStr;
};
struct PrisonerSetHeadReq {
  std::int64_t roleId = 0;
  std::int32_t guaJianId = 0;
};
struct PrisonerSetHeadRsp {
  std::int64_t roleId = 0;
  std::int32_t guaJianId = 0;
};
struct PrisonerLoserReleaseReq {
  std::int64_t roleId = 0;
};
struct PrisonerLoserReleaseRsp {
  std::int64_t roleId = 0;
};

// To the conquered player, at the start and at the end.
struct PrisonerLoserReleaseNotify {
  std::string conquerorName;
  std::int64_t conquerorSecs = 0;
};

}  // namespace kite
