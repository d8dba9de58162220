#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/fields.h"

namespace kite {

namespace Code {
constexpr std::int32_t NoRoomForShip = 21901;
constexpr std::int32_t LastShip = 21902;
constexpr std::int32_t ShipNameUnfit = 21903;
constexpr std::int32_t PermitInVain = 21904;  // an event gives the same
}  // namespace Code

struct ShipQuality {
  std::int32_t proId = 0;         // SHIP_PROPERTY
  std::int32_t qualityValue = 0;  // as it was rolled, and what refits added
  std::int32_t gaizaoValue = 0;
};

struct ShipData {
  std::int32_t index = 0;  // from 1
  std::int32_t id = 0;
  std::int32_t level = 0;
  std::int32_t grade = 0;  // generation, from 0
  std::vector<ShipQuality> qualityList;
  std::vector<std::int32_t> weaponList;  // its equipment by slot, without gaps
  std::string name;                      // the player's own; empty: none
  std::int32_t status = 0;               // 1: away with a troop
  std::int64_t time = 0;
  std::int32_t resetExp = 0;  // at 100 a change of generation may be tried
};

// Aptitudes that a reroll offered and the player has not yet kept or dropped.
struct ShipChange {
  std::int32_t index = 0;
  std::vector<ShipQuality> qualityList;
};

struct ShipInfoReq {};

struct ShipInfoRsp {
  std::vector<ShipData> infoList;
  std::vector<ShipChange> changeList;
  std::int32_t openSlotNum = 0;
};

// The carriers that have changed, with all their fields.
struct ShipDataNotify {
  std::vector<ShipData> infoList;
};

struct ShipInfoNotify {
  std::int32_t index = 0;
  std::int32_t status = 0;
};

struct ShipBuyReq {
  std::int32_t index = 0;
  std::int32_t id = 0;
  std::int32_t buyType = 0;
};

struct ShipBuyRsp {
  ShipData info;
  std::int32_t buyType = 0;      // 0 bought, 2 without notice, else exchanged
  Local<std::int32_t> newOrder;  // its place among the player's carriers, from 1
  Local<bool> needMove;          // it is good enough to march
};

struct ShipUpgradeReq {
  std::int32_t index = 0;
};

struct ShipUpgradeRsp {
  std::int32_t index = 0;
  std::int32_t level = 0;
};

struct ShipAddWeaponReq {
  std::int32_t index = 0;
  std::int32_t weaponId = 0;
  std::vector<std::int32_t> lockList;  // slots that stay as they are, from 1
  std::int32_t useGold = 0;
};

struct ShipAddWeaponRsp {
  std::int32_t index = 0;
  std::int32_t weaponIndex = 0;  // slot, from 1
  std::int32_t id = 0;
};

struct ShipRenameReq {
  std::int32_t index = 0;
  std::string name;
};

struct ShipRenameRsp {
  std::int32_t index = 0;
  std::string name;
};

struct ShipDismantleReq {
  std::int32_t index = 0;
};

struct ShipDismantleRsp {
  std::int32_t index = 0;
};

// Two carriers exchange level and equipment. The answer is their ShipDataNotify.
struct ShipTransferReq {
  std::int32_t index1 = 0;  // from
  std::int32_t index2 = 0;  // to
};

// Equal pieces, each named by its item, become a better one. Only the bag tells of it.
struct ShipEquipComposeReq {
  std::vector<std::int32_t> itemList;
  std::int32_t composeType = 0;
  std::int32_t useGold = 0;
};

struct ShipQualityChangeReq {
  std::int32_t index = 0;
  std::int32_t type = 0;
};

struct ShipQualityChangeRsp {
  std::int32_t index = 0;
  std::vector<ShipQuality> qualityList;
  std::int32_t resetExp = 0;
};

struct ShipQualityRecoverReq {
  std::int32_t index = 0;
  std::int32_t recoverType = 0;  // 1: takes what the reroll offered
};

struct ShipQualityRecoverRsp {
  std::int32_t index = 0;
  std::int32_t recoverType = 0;
  std::vector<ShipQuality> qualityList;
};

struct ShipGaiZaoReq {
  std::int32_t index = 0;
  std::int32_t proId = 0;
  std::int32_t itemIndex = 0;  // material, from 1
};

struct ShipGaiZaoRsp {
  std::int32_t index = 0;
  std::int32_t proId = 0;
  std::int32_t curValue = 0;
};

// Buys a berth for one more carrier.
struct ShipOpenSlotReq {
  std::int32_t index = 0;  // how many will have been bought with it
};

struct ShipOpenSlotRsp {};

struct ShipChangeGenerationReq {
  std::int32_t index = 0;
};

struct ShipChangeGenerationRsp {
  std::int32_t index = 0;
  std::int32_t result = 0;  // 0: it failed
  std::int32_t grade = 0;
};

}  // namespace kite
