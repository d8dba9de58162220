#pragma once
#include "kite/event/armory/add_ons.h"
#include "kite/game/base_manager.h"
#include "kite/message/armory/weapon_part.h"
#include "kite/rule/armory/weapon_part.h"

namespace kite {

// Weapon parts: their requests, the better-part hints and recasting. The parts themselves lie in
// BagManager's equipment bag, and their formulas stand in rule/armory/weapon_part.h.
class EquipManager final : public BaseManager {
 public:
  using Positions = std::vector<std::int32_t>;

  // None if that position is empty or holds something else by now.
  static const ItemData* find(PartRef part);
  static std::string getEquipName(const ItemData& entry);
  static std::vector<std::string> getEquipPropertyStr(const ItemData& part);
  // The worn and loose parts that fit a slot, the best first.
  static std::vector<ItemData> getEquipsByType(std::int32_t slot, std::int32_t kind);

  // Whether the best part for a slot lies in the bag; and for how many slots that is so.
  bool hasBetter(std::int32_t kind, std::int32_t slot) const {
    return _session->better.contains({kind, slot});
  }
  bool isBetter(const ItemData& part) const;  // it is that one
  int getBetterEquips(std::int32_t kind) const;
  int getBetterNum() const { return int(_session->better.size()); }

  std::int32_t getMaxCapacity() const { return _session->capacity; }
  bool isMax() const { return getMaxCapacity() >= partSettings().max; }
  std::int64_t getEngineerCurSld() const { return _session->proficiency; }

  void reqStrengthEquip(std::int32_t pos, std::int32_t costNum = 0);
  enum class Blueprint : std::int32_t { No, Yes };
  void reqDiyEquip(std::int32_t pos, Blueprint blueprint);
  void reqAdvanceEquip(std::int32_t pos);
  void reqComposeEquip(const EquipComposeReq& compose);
  void reqDecomposeEquip(const EquipDecomposeReq& decompose);
  void reqWearEquip(std::int32_t pos);
  void reqExpandEquipBag();
  void reqEquipAttrShiftReq(Positions list);

  void reqEquipRecastReq(std::int32_t pos, RecastType type);
  void reqEquipRecastSaveReq(std::int32_t pos);
  void reqEquipRecastAutoReq(std::int32_t pos) { request(EquipRecastAutoReq{pos}); }
  void reqEquipRecastAutoStartReq(const EquipRecastAutoStartReq& settings);
  void reqEquipRecastAutoStopReq() { request(EquipRecastAutoStopReq{}); }
  // The settings of the last automatic recast.
  const EquipRecastAutoStartReq& getAutoRecastInfo() const { return _session->autoRecast; }

 private:
  struct Session {
    std::int32_t capacity = 100;
    std::int64_t proficiency = 0;
    std::map<std::pair<std::int32_t, std::int32_t>, std::int32_t> better;  // by kind and slot
    EquipRecastAutoStartReq autoRecast;
  };
  void registerAll() override;
  void checkBetterEquip();

  PerLogin<Session> _session{this};
};

}  // namespace kite
