#pragma once
#include <cstdint>
#include <vector>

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

struct PlayerBuff {
  std::int32_t id = 0;
  std::int64_t time = 0;      // end, in server seconds
  std::int64_t stopTime = 0;  // above 0: paused since then
};

struct PlayerBuffInfoReq {};

struct PlayerBuffInfoRsp {
  std::vector<PlayerBuff> buffList;
};

struct AskAnswerInfoReq {};

struct AskAnswerInfoNotify {
  std::int32_t id = 0;  // 0: no question
};

}  // namespace kite
