#pragma once
#include <cstdint>
#include <vector>

// Weapon devices ("pods"): each strengthens one unit, and grows in level, stars and quality.
namespace kite {

namespace Code {
constexpr std::int32_t DeviceAtLevelCap = 21920;
constexpr std::int32_t DeviceAtMax = 21921;
constexpr std::int32_t ComponentsTooLow = 21922;
}  // namespace Code

struct ComponentEntry {
  std::int32_t partid = 0;
  std::int32_t quality = 1;  // the component's level
};

struct DeviceRecord {
  std::int32_t podid = 0;
  std::int32_t level = 1;
  std::int64_t exp = 0;  // within the level
  std::int32_t star = 0;
  std::int32_t jinjie = 1;  // quality
  std::vector<ComponentEntry> partsLst = {};
};

struct PodInfoReq {};
struct PodInfoRsp {
  std::vector<DeviceRecord> lst;
};

// Activates a device from its fragments.
struct PodActivityReq {
  std::int32_t podid = 0;
};
struct PodActivityRsp {
  DeviceRecord info;
};

// In the next three answers, a `ret` of 0 means success.
struct PodUpLvReq {
  std::int32_t podid = 0;
  std::int32_t itemId = 0;
  std::int64_t itemCnt = 0;  // the server takes no more than the level cap needs
};
struct PodUpLvRsp {
  std::int32_t ret = 0;
  std::int32_t podid = 0;
  std::int32_t lv = 0;
  std::int64_t exp = 0;
};

struct PodUpStarReq {
  std::int32_t podid = 0;
};
struct PodUpStarRsp {
  std::int32_t ret = 0;
  std::int32_t podid = 0;
  std::int32_t starlv = 0;
};

// Promotes a device to the next quality.
struct PodJJReq {
  std::int32_t podid = 0;
};
struct PodJJRsp {
  std::int32_t ret = 0;
  std::int32_t podid = 0;
  std::int32_t quality = 0;
};

struct PodPartJJReq {
  std::int32_t podid = 0;
  std::int32_t partid = 0;  // 0: every component that the player can pay for
};
struct PodPartJJRsp {
  std::vector<ComponentEntry> list;
};

}  // namespace kite
