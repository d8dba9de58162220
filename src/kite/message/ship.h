#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

struct ShipQuality {
  std::int32_t proId = 0;
  std::int32_t qualityValue = 0;
  std::int32_t gaizaoValue = 0;
};

struct ShipData {
  std::int32_t index = 0;  // from 1
  std::int32_t id = 0;
  std::int32_t level = 0;
  std::int32_t grade = 0;
  std::vector<ShipQuality> qualityList;
  std::vector<std::int32_t> weaponList;
  std::string name;
  std::int32_t status = 0;  // 1: away with a troop
  std::int64_t time = 0;
  std::int32_t resetExp = 0;
};

// Qualities that a reroll offered and the player has not yet kept or dropped.
struct ShipChange {
  std::int32_t index = 0;
  std::vector<ShipQuality> qualityList;
};

struct ShipInfoReq {};

struct ShipInfoRsp {
  std::vector<ShipData> infoList;
  std::vector<ShipChange> changeList;
  std::int32_t openSlotNum = 0;
};

}  // namespace kite
