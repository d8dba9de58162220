#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t NotReady = 20120;  // he asks for more than a price
}

constexpr std::int32_t OFFICER_AWAY = 1;  // status of one who marches with troops

struct GeneralInfo {
  std::int32_t id = 0;
  std::int32_t type = 0;  // how he came: 0 for items, 1 for gold, 3 from an activity
  std::int32_t lv = 1;
  std::int32_t qual = 1;
  // Above 0 he is busy: away with troops, or in charge of the building with this id.
  std::int32_t status = 0;
  std::vector<KeyUInt16> skill;  // position, from 1 (4: the strategic one), and level
};

struct GeneralInfoReq {};

struct GeneralInfoRsp {
  std::vector<GeneralInfo> infoList;
};

enum class RecruitFor : std::uint8_t { Items, Gold };

struct GeneralRecruitReq {
  std::int32_t id = 0;
  std::int32_t type = 0;  // RecruitFor
};

struct GeneralRecruitRsp {
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t qual = 1;
};

struct GeneralUpgradeReq {
  std::int32_t id = 0;
};

struct GeneralUpgradeRsp {
  std::int32_t id = 0;
  std::int32_t lv = 1;
};

struct GeneralUpQualReq {
  std::int32_t id = 0;
};

struct GeneralUpQualRsp {
  std::int32_t id = 0;
  std::int32_t qual = 1;
};

struct GeneralUpSkillReq {
  std::int32_t id = 0;
  std::int32_t skillId = 0;  // its position
};

struct GeneralUpSkillRsp {
  std::int32_t id = 0;
  std::int32_t skillId = 0;
  std::int32_t skillLv = 0;
};

struct GeneralStatusNotify {
  std::int32_t id = 0;
  std::int32_t status = 0;
};

}  // namespace kite
