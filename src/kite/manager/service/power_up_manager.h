#pragma once
#include "kite/config/service/helper.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/records.h"
#include "kite/message/service/assistant.h"

namespace kite {

// Hints on how to gain power, with how far the player has come in each.
class PowerUpManager final : public BaseManager {
 public:
  const TableIndex<ZDLpromoteCfg>::Rows& getPowerUpCfg(std::int32_t type) { return _hints[type]; }
  const PowerPromoteEntry* getPowerUpInfo(std::int32_t id) const {
    return _session->values.find(id);
  }
  std::int32_t getPowerRank() const { return _session->powerRank; }
  // The six places of the last attack, or of the strongest troop before the first one.
  static std::vector<WeaponRecord> getTroop();

  void PowerPromoteReqInfoList() { request(PowerPromoteReq{}); }
  static void goToModeleById(std::int32_t id);

 private:
  struct Session {
    KeyedList<PowerPromoteEntry> values{{.key = &PowerPromoteEntry::id}};
    std::int32_t powerRank = 0;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
  TableIndex<ZDLpromoteCfg> _hints{{.group = &ZDLpromoteCfg::type}};
};

}  // namespace kite
