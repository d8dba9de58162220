#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/aura.h"
#include "kite/rule/commander/commander.h"

namespace kite {

// The levels of the modification chips. A chip has the id of the unit that it improves.
class ModificationChips final : public BaseManager {
 public:
  std::int32_t chipLevel(std::int32_t id) const;     // 0: there is none yet
  bool getGZXinPianIsActive(std::int32_t id) const;  // it may be raised
  std::int64_t getGZWQSpeed(std::int32_t id) const { return remodelSpeed(id, chipLevel(id)); }
  std::int64_t getGZWQCost(std::int32_t id) const { return remodelSilicon(id, chipLevel(id)); }
  void reqChipExUpgradeReq(std::int32_t id, std::int32_t level) {
    requestOnce<ChipExUpgradeRsp>(ChipExUpgradeReq{id, level}, id);
  }

 private:
  void registerAll() override;

  PerLogin<ChipLevels> _levels{this};
};

}  // namespace kite
