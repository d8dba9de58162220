#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t NotReady = 21601;  // a condition other than the price is not met
constexpr std::int32_t NoOfficerMaterials = 21602;
constexpr std::int32_t NoCampExperience = 21603;
}  // namespace Code

constexpr std::int32_t OFFICER_AWAY = 1;  // status of one who marches with troops

struct TacticInfo {
  std::int32_t id = 0;
  std::int32_t lv = 0;
  std::int32_t index = 0;  // slot, from 1
  std::int32_t state = 0;  // TacticState
  std::int32_t commanderId = 0;
  std::int64_t value = 0;  // progress of the level in training
};
enum class TacticState : std::uint8_t { Idle, Training, Trained };

struct GeneralInfo {
  std::int32_t id = 0;
  std::int32_t type = 0;  // how he came: 0 for items, 1 for gold, 3 from an activity
  std::int32_t lv = 1;
  std::int32_t qual = 1;
  // Above 0 he is busy: away with troops, or in charge of the building with this id.
  std::int32_t status = 0;
  std::vector<KeyUInt16> skill;  // position, from 1 (4: the strategic one), and level
  std::int32_t tuPoNum = 0;      // breakthroughs to higher levels
  std::vector<std::int32_t> adjutantList = {};  // by slot their places in the bag; 0: none
  std::vector<TacticInfo> tacticList = {};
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

enum class Appoint : std::uint8_t { ToPost, Recall };

struct GeneralAppointReq {
  std::int32_t id = 0;
  std::int32_t buildId = 0;
  std::int32_t apType = 0;  // Appoint
};

struct GeneralAppointRsp {
  std::int32_t id = 0;
  std::int32_t buildId = 0;
  std::int32_t apType = 0;
};

// The breakthrough to higher levels.
struct JuGuanTuPoReq {
  std::int32_t id = 0;
};

struct JuGuanTuPoRsp {
  std::int32_t id = 0;
  std::int32_t tuPoNum = 0;
};

// The breakthrough to the last quality: it is paid at its start, and finished with enough merit.
enum class MeritStep : std::uint8_t { Start = 1, Finish };

struct GeneralTuPoReq {
  std::int32_t id = 0;
  std::int32_t type = 0;  // MeritStep
};

struct GeneralTuPoRsp {
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t qual = 1;
};

// The one officer who collects merit; id 0: nobody does.
struct GeneralTuPoInfoNotify {
  std::int32_t id = 0;
  std::int64_t value = 0;
};

}  // namespace kite
