#pragma once
#include "kite/message/records.h"

// Crystals are items of the part bag, so they move by BagChangeNotify. Every `pos` here is a
// position in that bag.
namespace kite {

namespace Code {
constexpr std::int32_t SocketLocked = 21930;
constexpr std::int32_t CrystalDoesNotFit = 21931;
constexpr std::int32_t CrystalAtMax = 21932;
constexpr std::int32_t NoCrystalPreset = 21933;
}  // namespace Code

struct CrystalInfoReq {};
struct CrystalInfoRsp {
  std::vector<std::int32_t> CrystalHoleList;  // the sockets that the player has unlocked
};

struct CrystalWearReq {
  std::int32_t pos = 0;
  std::int32_t targetPos = 0;  // a socket; 0 puts the crystal back into the bag
};
struct CrystalWearRsp {
  std::int32_t result = 0;  // 0 inserted, 1 removed
};

struct CrystalCompoundReq {
  std::int32_t pos = 0;
  std::int32_t count = 0;
};
struct CrystalCompoundRsp {
  std::int32_t itemId = 0;  // the new crystal; 0: the attempt has failed
};

struct CrystalOpenHoleReq {
  std::int32_t pos = 0;
};
struct CrystalOpenHoleRsp {
  std::int32_t result = 0;  // 1: unlocked
  std::int32_t pos = 0;
};

// Presets remember which crystal is in which socket.
struct CrystalListReq {};
struct CrystalListRsp {
  std::vector<KeyString> nameList;
  std::int32_t id = 0;  // the preset in use
  std::string curName;
};

struct CrystalSettingReq {
  std::int32_t id = 0;
};
struct CrystalSettingRsp {};

struct CrystalRenameReq {
  std::int32_t id = 0;
  std::string name;
};
struct CrystalRenameRsp {
  std::int32_t id = 0;
  std::string name;
};

struct CrystalUseReq {
  std::int32_t id = 0;
};
struct CrystalUseRsp {
  std::int32_t id = 0;
  std::int32_t missing = 0;  // crystals that the player no longer has; their sockets are empty
};

}  // namespace kite
