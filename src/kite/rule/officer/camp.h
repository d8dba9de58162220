#pragma once
#include "kite/config/officer/camp.h"
#include "kite/message/officer/camp.h"

// The numbers of the training camp.
namespace kite {

constexpr std::int32_t campFightSeconds = 20;  // a target that lasts longer has won
constexpr std::int32_t campAssistantSkill = 1;
constexpr std::int32_t campAssistantTalents = 5;  // the highest id of his talents

// Damage in a second.
struct CampAttack {
  std::int64_t assistant = 3, player = 3;
  std::int64_t both() const { return assistant + player; }
};
CampAttack getDps1AndDps2(const HunterInfoRsp& camp);

std::int32_t campSkillLevel(const HunterInfoRsp& camp, std::int32_t skillId);
void setCampSkillLevel(HunterInfoRsp& camp, std::int32_t skillId, std::int32_t level);
std::int64_t campSkillAttack(std::int32_t skillId, std::int32_t level);
bool hasCampTalent(const HunterInfoRsp& camp, std::int32_t talentId);

// `wave` counts from 1. None where the stage has no such target.
const XunLianYing_MonsterCfg* getMonsterInfo(std::int32_t stageId, std::int32_t wave);
std::int32_t getMonsterCount(std::int32_t stageId);
std::int64_t getMaxHp(std::int32_t stageId);

}  // namespace kite
