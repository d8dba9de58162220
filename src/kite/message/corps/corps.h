#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct CorpsInfoReq {};

struct CorpsInfoRsp {
  std::string corpsName;
  std::int32_t corpsLv = 0;
  std::int32_t curMemberNum = 0;
  std::int32_t joinType = 0;
  std::int32_t lvLimit = 0;
  std::int64_t powerLimit = 0;
  std::string announceInner;
  std::string annouceOuter;
  std::int64_t conTtl = 0;
  std::int64_t wage = 0;
  std::string weChat;
  std::int32_t sWeaponBuildingLv = 0;
  std::string corpsTitle;
  std::int32_t titBorder = 0;
  std::vector<std::int32_t> titleBorderList;
  std::vector<KeyInt64> emblemList;
};

struct CorpsApplicant {
  std::int64_t roleId = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::int32_t head = 0;
};

struct CorpsApplyListReq {};

struct CorpsApplyListRsp {
  std::vector<CorpsApplicant> applyList;
};

// Asks the other members to shorten something that runs.
struct CorpsHelpReq {
  std::int32_t buildId = 0;  // building or technology
  std::int32_t type = 0;     // 1 building, 2 research
};

struct CorpsHelpNotify {
  std::int32_t type = 0;
  std::int32_t buildId = 0;
  Countdown time;
  std::string helpName;
};

}  // namespace kite
