#pragma once
#include <vector>

#include "kite/message/records.h"

// War-industry technology.
namespace kite {

// The player's record of one tree.
struct WarIndustryTech {
  std::int32_t id = 0;
  std::vector<KeyInt32> techList;    // skill and level
  std::vector<KeyInt32> techOnList;  // slot, from 1, and the skill in it
  std::int32_t positionAmount = 0;
};

struct WarIndustryInfoReq {};

struct WarIndustryInfoRsp {
  std::vector<WarIndustryTech> infoList;
};

struct WarIndustryTechUpgradeReq {
  std::int32_t techId = 0;
};

struct WarIndustryTechUpgradeRsp {
  KeyInt32 techInfo;
};

struct WarIndustryDataResetReq {};

struct WarIndustryDataResetRsp {};

struct WarIndustryReformReq {
  std::int32_t id = 0;
  std::int64_t amount = 0;
};

struct WarIndustryReformRsp {
  std::int32_t id = 0;
};

struct WarIndustryTechOnOffReq {
  std::int32_t position = 0;
  std::int32_t techId = 0;    // 0 empties the slot
  std::int32_t category = 0;  // the tree
};

struct WarIndustryTechOnOffRsp {
  std::int32_t position = 0;
  std::int32_t techId = 0;
  std::int32_t category = 0;
};

}  // namespace kite
