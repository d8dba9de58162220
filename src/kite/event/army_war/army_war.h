#pragma once
#include "kite/message/army_war/army_war.h"

// The windows of the army war.
namespace kite {

struct ArmyWarCoreMod {
  std::int32_t index = 1;  // tab
};
struct ArmyWarSrvListMod {};
struct ArmyWarRewardsMod {
  std::int32_t index = 1;
};
struct ArmyWarSettlementMod {
  std::int32_t index = 1;  // segment
};

struct ArmyWarFreeTeamMod {
  std::int32_t index = 1;  // 1: the squads, 2: the player's own
};
struct ArmyWarApplyMod {};
struct ArmyWarApplySettingMod {};
struct ArmyWarInviteMod {};
struct ArmyWarTeamInfoMod {
  ArmyWarTeamInfoRsp info = {};
};
// The order of the squad's troops, and one of them.
struct ArmyWarFormationSettingMod {};
struct ArmyWarFormationLookMod {
  std::int64_t batId = 0, id = 0;  // slot and squad
};

// One segment.
struct ArmyWarGroupMod {
  std::int32_t index = 1;  // 1: the score rounds, 2: the finals
  std::int32_t id = 1;     // segment
};
// The duels of a battle. Without an id: the last selection battle of the player's squad.
struct ArmyWarBattleViewMod {
  std::int64_t id = 0;
  std::int32_t index = 0;  // segment
  std::int32_t type = 0;   // ArmyWarBattleType
};
struct ArmyWarBattleDetailsMod {
  std::int64_t batId = 0;
};

struct ArmyWarFlowerMod {
  std::int32_t index = 1;  // segment
};
struct ArmyWarFlowerBetMod {
  std::int32_t index = 0;
  std::int64_t batId = 0;
};
struct ArmyWarFlowerRecordMod {};

}  // namespace kite
