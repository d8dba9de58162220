#pragma once
#include "kite/message/officer/draw.h"

// Adjutants lie in a bag of their own, and are named by their position in it.
namespace kite {

struct GeneralAdjutantBagReq {};

struct GeneralAdjutantBagRsp {
  std::int32_t freeDrawCount = 0;  // free draws used today
  std::int32_t baoshiDrawCount = 0;
  std::int32_t jinbiDrawCount = 0;
  std::vector<ItemData> bagList;
};

struct GeneralAdjutantBagNotify {
  std::vector<ItemData> itemList;  // a count of 0 empties the position
};

enum class AdjutantUse : std::uint8_t { Wear = 1, TakeOff };

struct GeneralAdjutantUseReq {
  std::int32_t id = 0;         // the officer
  std::int32_t type = 0;       // AdjutantUse
  std::int32_t targetPos = 0;  // his slot, 1 or 2
  std::int32_t pos = 0;
};

struct GeneralAdjutantUseRsp {
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t targetPos = 0;
  std::int32_t pos = 0;
};

struct GeneralAdjutantUpgradeReq {
  std::int32_t pos = 0;
};

struct GeneralAdjutantUpgradeRsp {
  std::int32_t pos = 0;
  std::int32_t lv = 0;
};

struct GeneralAdjutantComposeReq {
  std::vector<std::int32_t> itemList;  // each position once; the last may be used only in part
  std::int32_t useGold = 0;            // 1: missing cost items are bought
};

struct GeneralAdjutantComposeRsp {
  std::int32_t pos = 0;  // of the new adjutant
};

struct GeneralAdjutantDrawReq {
  std::int32_t drawType = 0;  // StaffDraw
};

struct GeneralAdjutantDrawRsp {
  std::int32_t drawType = 0;
  std::vector<std::int32_t> itemList;  // rows of FuguanCJCfg
  std::int32_t freeDrawCount = 0;
  std::int32_t baoshiDrawCount = 0;
  std::int32_t jinbiDrawCount = 0;
};

}  // namespace kite
