#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/commander/prosperity.h"

namespace kite {

// Buying energy for battles.
class CommanderEnergy final : public BaseManager {
 public:
  // Offers energy: what is in the bag, else for gold. `sent` is called when a purchase goes out;
  // its answer is PlayerBuyEnergyRsp. A question is silenced for the day by its name.
  enum class Energy : std::uint8_t { BagFirst, ForGold };
  void checkBuyEnergy(Energy from = Energy::BagFirst, std::function<void()> sent = {},
                      std::string alertName = "CommanderInfoView.buyEnergy");
  static std::optional<NengLiangCfg> getBuyEnergyCfg(std::int64_t bought) {
    return energyOffer(bought);
  }
  bool reqPlayerBuyEnergy(std::int32_t type = 0) {  // false: one is under way
    return requestOnce<PlayerBuyEnergyRsp>(PlayerBuyEnergyReq{type}, type);
  }
  static void showRoleEnergyTips();

 private:
  void registerAll() override;
};

}  // namespace kite
