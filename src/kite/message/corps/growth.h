#pragma once
#include "kite/message/corps/corps.h"

// How a corps grows: donations, the levels of its buildings, and its technologies.
namespace kite {

namespace Code {
constexpr std::int32_t NoConstruction = 22422;
constexpr std::int32_t CorpsTopLevel = 22423;
constexpr std::int32_t TechHallTooLow = 22424;
constexpr std::int32_t NothingToDonate = 22446;
constexpr std::int32_t SomebodyWasFaster = 22448;
}  // namespace Code

enum CorpsBuilding : std::int32_t { CorpsHall = 1, TechHall, WelfareHall, SuperWeaponHall };

struct CorpsLvDonateInfoReq {};
struct CorpsLvDonateInfoRsp {
  std::vector<KeyInt32> donateVarList;  // today's donations, by type
};

struct CorpsLvDonateReq {
  std::int32_t key = 0;  // in JuanXianCfg
};
struct CorpsLvDonateRsp {
  std::int64_t total = 0;
  std::int32_t dType = 0;
  std::int32_t times = 0;
};

// Makes all of today's donations of a type that the player can afford.
struct CorpsDonateReq {
  std::int32_t donateType = 0;  // 0: of every type that costs no gold
};
struct CorpsDonateRsp {
  std::int64_t gongXian = 0;
};

// Puts the contribution that the player has just earned into the corps's news.
struct CorpsDonateAnnReq {
  std::int64_t value = 0;
};

struct CorpsLvUpReq {
  std::int32_t buildType = CorpsHall;
  std::int32_t lv = 0;  // the next one, whose price the player has read
};
struct CorpsLvUpRsp {
  std::int32_t buildType = 0;
  std::int32_t lv = 0;
  std::int64_t conTtl = 0;
};

struct IdLvValue {
  std::int32_t id = 0;
  std::int32_t lv = 0;
  std::int64_t curVal = 0;  // progress toward the next level
};

struct CorpsTechInfoReq {};
struct CorpsTechInfoRsp {
  std::int32_t lv = 0;  // of the tech hall
  std::vector<IdLvValue> techInfoList;
  std::vector<KeyInt32> donateVarList;
};

struct CorpsTechDonateReq {
  std::int32_t techId = 0;
  std::int32_t cfgKey = 0;  // in KeJiJuanXianCfg
};
struct CorpsTechDonateRsp {
  std::int32_t techId = 0;
  std::int32_t techLv = 0;
  std::int64_t techCurVal = 0;
  std::int32_t donateType = 0;
  std::int32_t times = 0;
};

}  // namespace kite
