#pragma once
#include "kite/core/item_count.h"
#include "kite/message/records.h"

// The training camp. `few` is the stage; each of its targets is one wave.
namespace kite {

struct HunterInfoReq {};

struct HunterInfoRsp {
  std::int32_t lv = 1;  // one more than the last stage that was cleared
  std::int64_t exp = 0;
  std::int32_t few = 1;
  std::int32_t wave = 1;
  std::vector<KeyUInt16> skillList;  // skill and level
  std::vector<std::int32_t> talentList;
  std::vector<ItemCount> itemList;  // earned and not collected yet
};

// Begins a fight, in which the player and the assistant attack for so many seconds.
struct HunterAsstAttackReq {
  std::int32_t attTime = 0;
};

struct HunterAsstAttackRsp {};

struct HunterKillMonsterReq {
  std::int32_t monsterId = 0;
};

struct HunterKillMonsterRsp {
  std::int64_t addExp = 0;
  std::vector<ItemCount> itemList;
};

struct HunterWaveEndReq {
  std::int32_t few = 0;
  std::int32_t wave = 0;
  std::int32_t result = 0;  // 1: won
};

struct HunterWaveEndRsp {
  std::int32_t few = 0;
  std::int32_t wave = 0;
  std::int32_t lv = 0;
  std::int64_t addExp = 0;
};

// Moves on to the next stage.
struct HunterChallengeReq {};

struct HunterChallengeRsp {
  std::int32_t few = 0;
  std::int32_t wave = 0;
};

struct HunterSkillUpReq {
  std::int32_t id = 0;
};

struct HunterSkillUpRsp {
  std::int64_t subExp = 0;
  std::int32_t id = 0;
  std::int32_t lv = 0;
};

struct HunterTalentActReq {
  std::int32_t id = 0;
};

struct HunterTalentActRsp {
  std::int64_t subExp = 0;
  std::int32_t id = 0;
};

// How many items wait to be collected with HunterPanelReq.
struct HunterItemReq {};

struct HunterItemRsp {
  std::int64_t count = 0;
};

}  // namespace kite
