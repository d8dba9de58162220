/*
 * Declares the holder of the player's ammunition, with table lookups, state queries and requests
 * side by side. The requests return nothing: their effect appears in the session lists when the
 * handlers of registerAll receive the replies. Pieces and orders are each found by their own
 * index, whereas activation and amounts go by the ammunition's id, and the two numbers must not be
 * mixed up.
 */
#pragma once
#include <set>

#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/kit/things.h"
#include "kite/message/armory/ammo.h"
#include "kite/rule/armory/armory.h"

namespace kite {

// The player's ammunition, piece by piece, and the queue that makes more of it.
class AmmoManager final : public BaseManager {
 public:
  // Static, so that ArmoryManager can ask whether an id is ammunition without an instance; null
  // means it is not.
  static const DanYaoCfg* getAmmoCfg(std::int32_t id) { return config<DanYaoCfg>().find(id); }
  static const DanYaoCostCfg* getAmmoCostCfg(std::int32_t fight) {
    return config<DanYaoCostCfg>().find(fight);
  }
  const std::vector<const DanYaoCfg*>& getAmmoListByType(std::int32_t kind);
  const std::vector<const DanYaoCfg*>& getAllAmmoListCfg();

  Thing thing(std::int32_t ammoId) const;

  // Takes the index of a single piece, not an ammunition id as getAmmoAmount does.
  const AmmoEntry* getAmmoInfo(std::int32_t index) const { return _session->pieces.find(index); }
  std::int64_t getAmmoAmount(std::int32_t ammoId) const;
  std::vector<AmmoEntry> getAllAmmoList() const;  // the most worn of a kind first

  using State = Activation;
  State getAmmoActiveState(std::int32_t ammoId) const;
  void reqAmmoActiveReq(std::int32_t ammoId) {
    requestOnce<AmmoActiveRsp>(AmmoActiveReq{ammoId}, ammoId);
  }

  const std::vector<ProduceUnit>& getAmmoProduceList() const { return _session->queue.rows(); }
  const ProduceUnit* getProduceUnit(std::int32_t index) const {
    return _session->queue.find(index);
  }
  void reqAmmoProduceInfoReq() { request(AmmoProduceInfoReq{}); }
  void reqAmmoProduceReq(std::int32_t ammoId, std::int32_t num) {
    requestOnce<AmmoProduceRsp>(AmmoProduceReq{ammoId, num});
  }
  void reqAmmoProduceSpeedUpReq(std::int32_t index) {
    requestOnce<AmmoProduceSpeedUpRsp>(AmmoProduceSpeedUpReq{index}, index);
  }
  void reqAmmoDeproduceReq(std::int32_t index) {
    requestOnce<AmmoDeproduceRsp>(AmmoDeproduceReq{index}, index);
  }

 private:
  struct Session {
    // A piece whose value1 has come down to 0 counts as gone, which is how used-up ammunition
    // leaves the list.
    KeyedList<AmmoEntry> pieces{
        {.key = &AmmoEntry::index, .gone = [](auto& piece) { return piece.value1 <= 0; }}};
    // Finished orders go by isOver. Unlike the pieces, this list is set to drop rows that it does
    // not know.
    KeyedList<ProduceUnit> queue{
        {.key = &ProduceUnit::index, .gone = isOver, .unknown = Unknown::Drop}};
    std::set<std::int32_t> active;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
  TableIndex<DanYaoCfg> _ofKind{{.group = &DanYaoCfg::bingzhong, .order = &DanYaoCfg::paixu}};
  TableIndex<DanYaoCfg> _all{{.order = &DanYaoCfg::paixu}};
};

}  // namespace kite
