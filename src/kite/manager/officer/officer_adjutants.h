#pragma once
#include "kite/core/item_count.h"
#include "kite/game/base_manager.h"
#include "kite/game/free_uses.h"
#include "kite/message/officer/adjutant.h"
#include "kite/message/officer/officer.h"

namespace kite {

// The adjutant bag, who wears whom, and the counters of the adjutant draw.
class OfficerAdjutants final : public BaseManager {
 public:
  explicit OfficerAdjutants(KeyedList<GeneralInfo>& roster) : _roster(roster) {}

  const ItemData* getAdjutantData(std::int32_t pos) const { return _session->bag.find(pos); }
  bool isAdjutantUsed(std::int32_t pos) const;
  // What can go into a slot: its present adjutant, then the unworn ones from the best down.
  std::vector<ItemData> getChoicesForSlot(std::int32_t wornPos) const;
  // The unworn adjutants of a quality, in the order in which they are combined.
  std::vector<ItemData> getSpare(std::int32_t quality) const;
  // {property, value} of the adjutants that an officer wears, each property once.
  std::vector<ItemCount> getBonuses(const GeneralInfo& officer) const;

  struct Counters {
    std::int32_t freeDrawCount = 0, baoshiDrawCount = 0, jinbiDrawCount = 0;
  };
  // Empty until the server has sent them.
  const std::optional<Counters>& getAdjutantDrawInfo() const { return _session->counters; }
  FreeUses& freeDraws() { return _session->free; }
  bool isDrawOpen() const;  // some officer can have an adjutant
  int getAdjutantFreeCount() const;
  void tellBadge() const;

  void reqGeneralAdjutantBag() { request(GeneralAdjutantBagReq{}); }
  void reqGeneralAdjutantUse(std::int32_t id, AdjutantUse type, std::int32_t slot,
                             std::int32_t pos) {
    request(GeneralAdjutantUseReq{id, int(type), slot, pos});
  }
  void reqGeneralAdjutantUpgrade(std::int32_t pos) {
    requestOnce<GeneralAdjutantUpgradeRsp>(GeneralAdjutantUpgradeReq{pos});
  }
  bool reqGeneralAdjutantCompose(const GeneralAdjutantComposeReq& order) {
    return requestOnce<GeneralAdjutantComposeRsp>(order);
  }
  void reqGeneralAdjutantDraw(StaffDraw type) { request(GeneralAdjutantDrawReq{int(type)}); }

 private:
  struct Session {
    KeyedList<ItemData> bag{
        {.key = &ItemData::pos, .gone = [](auto& adjutant) { return adjutant.count <= 0; }}};
    std::optional<Counters> counters;
    FreeUses free;
  };
  void registerAll() override;
  void onBagNotify(GeneralAdjutantBagNotify& push);
  void setCounters(Counters counters);

  KeyedList<GeneralInfo>& _roster;
  PerLogin<Session> _session{this};
};

}  // namespace kite
