#pragma once
#include <string>
#include <vector>

#include "kite/message/records.h"

// The player's settings, portrait and signature.
namespace kite {

namespace Code {
constexpr std::int32_t PictureNotOwned = 21120;
constexpr std::int32_t SignatureUnfit = 21121;
}  // namespace Code

enum class PlayerOption : std::uint16_t {
  Music = 1,
  Sounds = 2,
  BuildingNames = 4,
  QuickTask = 5,
  ActivityNotices = 6,
  GarrisonTroops = 11,
  Barrage = 14,
  OldOfficerNames = 15,
  Translation = 16,
};
inline constexpr std::uint16_t playerOptionOn = 1000;

struct SystemOptionInfoReq {};

struct SystemOptionInfoRsp {
  std::vector<KeyUInt16> infoList;
};

struct SystemOptionReq {
  std::uint16_t key = 0;
  std::uint16_t value = 0;
};

struct SystemOptionRsp {
  std::uint16_t key = 0;
  std::uint16_t value = 0;
};

struct SystemOptionSignReq {
  std::string sign;
};

struct SystemOptionSignRsp {};

// Shows one picture of TouXiangCfg; `type` is its kind.
struct SystemOptionHeadReq {
  std::int32_t headId = 0;
  std::int32_t type = 0;
};

struct SystemOptionHeadRsp {};

// Each entry is a picture, or 0 for none, and its kind.
struct PlayerdressupReq {
  std::vector<KeyInt32> dressupList;
};

struct PlayerdressupRsp {
  std::vector<KeyInt32> dressupList;  // the entries that were refused
};

struct SystemBuyHeadInfoReq {};

struct SystemBuyHeadInfoRsp {
  std::vector<std::int32_t> idList;
};

struct SystemHeadBuyReq {
  std::int32_t id = 0;
  std::int32_t type = 0;
};

struct SystemHeadBuyRsp {
  std::int32_t id = 0;
};

}  // namespace kite
