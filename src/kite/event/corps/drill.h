#pragma once
#include "kite/event/world/map.h"
#include "kite/message/corps/drill.h"

// The windows of the corps drill.
namespace kite {

struct TeamYanxiTimeMod {  // the chief picks the start
  std::int32_t bossId = 0;
};

struct TeamYanxiNoticeMod {
  std::int32_t bossId = 0;
  std::int64_t startTime = 0;
};

struct TeamYanxiReadyMod {};

struct TeamYanxiCityInfoMod {  // the boss on the map
  MapObject info = {};
};

struct TeamYanxiJieSuanMod {  // the settlement
  CorpsBossRewardInfoRsp info = {};
};

struct TeamYanxiRewardMod {
  std::int32_t bossType = 1;
  std::int32_t bossLv = 1;
};

}  // namespace kite
