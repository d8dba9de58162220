#pragma once
#include "kite/message/troop/formation.h"

// The three troops that a player sets for the cross-server tournaments, and their shop.
namespace kite {

namespace Code {
constexpr std::int32_t TooFewWarPoints = 22730;
constexpr std::int32_t WarGoodsSoldOut = 22731;
}  // namespace Code

struct ConquestArmyInfoReq {};
struct ConquestArmyInfoRsp {
  std::vector<WeaponUnit> unitList1;
  std::vector<GeneralUnit> generalList1;
  std::int32_t shipIndex1 = 0;
  KeyInt64 ammoInfo1;
  std::int64_t ammoNjd1 = 0;
  std::vector<WeaponUnit> unitList2;
  std::vector<GeneralUnit> generalList2;
  std::int32_t shipIndex2 = 0;
  KeyInt64 ammoInfo2;
  std::int64_t ammoNjd2 = 0;
  std::vector<WeaponUnit> unitList3;
  std::vector<GeneralUnit> generalList3;
  std::int32_t shipIndex3 = 0;
  KeyInt64 ammoInfo3;
  std::int64_t ammoNjd3 = 0;
};
struct ConquestArmyModifyReq {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  std::int32_t index = 0;  // 1 to 3
  KeyInt64 ammoInfo;
};
struct ConquestArmyModifyRsp {
  std::int32_t index = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
};

struct ConquestStoreInfoReq {};
struct ConquestStoreInfoRsp {
  std::int64_t score = 0;
  std::vector<KeyInt32> buyList;  // goods, and how many were bought
};
struct ConquestStoreBuyReq {
  std::int32_t key = 0;
};
struct ConquestStoreBuyRsp {
  std::int64_t score = 0;
  std::int32_t key = 0;
  std::int32_t times = 0;
};

}  // namespace kite
