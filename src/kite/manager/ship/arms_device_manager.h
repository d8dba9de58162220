#pragma once
#include "kite/game/base_manager.h"
#include "kite/rule/ship/device.h"

namespace kite {

// The player's weapon devices, and what can be done with each of them right now. What follows from
// the tables alone is in rule/ship/device.h.
class ArmsDeviceManager final : public BaseManager {
 public:
  using Ids = std::vector<std::int32_t>;

  static const DeviceCfg* getDeviceCfg(std::int32_t id) { return config<DeviceCfg>().find(id); }
  const DeviceRecord* getDeviceInfo(std::int32_t id) const { return _session->devices.find(id); }
  std::int32_t getZuJianLv(std::int32_t componentId) const;

  // The devices of a unit type: those that the player has yet to activate, and the others.
  Ids getFragmentList(std::int32_t kind) const;
  Ids getActiveDeviceList(std::int32_t kind) const;
  enum class Sort : std::uint8_t { ByUnit = 1, ByStars, ByLevel };
  Sort getCurSortIndex() const { return _session->sort; }
  void setCurSortIndex(Sort sort) { _session->sort = sort; }
  Ids getSortedDeviceList(std::int32_t kind) const;

  // Red dots. A device that the player does not own has none.
  static bool checkCanLvUp(const DeviceRecord& device);
  bool canAdvanceComponent(std::int32_t componentId) const;
  bool checkDeviceCanUp(std::int32_t id) const;  // its level, or a component
  bool checkDeviceCanUpStar(std::int32_t id) const;
  bool checkDeviceCanAdvance(std::int32_t id) const;
  bool checkDeviceCanUpgrade(std::int32_t id) const;  // any of these
  static bool hasFragments(std::int32_t id);
  // Kind 0 counts all unit types.
  int checkDeviceCanUpAmount(std::int32_t kind = 0) const;
  int checkFragmentEnough(std::int32_t kind = 0) const;

  void reqPodActivityReq(std::int32_t id) { requestOnce<PodActivityRsp>(PodActivityReq{id}, id); }
  void reqPodUpLvReq(std::int32_t id, std::int32_t itemId, std::int64_t num) {
    requestOnce<PodUpLvRsp>(PodUpLvReq{id, itemId, num}, id);
  }
  void reqPodUpStarReq(std::int32_t id) { requestOnce<PodUpStarRsp>(PodUpStarReq{id}, id); }
  void reqPodJJReq(std::int32_t id) { requestOnce<PodJJRsp>(PodJJReq{id}, id); }
  void reqPodPartJJReq(std::int32_t id, std::int32_t componentId = 0) {
    requestOnce<PodPartJJRsp>(PodPartJJReq{id, componentId}, componentId);
  }

  // Opens the list of an item's sources.
  static void onClickGet(std::int32_t itemId, std::int64_t missing);
  // Opens the factory of the device's unit, or tells why there is none.
  static void onClickProduce(const DeviceCfg& device);
  enum class ShareFrom : std::uint8_t { Activation = 1, Star, Quality, Window };
  bool toShareDevice(int channel, std::int32_t id, ShareFrom from) const;  // false: not sent

 private:
  struct Session {
    KeyedList<DeviceRecord> devices{{.key = &DeviceRecord::podid}};
    bool isKnown = false;
    Sort sort = Sort::ByUnit;
  };

  void registerAll() override;
  void rspPodPartJJRsp(PodPartJJRsp& answer);
  template <class Answer>
  DeviceRecord* changedBy(const Answer& answer) {
    return answer.ret == 0 ? _session->devices.find(answer.podid) : nullptr;
  }
  Ids listOf(std::int32_t kind, bool owned) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
