#pragma once
#include "kite/message/records.h"

// The officer draw. Its counters start again at midnight.
namespace kite {

// The `drawType` of the officer draw and of the adjutant draw.
enum class StaffDraw : std::uint8_t { Gems = 1, Gold, FiveGold };

struct GeneralDrawPrizesReq {};

struct GeneralDrawPrizesRsp {
  std::int32_t baoshiDrawTimes = 0;
  std::int32_t jinbiDrawTimes = 0;  // paid ones
  std::int32_t jinbiFreeTimes = 0;  // left
  std::int32_t baoshiCrit = 10;     // draws until a doubled prize is certain
  std::int32_t jinbiCrit = 10;
  std::vector<std::int32_t> prizeIdList;  // rows of JunguanCJCfg; 0: an empty cell
  std::int32_t resetTimes = 0;
};

struct GeneralDrawReq {
  std::int32_t drawType = 0;
};

struct GeneralDrawRsp {
  std::int32_t drawType = 0;
  std::vector<KeyInt32> prizes;  // the prize, or an item that is none, and the amount won
  std::int32_t baoshiDrawTimes = 0;
  std::int32_t jinbiDrawTimes = 0;
  std::int32_t jinbiFreeTimes = 0;
  std::int32_t baoshiCrit = 0;
  std::int32_t jinbiCrit = 0;
};

struct GeneralDrawResetReq {};

struct GeneralDrawResetRsp {
  std::vector<std::int32_t> prizeIdList;
  std::int32_t resetTimes = 0;
};

}  // namespace kite
