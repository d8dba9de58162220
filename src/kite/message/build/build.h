#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct BuildUpgrateReq {
  std::int32_t id = 0;
  std::int32_t type = 0;  // on an empty lot: the mine to build
  std::int32_t useGold = 0;
};

struct BuildUpgrateRes {
  std::int32_t result = 0;
  BuildingRecord buildData;
};

struct BuildUpgrateNotify {
  std::vector<BuildingRecord> buildDatas;
  enum Reason : std::int32_t { Changed, Finished, Quiet, Bought };
  std::int32_t reason = Changed;
};

struct BuildAddQueueReq {};

struct BuildAddQueueRsp {
  std::int32_t result = 0;  // 1 added, 2 taken away
};

struct BuildCancelUpgrateReq {
  std::int32_t id = 0;
};

// Finishes at once: free within the last seconds, else for gold.
struct BuildAccUpgrateReq {
  std::int32_t id = 0;
};

struct BuildDismantleReq {
  std::int32_t id = 0;
};

struct BuildTupoReq {
  std::int32_t id = 0;
};

struct BuildTupoRsp {
  std::int32_t id = 0;
};

// Automatic building: the server starts what can be paid for, while its time lasts. That stands
// still while nothing is being built that the server has started.
enum AutoBuildStatus : std::int32_t { AutoBuildOff, AutoBuildOn, AutoBuildStands };

struct BuildAutoInfoReq {};

struct BuildAutoInfoRsp {
  std::int64_t remainTime = 0;
  std::int32_t status = 0;
};

struct BuildAutoSetReq {};

struct BuildAutoSetRsp {
  std::int64_t remainTime = 0;
  std::int32_t status = 0;
};

struct BuildAutoBuyReq {};

struct BuildAutoBuyRsp {
  std::int64_t remainTime = 0;
  std::int32_t status = 0;
};

struct ExtraGiveVipExpReq {};

namespace Code {
constexpr std::int32_t NoQueue = 21401;     // all places are taken
constexpr std::int32_t NotAllowed = 21402;  // a condition other than the price is not met
constexpr std::int32_t NoAutoTime = 21404;
constexpr std::int32_t GiftTaken = 21405;
constexpr std::int32_t NothingToBuild = 21406;
constexpr std::int32_t BuildersBusy = 21407;  // until after the time that is for sale
}  // namespace Code

}  // namespace kite
