/*
 * Turns a player's camp record into damage per second, and a stage into its targets and their
 * total hit points. Skills and talents are split between assistant and player by id, and ids
 * without a table row add nothing.
 */
#include "kite/rule/officer/camp.h"

namespace kite {

CampAttack getDps1AndDps2(const HunterInfoRsp& camp) {
  CampAttack attack;
  // Both sums start from the 3 in CampAttack, so a camp without skills or talents still deals 6 a
  // second.
  for (const auto& [id, level] : camp.skillList)
    (id == campAssistantSkill ? attack.assistant : attack.player) += campSkillAttack(id, level);
  for (const auto id : camp.talentList) {
    if (const auto* talent = config<TianFuCfg>().find(id))
      (id <= campAssistantTalents ? attack.assistant : attack.player) += talent->gongji;
  }
  return attack;
}

std::int32_t campSkillLevel(const HunterInfoRsp& camp, std::int32_t skillId) {
  const auto found = std::ranges::find(camp.skillList, skillId, &KeyUInt16::key);
  return found != camp.skillList.end() ? found->value : 0;
}

void setCampSkillLevel(HunterInfoRsp& camp, std::int32_t skillId, std::int32_t level) {
  const auto found = std::ranges::find(camp.skillList, skillId, &KeyUInt16::key);
  auto& skill = found != camp.skillList.end() ? *found : camp.skillList.emplace_back();
  // Both numbers are stored in 16 bits, so callers must keep them within 0 to 65535.
  skill = {std::uint16_t(skillId), std::uint16_t(level)};
}

std::int64_t campSkillAttack(std::int32_t skillId, std::int32_t level) {
  const auto* skill = config<XunLianYing_JiNengCfg>().find(skillId);
  const auto* step = config<XunLianYing_JiNengShengJiCfg>().find(level);
  if (!skill || !step) return 0;
  constexpr double roundingError = 1e-9;  // 1.1 × 100 must give 110
  // In binary, 1.1 × 100 lies just above 110, which ceil alone would make 111. Real fractions
  // still round up: 1.5 × 5 gives 8.
  return std::int64_t(std::ceil(skill->gongji_xishu * double(step->gongji) - roundingError));
}

bool hasCampTalent(const HunterInfoRsp& camp, std::int32_t talentId) {
  return std::ranges::count(camp.talentList, talentId) > 0;
}

const XunLianYing_MonsterCfg* getMonsterInfo(std::int32_t stageId, std::int32_t wave) {
  if (wave < 1 || wave > getMonsterCount(stageId)) return nullptr;
  // The row needs no test for null: an unknown stage has a count of 0, so the check above has
  // refused any wave.
  const auto id = config<XunLianYingCfg>().find(stageId)->monster_id[std::size_t(wave - 1)];
  return config<XunLianYing_MonsterCfg>().find(id);
}

std::int32_t getMonsterCount(std::int32_t stageId) {
  const auto* stage = config<XunLianYingCfg>().find(stageId);
  return stage ? std::int32_t(stage->monster_id.size()) : 0;
}

std::int64_t getMaxHp(std::int32_t stageId) {
  std::int64_t sum = 0;
  for (std::int32_t wave = 1; wave <= getMonsterCount(stageId); ++wave)
    if (const auto* target = getMonsterInfo(stageId, wave)) sum += target->hp;
  return sum;
}

}  // namespace kite
