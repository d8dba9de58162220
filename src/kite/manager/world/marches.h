#pragma once
#include <map>
#include <optional>
#include <set>

#include "kite/game/base_manager.h"
#include "kite/message/world/march.h"

namespace kite {

// How far a troop has got: in seconds, or in what it gathers. `left` may fall below 0.
struct TroopValue {
  double speed = 0, total = 0, left = 0;
};
TroopValue getTroopValue(const TaskTroopInfo& troop);
bool isGathering(const TaskTroopInfo& troop);  // or loading goods

// The march lines of everybody on the viewed map, and the player's own troops.
class Marches final : public BaseManager {
 public:
  using LineKey = std::pair<std::int64_t, std::int64_t>;  // player and troop
  using Lines = std::map<LineKey, XingJunInfo>;
  const Lines& getWorldXingJun() const { return _session->lines; }
  void clearAllXingJun() { _session->lines.clear(); }

  // All troops but the one in the garrison slot.
  const std::map<std::int64_t, TaskTroopInfo>& getTaskTroopList() const { return _session->troops; }
  std::int64_t getTaskTroopSize() const { return std::ssize(_session->troops); }
  std::vector<TaskTroopInfo> getTroopsByDeparture() const;
  const TaskTroopInfo* findTroop(std::int64_t id) const;  // in either kind of slot
  // The troop in the garrison slot; its id is 0 while the slot is free.
  const std::optional<TaskTroopInfo>& getGarrisonTroop() const { return *_garrison; }
  bool hasFreeGarrisonTroop() const;
  int getSelfGarrisonCount() const;
  bool isAttackingPirate(std::int32_t pos) const;
  bool isMarchingToMine(std::int32_t pos, std::int32_t mapId) const;
  bool isAttackingJTYanxiBoss() const;
  std::optional<std::int64_t> hasGatherComplete() const;  // one that was not announced comes first

  void reqTaskTroop() { request(TaskTroopReq{}); }
  void reqTroopDetail(std::int64_t id) {
    _session->asked = id;
    request(TaskTroopDetailReq{id});
  }
  std::int64_t troopInDetail() const { return _session->asked; }
  void reqSpeedUpTroop(std::int64_t id);
  void reqReturnTroop(std::int64_t id) {
    requestOnce<TaskTroopReturnRsp>(TaskTroopReturnReq{id}, id);
  }

 private:
  struct Session {
    Lines lines;
    std::map<std::int64_t, TaskTroopInfo> troops;
    std::set<std::int64_t> spedUp, announced;
    std::int64_t asked = 0;  // the troop whose details the player looks at
    bool hasLooked = false;  // for troops that were done before this login
  };
  void registerAll() override;
  void replaceLines(const std::vector<XingJunInfo>& lines);
  void mergeLines(const std::vector<XingJunInfo>& lines);
  void store(TaskTroopInfo& troop);
  void onTroops(TaskTroopRsp& answer);
  void onTroopsChange(TaskTroopNotify& push);
  void announceGathered();
  void showQueues() const;

  PerLogin<Session> _session{this};
  PerRole<std::optional<TaskTroopInfo>> _garrison{this};
};

}  // namespace kite
