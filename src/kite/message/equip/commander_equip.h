#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t EmptyLoadout = 21801;
}

struct CmderEquipBagReq {};

struct CmderEquipBagRsp {
  std::vector<ItemData> bagList;
};

struct CmderEquipBagNotify {
  std::vector<ItemData> itemList;
};

struct CmderEquipOnOffReq {
  std::int32_t pos = 0;
  std::int32_t opType = 0;     // 1 puts on, 2 takes off
  std::int32_t autoTrans = 0;  // 1: the stones of the piece worn before move along
};

struct CmderEquipOnOffRsp {
  std::int32_t opType = 0;
  std::int32_t autoTrans = 0;  // 1: they did, 2: they did not fit
};

struct CmderEquipStrengthReq {
  std::int32_t pos = 0;
};

struct CmderEquipStrengthRsp {
  std::int32_t result = 0;
};

struct CmderEquipUpgradeReq {
  std::int32_t pos = 0;
};

struct CmderEquipUpgradeRsp {
  std::int32_t result = 0;  // 1, unless it failed by chance
};

struct CmderEquipUpQualityReq {
  std::int32_t pos = 0;
};

struct CmderEquipUpQualityRsp {};

struct CmderEquipBuyReq {
  std::int32_t id = 0;
};

struct CmderEquipBuyRsp {};

// A piece of the bag that was never raised falls apart; any other becomes as new.
struct CmderEquipDecomposeReq {
  std::int32_t pos = 0;
};

struct CmderEquipDecomposeRsp {
  std::int32_t type = 0;  // 0: it fell apart
};

struct CmderEquipExchangeReq {
  std::int32_t id = 0;  // the material that is given
  std::int32_t count = 0;
  std::int32_t itemId = 0;  // what is received
};

struct CmderEquipExchangeRsp {};

// Loadouts.
struct CmderEquipFormationListReq {};

struct CmderEquipFormationListRsp {
  std::vector<KeyString> formationList;  // those that hold pieces or have a name
  std::string curFormationName;
  std::vector<std::int32_t> emptyList;  // those of them that hold none
};

struct CmderEquipFormationSettingReq {
  std::int32_t id = 0;
};

struct CmderEquipFormationSettingRsp {
  std::int32_t id = 0;
};

struct CmderEquipFormationRenameReq {
  std::int32_t id = 0;
  std::string name;
};

struct CmderEquipFormationRenameRsp {
  std::int32_t id = 0;
  std::string name;
};

struct CmderEquipFormationUseReq {
  std::int32_t id = 0;
};

struct CmderEquipFormationUseRsp {
  std::int32_t id = 0;
  std::int32_t dismantled = 0;  // pieces that it had when it was saved
};

// Stones. The piece is named by its place and its item.
struct CmderEquipMagnetOnOffReq {
  std::int32_t pos = 0;
  std::int32_t weaponId = 0;
  std::int32_t opType = 0;  // 1 sets, 2 takes out
  std::int32_t index = 0;   // hole, 1 to 4
  std::int32_t itemId = 0;
};

struct CmderEquipMagnetOnOffRsp {
  std::int32_t opType = 0;
};

struct CmderEquipMagnetUpgradeReq {
  std::int32_t pos = 0;
  std::int32_t weaponId = 0;
  std::int32_t index = 0;
};

struct CmderEquipMagnetUpgradeRsp {};

struct CmderEquipMagnetOpenHoleReq {
  std::int32_t pos = 0;
  std::int32_t weaponId = 0;
  std::int32_t index = 0;
};

struct CmderEquipMagnetOpenHoleRsp {};

struct EquipCollect {
  std::int32_t suitType = 0;
  std::vector<std::int32_t> suitList;  // item ids collected
  std::vector<KeyInt32> suitState;     // tier, 1 when activated
};

struct CmderEquipCollectReq {};

struct CmderEquipCollectRsp {
  std::vector<EquipCollect> collectList;
};

struct CmderEquipActivateReq {
  std::int32_t index = 0;  // the tier
  std::int32_t type = 0;   // the suit
};

struct CmderEquipActivateRsp {};

struct CmderEquipCollNotify {
  std::int32_t count = 0;  // tiers that wait to be activated
};

}  // namespace kite
