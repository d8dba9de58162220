#pragma once
#include <array>
#include <map>

#include "kite/game/base_manager.h"
#include "kite/message/corps/war.h"
#include "kite/message/war/conquest.h"

namespace kite {

struct Committed;

// What the cross-server tournaments have in common: the three troops that the player sets for them,
// and the shop that takes tournament points.
class ConquestManager final : public BaseManager {
 public:
  // Troops count from 1. The current one is the one that is being edited.
  const CorpsWarTroop& getArmyInfoByIndex(int index) const;
  bool hasArmyInfo() const { return _session->hasTroops; }
  int getCurIndex() const { return _session->current; }
  void setCurIndex(int index);
  Committed getCommitted(int index) const;  // what the other two troops hold

  std::int64_t getMyScore() const { return _session->score; }
  std::int32_t getShopBuyCount(std::int32_t key) const;

  void reqConquestArmyInfo() { request(ConquestArmyInfoReq{}); }
  void reqConquestArmyModify(int index, const CorpsWarTroop& troop);
  void reqConquestStoreInfo() { request(ConquestStoreInfoReq{}); }
  void reqConquestStoreBuy(std::int32_t key) {
    requestOnce<ConquestStoreBuyRsp>(ConquestStoreBuyReq{key}, key);
  }

 private:
  struct Session {
    std::array<CorpsWarTroop, 3> troops;
    bool hasTroops = false;
    int current = 1;
    std::int64_t score = 0;
    std::map<std::int32_t, std::int32_t> bought;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
