#pragma once
#include "kite/game/base_manager.h"

namespace kite {

// Asks the chosen server, over a connection of its own, whether an account has no role yet.
class NewPlayerProbe final : public BaseManager {
 public:
  using Told = std::function<void(std::optional<bool> isNew)>;  // none: the server was not reached
  // Tells once. A second question, or a login, drops the first.
  void isNewPlayerReq(std::string account, Told told);

 private:
  struct Probe {
    std::string account;
    Told told;
    int tries = 0;
    std::unique_ptr<NetSocket> socket;
  };
  void registerAll() override;
  void attempt();
  void fail(int cost);
  void finish(std::optional<bool> isNew);

  PerLogin<Probe> _probe{this};
};

}  // namespace kite
