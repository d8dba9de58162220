#pragma once
#include <vector>

#include "kite/message/records.h"

// Refits turn units into better ones; remodels turn them into one of their two variants.
namespace kite {

namespace Code {
constexpr std::int32_t RemodelRuns = 21460;
}  // namespace Code

struct ReformInfoReq {};

struct ReformInfoRsp {
  std::vector<ProduceUnit> unitArray;
};

struct ReformNotify {
  static constexpr std::int32_t completed = 2;
  ProduceUnit updateUnit;
  std::int32_t type = 0;
};

struct ReformReq {
  std::int32_t id = 0;    // building
  KeyInt32 producerData;  // unit and amount
};

struct DereformReq {
  std::int32_t buildId = 0;
  std::int32_t index = 0;
};

struct ReformSpeedUpReq {
  std::int32_t buildId = 0;
  std::int32_t index = 0;
};

struct RemodelInfoReq {};

// The whole remodel queue. The server sends it again after every change.
struct RemodelInfoRsp {
  std::vector<ProduceUnit> unitArray;
};

struct RemodelReq {
  std::int32_t weaponId = 0;
  std::int32_t amount = 0;
};

struct RemodelRsp {
  std::int32_t weaponId = 0;
  std::int32_t amount = 0;
};

struct RemodelSPeedUpReq {
  std::int32_t index = 0;
};

struct DeremodelReq {
  std::int32_t index = 0;
};

struct RemodelSkillInfoReq {};

struct RemodelSkillInfoRsp {
  std::vector<KeyInt32> skillList;  // skill and level
};

struct RemodelSkillUpgradeReq {
  std::int32_t skillId = 0;
  std::int32_t skillLv = 0;  // not read: the server sets the level
};

struct RemodelSkillUpgradeRsp {
  std::int32_t skillId = 0;
  std::int32_t skillLv = 0;
};

struct RemodelSkillResetReq {
  std::int32_t weaponId = 0;
};

struct RemodelSkillResetRsp {
  std::vector<std::int32_t> skillList;
};

}  // namespace kite
