#pragma once
#include "kite/config/service/vip.h"
#include "kite/game/base_manager.h"
#include "kite/message/service/vip.h"

namespace kite {

// VIP levels and the age of the server.
class VipManager final : public BaseManager {
 public:
  std::int32_t getOpenDays() const { return _session->openDays; }

  static const vipDengjiCfg* getVipCfg(std::int64_t level);
  static std::int32_t getMaxLv();
  // The first level above the player's at which a function gives more; 0: none.
  static std::int32_t getNextVipOpen(int function);

 private:
  struct Session {
    std::int32_t openDays = 1;
  };
  void registerAll() override;
  PerLogin<Session> _session{this};
};

}  // namespace kite
