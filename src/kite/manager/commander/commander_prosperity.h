#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/prosperity.h"

namespace kite {

// The prosperity of the base. Its level is what the value reaches, up to the highest level that
// the player has activated.
class CommanderProsperity final : public BaseManager {
 public:
  static std::int32_t getProsperityLevel();
  static std::int32_t getProsperityMaxLv();
  static std::int32_t getHighestBuilding(std::int32_t type);  // its level
  bool checkNextCanActivate(std::int32_t level) const;
  Recovery getFanRongDuHuiFuCost() const;  // for what is lost now
  void setFrXiuLiValue(std::int64_t value) { *_repaired = value; }
  void reqProsperActivateReq(std::int32_t level) {
    requestOnce<ProsperActivateRsp>(ProsperActivateReq{level});
  }
  enum class Money : std::int32_t { Gems, Gold };
  // The map as the server counts them; 0 is the world.
  void reqProsperRecover(Money money, std::int32_t mapId = 0) {
    requestOnce<ProsperRecoverRsp>(ProsperRecoverReq{std::int32_t(money), mapId});
  }
  void recoverProsperity(Money money = Money::Gems);  // after a question

 private:
  void registerAll() override;

  PerLogin<std::int64_t> _repaired{this};  // what was repaired today makes the next repair dearer
};

}  // namespace kite
