#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/world/world.h"

namespace kite {

// Who is attacking what of the player's, with color codes.
std::string alarmText(const AlarmInfo& alarm);

// The defense of the player's bases: the troops that others have stationed there or in a city, and
// the alarms for attacks that are on their way.
class Garrisons final : public BaseManager {
 public:
  // For a city: those of the one that was asked for last.
  const std::vector<GarrisonInfo>& getGarrisonList(GarrisonPlace place = InWorldBase) const {
    return _session->garrisons[std::size_t(place)];
  }
  static bool isKFGarrisonOpen();
  void reqGarrisonInfo(GarrisonPlace place = InWorldBase, std::int32_t pos = 0) {
    request(GarrisonListReq{place, pos});
  }
  void reqSetGarrisonState(const GarrisonInfo& garrison, GarrisonState state, GarrisonPlace place,
                           std::int32_t pos = 0) {
    request(SetGarrisonStateReq{garrison.id, state, place, pos, garrison.troopId});
  }
  void reqRepatriateGarrison(const GarrisonInfo& garrison, GarrisonPlace place,
                             std::int32_t pos = 0) {
    requestOnce<GarrisonStateNotify>(
        RepatriateGarrisonReq{garrison.id, place, pos, garrison.troopId}, garrison.troopId);
  }

  const std::vector<AlarmInfo>& getAlarmList(std::int32_t mapId = 0) const {
    return _session->alarms[mapId != 0];
  }
  // The newest word on each attack, on all maps: first those on what is the player's own, then by
  // arrival.
  std::vector<AlarmInfo> getPendingAlarms() const;
  std::int32_t getCurAlarmMapId() const { return *_alarmMapId; }
  void reqAlarmInfo(std::int32_t mapId = 0) { request(AtkAlarmReq{mapId}); }

 private:
  struct Session {
    std::array<std::vector<GarrisonInfo>, 3> garrisons;  // by GarrisonPlace
    std::array<std::vector<AlarmInfo>, 2> alarms;
  };
  void registerAll() override;
  void mergeGarrisons(std::int32_t place, const std::vector<GarrisonInfo>& records);
  void addAlarm(std::int32_t mapId, AlarmInfo alarm);

  PerLogin<Session> _session{this};
  PerRole<std::int32_t> _alarmMapId{this};
};

}  // namespace kite
