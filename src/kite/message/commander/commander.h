#pragma once
#include <cstdint>
#include <vector>

#include "kite/core/fields.h"
#include "kite/message/records.h"

namespace kite {

struct ChipSkill {
  std::int32_t id = 0;
  std::int32_t lv = 0;
  std::int32_t p1 = 0;  // 1: this position is active
  std::int32_t p2 = 0;
  std::int32_t p3 = 0;
  std::int32_t p4 = 0;
};

struct ChipSkillInfoReq {};

struct ChipSkillInfoRsp {
  std::vector<ChipSkill> skillInfoList;
  std::vector<KeyUInt32> cdList;  // skill id, end of its cooldown in server seconds
  std::vector<std::int32_t> auraIdList;
};

struct ChipSkillActivateReq {
  std::int32_t id = 0;
  std::int32_t pos = 0;  // 1 to 4
};

struct ChipSkillActivateRsp {
  std::int32_t id = 0;
  std::int32_t pos = 0;
};

struct ChipSkillUpgradeReq {
  std::int32_t id = 0;
  std::int32_t useType = 0;  // Pay
};

struct ChipSkillUpgradeRsp {
  std::int32_t id = 0;
  std::int32_t lv = 0;
};

struct ChipAuraActivateReq {
  std::int32_t id = 0;
};

struct ChipAuraActivateRsp {
  std::int32_t id = 0;
};

struct ChipExInfoReq {};

struct ChipExInfoRsp {
  std::vector<KeyInt32> infoList;  // modification chip, level
};

struct ChipExUpgradeReq {
  std::int32_t id = 0;
  std::int32_t lv = 0;  // the level that is wanted
};

struct ChipExUpgradeRsp {
  std::int32_t id = 0;
  std::int32_t lv = 0;
};

struct CaptainUpgradeReq {
  std::int32_t type = 0;  // Pay
};

struct CaptainUpgradeRsp {
  std::int32_t result = 0;  // 1: command has risen, 2: books are missing
};

struct PlayerSkillUseReq {
  std::int32_t id = 0;
};

struct PlayerSkillUseRsp {
  std::int32_t id = 0;
  std::int64_t time = 0;  // end of the cooldown, in server seconds
};

struct PlayerSkillResetReq {};

struct PlayerSkillResetRsp {};

struct PlayerBuff {
  std::int32_t id = 0;
  std::int64_t time = 0;      // end, in server seconds
  std::int64_t stopTime = 0;  // above 0: paused since then
};

struct PlayerBuffInfoReq {};

struct PlayerBuffInfoRsp {
  std::vector<PlayerBuff> buffList;
};

struct PlayerBuffAddNotify {
  PlayerBuff info;
};

struct PlayerBuffChangeNotify {
  PlayerBuff info;
};

struct PlayerBuffRemoveNotify {
  std::int32_t id = 0;
};

struct TalentInfoReq {};

struct TalentInfoRsp {
  std::vector<KeyInt32> list;  // talent, level
  std::int32_t dbPoint = 0;    // points that are left: for troops, units, breakthroughs
  std::int32_t weaponPoint = 0;
  std::int32_t tupoPoint = 0;
  std::int32_t state = 0;  // 0: the next reset is free
};

struct TalentAddPointReq {
  std::int32_t id = 0;
  std::int32_t point = 0;
};

struct TalentAddPointRsp {
  std::int32_t id = 0;
  std::int32_t value = 0;  // the level now
  std::int32_t dbPoint = 0;
  std::int32_t weaponPoint = 0;
  std::int32_t tupoPoint = 0;
};

struct TalentResetReq {
  std::int32_t resetType = 0;  // 0: those for kinds of units, 1: those of breakthroughs
};

struct TalentResetRsp {
  std::int32_t result = 0;  // 0: refused
  std::int32_t resetType = 0;
  std::int32_t dbPoint = 0;
  std::int32_t weaponPoint = 0;
  std::int32_t tupoPoint = 0;
};

struct TalentStatusNotify {
  std::int32_t dbPoint = 0;
  std::int32_t weaponPoint = 0;
  std::int32_t tupoPoint = 0;
};

struct ProsperRecoverReq {
  std::int32_t type = 0;   // 0 for gems, 1 for gold
  std::int32_t mapId = 0;  // the map of the base, as the server counts them
};

struct ProsperRecoverRsp {
  std::int64_t fanrongXiuli = 0;  // repair value
};

struct ProsperActivateReq {
  std::int32_t lv = 0;
};

struct ProsperActivateRsp {
  std::int32_t lv = 0;
};

struct PlayerDecorateReq {
  std::int32_t type = 0;  // the decoration
};

struct PlayerDecorateInfoReq {};

// Answers both of these requests.
struct PlayerDecorateNotify {
  std::int32_t type = 0;  // 0: the square is bare
};

struct PlayerBuyEnergyReq {
  std::int32_t type = 0;
};

struct PlayerBuyEnergyRsp {
  std::int32_t type = 0;
  std::int32_t result = 0;  // 1 when it worked
};

struct AskAnswerInfoReq {};

struct AskAnswerInfoNotify {
  std::int32_t id = 0;  // 0: no question
  Countdown leftTime;   // to answer it, once it has been opened
};

struct AskAnswerOpenReq {};

struct AskAnswerReplyReq {
  std::int32_t answerId = 0;  // 1 or 2; 0: none
};

struct AskAnswerReplyRsp {
  std::int32_t result = 0;  // 1 right, 0 wrong
  std::int32_t answerId = 0;
};

}  // namespace kite
