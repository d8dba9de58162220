#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

struct AchieveTierInfo {
  std::int32_t id = 0;
  std::int64_t progress = 0;
  std::int32_t status = 0;  // 0 unmet, 1 claimable, 2 claimed
  std::int64_t time = 0;    // when it was reached; 0: not yet
};

struct AchieveFamilyInfo {
  std::int32_t id = 0;
  std::vector<AchieveTierInfo> infoList = {};
  std::int64_t jinDu = 0;  // the player's count
  std::int32_t rank = 0;   // 0: not ranked
  std::string name = {};   // the player who leads, or who was first
};

struct AchieveInfoReq {};

struct AchieveInfoRsp {
  std::vector<AchieveFamilyInfo> infoList;
  std::int32_t point = 0;
};

struct AchieveDrawReq {
  std::int32_t id = 0;    // family
  std::int32_t dcId = 0;  // tier
};

struct AchieveDrawRsp {
  std::int32_t id = 0;
  std::int32_t dcId = 0;
};

struct AchievePointInfoReq {};

struct AchievePointInfoRsp {
  std::vector<std::int32_t> idList;  // the stages that were claimed
};

struct AchievePointDrawReq {
  std::int32_t id = 0;
};

struct AchievePointDrawRsp {
  std::int32_t id = 0;
};

// How many rewards wait to be claimed.
struct AchieveHintNotify {
  std::int32_t num1 = 0;  // of tiers
  std::int32_t num2 = 0;  // of stages
};

}  // namespace kite
