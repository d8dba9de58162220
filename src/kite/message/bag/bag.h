#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t TooFew = 21301;
constexpr std::int32_t LevelTooLow = 21302;
constexpr std::int32_t VipTooLow = 21303;
constexpr std::int32_t NothingRuns = 21304;  // no timer to shorten
constexpr std::int32_t NoEnergy = 21305;
constexpr std::int32_t NoExperience = 21306;
constexpr std::int32_t NoContribution = 22418;
}  // namespace Code

struct BagInfoReq {};

struct BagInfoRsp {
  std::vector<ItemData> baseBagList;
  std::vector<ItemData> equipBagList;
  std::vector<ItemData> partBagList;
  std::int32_t equipCap = 0;
};

// Changed places only; an emptied one comes with a count of 0.
struct BagChangeNotify {
  std::vector<ItemData> baseBagList;
  std::vector<ItemData> equipBagList;
  std::vector<ItemData> partBagList;
};

struct BagUseItemReq {
  std::int32_t bagType = 1;  // the base bag; no other is used from
  std::int32_t pos = 0;
  std::int64_t count = 1;
  std::int32_t index = 0;  // what was chosen in a box, from 1
};

struct BagUseItemRsp {
  std::int32_t itemId = 0;
  std::int32_t result = 0;  // 1: used
};

// Speed-up items, on the timer that the first three fields name.
struct CommonSpeedUpReq {
  std::int32_t type = 0;   // 1 building, 2 research, 3 production
  std::int32_t id = 0;     // of the building, the technology or the factory
  std::int32_t index = 0;  // building type, or place in the factory's queue
  std::int32_t itemId = 0;
  std::int64_t count = 1;
};

struct ActZkYkUseReq {
  std::int32_t type = 0;
  std::int32_t index = 0;  // of the week card
};

struct ActZkYkUseRsp {
  std::int32_t state = 0;  // 1: done
  std::int32_t type = 0;
};

// The boss of an activity has come; the map shows it at once.
struct ActBossPosNotify {
  std::int32_t pos = 0;  // tile
};

struct HunterPanelReq {};

struct HunterPanelRsp {};

}  // namespace kite
