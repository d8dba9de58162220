#pragma once
#include "kite/game/base_manager.h"

namespace kite {

// Fills the client with the player's state after the login: one request after the other, and the
// loading screen's last percent as their answers come. The last one opens the main screen.
class LoginLoadManager final : public BaseManager {
 public:
  void beginLoad();
  void stop() { reinit(Lifetime::Login); }

 private:
  struct Item {
    std::uint32_t answer;
    std::function<void()> request;
  };
  void registerAll() override;
  template <Record Rsp, Record Req>
  void addLoadItem(Req message) {
    _loadList->push_back({opcodeOf<Rsp>(), [message] { request(message); }});
  }
  void onAnswer(std::uint32_t opcode);

  PerLogin<std::vector<Item>> _loadList{this};
};

}  // namespace kite
