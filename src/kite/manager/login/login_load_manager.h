#pragma once
#include "kite/game/base_manager.h"

namespace kite {

// Fills the client with the player's state after the login: one request after the other, and the
// loading screen's last percent as their answers come. The last one opens the main screen.
class LoginLoadManager final : public BaseManager {
 public:
  void beginLoad();
  void stop() { reinit(Lifetime::Login); }
  // The requests of every login, by name, in the order in which managers need the answers. The
  // first answer may replace tables that the others are read with.
  static std::span<const std::string_view> information();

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
