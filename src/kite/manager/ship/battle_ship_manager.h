#pragma once
#include <set>

#include "kite/game/base_manager.h"
#include "kite/rule/ship/battle_ship.h"

namespace kite {

// The player's warships: on carriers, in the depot, and those under construction.
class BattleShipManager final : public BaseManager {
 public:
  static constexpr std::int32_t depot = 0;  // counts as a carrier

  static const ZhanjianCfg* getZhanJianCfg(std::int32_t id);
  static std::vector<const ZhanjianCfg*> getCaiWeiCfg(std::int32_t slotType);  // the kinds for it
  // The kinds of a type, those with the highest id first.
  static std::vector<const ZhanjianCfg*> getTuJianListByType(std::int32_t type);

  // What lies there; none: nothing does.
  const WarShipInfo* getBattleShipBodyInfo(std::int32_t shipIndex, std::int32_t slot) const {
    return _session->ships.find({shipIndex, slot});
  }
  WarShips getShipIndexInfos(std::int32_t shipIndex) const;
  // Type 0 stands for all. Here and below the best come first.
  WarShips getStoreListByType(std::int32_t type) const;
  WarShips getBattleShipListByType(std::int32_t type) const;  // also those on carriers
  // What can take the place of `now` (perhaps none) in a slot of that kind, from other carriers
  // too. Those that the carrier has one like already come last and are marked.
  WarShips getBattleShipInfoBySlotType(std::int32_t slotType, std::int32_t shipIndex,
                                       const WarShipInfo* now) const;
  // How many more of its kind and level lie in the depot; none counts at the highest level.
  int getWarehouseShipCountByShipInfo(const WarShipInfo& ship) const;
  // What is left of those in the depot.
  std::vector<ItemCount> getDecomposeData(const std::vector<std::int32_t>& colorList,
                                          const std::vector<std::int32_t>& typeList) const;
  // The best that could sail together with a carrier: its own, the depot's and those of carriers
  // at home.
  Combination getCombinateIsActivity1(const std::vector<std::int32_t>& ids,
                                      std::int32_t shipIndex) const;
  std::vector<std::int32_t> getSkillActivityList(std::int32_t shipIndex) const;

  const WarShipProduction* getQueueInfoByIndex(std::int32_t index) const {
    return _session->queues.find(index);
  }
  int finishedQueues() const;
  bool isHaveBattleShipById(std::int32_t id) const { return _session->ownIds.contains(id); }
  std::vector<WarShipLog> getBattleShipLogList(std::int32_t category) const;  // the latest first
  void clearBattleShipLogList() { _session->logs.clear(); }

  // Both show a tip that says why not.
  bool getIsShipFighting(std::int32_t shipIndex) const;
  bool isOpen() const;

  void reqShipFleetInfoReq() { request(ShipFleetInfoReq{}); }
  void reqShipFleetDepotInfoReq() { request(ShipFleetDepotInfoReq{}); }
  // Puts a warship into a slot of a carrier, or what is in a slot into the depot.
  void mount(const WarShipInfo& ship, std::int32_t shipIndex, std::int32_t slot);
  void takeOff(std::int32_t shipIndex, std::int32_t slot);
  void reqShipFleetQuickTakeOffReq(std::int32_t shipIndex, AllSlots what);
  void reqShipFleetWarShipProduceReq(const ShipFleetWarShipProduceReq& order);
  void reqShipFleetWarShipQueueReq() { request(ShipFleetWarShipQueueReq{}); }
  void reqShipFleetWarShipSpeedReq(std::int32_t queue);
  void reqShipFleetWarShipFinishReq(std::int32_t queue);
  void reqShipFleetWarShipDecomposeReq(std::int32_t idx, std::vector<std::int32_t> colorList,
                                       std::vector<std::int32_t> typeList);
  enum class Levels : bool { One, All };
  void reqShipFleetWarShipUpgradeReq(const WarShipInfo& ship, Levels levels);
  void reqShipFleetOwnIdReq() { request(ShipFleetOwnIdReq{}); }
  void reqShipFleetPrdLogReq(std::int32_t category) { request(ShipFleetPrdLogReq{category}); }
  void reqShipFleetUseFormulaReq(std::int32_t shipIndex, std::vector<WarShipShift> locShifts);

 private:
  using Place = std::pair<std::int32_t, std::int32_t>;
  static Place placeOf(const WarShipInfo& ship) { return {ship.shipIdx, ship.index}; }
  struct Session {
    KeyedList<WarShipInfo, Place> ships{{.key = placeOf}};
    KeyedList<WarShipProduction> queues{{.key = &WarShipProduction::idx}};
    std::set<std::int32_t> ownIds;
    std::map<std::int32_t, std::vector<WarShipLog>> logs;
  };
  void registerAll() override;
  enum class Where : std::uint8_t { Depot, Carriers };
  void refill(Where where, const WarShips& ships);
  void tellFinished();

  PerLogin<Session> _session{this};
};

}  // namespace kite
